#pragma once

#include <QString>

#include <optional>

namespace Dravelin {

/// The sanitiser through which every text of a player or a server passes before it is shown. Its results hold no tag
/// but balanced `<b>`, `<i>`, `<color=#…>` and `<size=…>`, whatever went in.
class InteractionText {
public:
    static constexpr qsizetype MaximumInputLength = 16384;
    static constexpr qsizetype MaximumTagLength = 128;
    static constexpr qsizetype MaximumOpenTags = 16;

    struct Tag {
        /// The position of the closing bracket.
        qsizetype end;
        QStringView body;
    };

    /// Caps the length, drops what nobody sees, and writes Arabic kaf and yeh the Persian way and the non-joiner as a
    /// space.
    static QString Normalize(const QString& text) { return WithPersianLetters(text).replace(u'\u200C', u' '); }
    static QString Format(const QString& text, bool rich) { return WithCanonicalTags(Normalize(text), rich); }
    static QString Plain(const QString& text) { return Format(text, false); }
    /// Rich, unless a tag would part joined letters in a text with right-to-left script.
    static QString RichName(const QString& text);
    /// As RichName, but only tags between left-to-right letters count.
    static QString RichNameForUiText(const QString& text);

    /// As RichName, for the game's own sentences: they keep their half-spaces, and read from the right.
    static QString RichSentence(const QString& text);
    /// A sentence of the game's own without any tag. It keeps its half-spaces, and reads from the right.
    static QString PlainSentence(const QString& text);

    /// A name within a sentence: without tags, cut where it is long, and never turning the words beside it around.
    static QString Quoted(const QString& name);

    /// Has the lines of a Persian text begin at the right, also where a Latin name comes first. Laid out from the left,
    /// "Ali shot at Sara" would read as "Sara shot at Ali".
    static QString FromRight(const QString& text);
    static QString PlainFromRight(const QString& text) { return FromRight(Plain(text)); }

    /// Turns a result of this class into Qt's styled text. All else in it is escaped, so no text can name an image.
    /// Colours too dark to read are lightened; with `oneSize` the size tags have no effect.
    static QString ToStyledText(const QString& sanitised, bool oneSize = false);

    static bool HasSplitLetterRunInRtl(QStringView text, bool latinOnly);
    static bool IsRtlCharacter(QChar unit);
    /// By which one name passes for another: control characters, marks that turn the words after them around, spaces
    /// without width, and those for private use, which are drawn as the game's own icons, such as its blue tick.
    /// Joiners, which change how letters look, are not among them.
    static bool IsMisleading(char32_t character);
    /// The tag that begins at `start`, written the usual way or with mirrored brackets.
    static std::optional<Tag> TryTag(QStringView text, qsizetype start);

private:
    static QString WithPersianLetters(const QString& text);
    static QString WithCanonicalTags(const QString& input, bool rich);
};

} // namespace Dravelin
