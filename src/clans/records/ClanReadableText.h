#pragma once

#include <QString>

namespace Dravelin::Clans {

/// The small lines of a clan's records, with wider gaps between their words.
class ClanReadableText {
public:
    /// `rich`: the text holds names with the markup that the sanitiser allows, and so does the result. Otherwise both
    /// are plain.
    static QString DisplaySource(const QString& text, bool rich);
    /// What `DisplaySource` makes of a rich text, for a label with styled text.
    static QString StyledSource(const QString& text);
    /// Whether the space at `index` has a letter on one side, whatever tags lie between them.
    static bool BesideWord(QStringView source, qsizetype index);
};

} // namespace Dravelin::Clans
