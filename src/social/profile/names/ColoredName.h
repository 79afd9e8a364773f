#pragma once

#include <QList>
#include <QString>

#include <algorithm>
#include <array>

namespace Dravelin {

/// A part of a name in one colour.
struct NameSegment {
    QString Text;
    /// One of the palette's.
    QString Color;

    bool operator==(const NameSegment&) const = default;
};

/// A display name whose parts have colours. It is kept as the rich text that InteractionText shows.
class ColoredName {
public:
    /// The most characters of the whole rich text, tags included.
    static constexpr qsizetype Limit = 120;
    static constexpr std::array<const char*, 10> Palette = {"FFFFFF", "F7D154", "FF9F43", "F47C7C", "F28CC4",
                                                            "C4A7FF", "80B7FF", "70D7EF", "76D7A5", "C0C0C0"};

    struct Result {
        /// Empty after an error, unless the text is only too long.
        QString value;
        /// For the player; empty when the name may be used.
        QString error;
    };

    static Result Build(const QList<NameSegment>& parts);
    /// A name that is not made of coloured parts is one white part without its tags.
    static QList<NameSegment> Parse(const QString& value);
    static bool IsInPalette(const QString& color) { return std::ranges::find(Palette, color) != Palette.end(); }
};

} // namespace Dravelin
