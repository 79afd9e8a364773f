#include "ui/text/TextChunks.h"

#include "ui/text/InteractionText.h"

#include <QTextBoundaryFinder>

#include <algorithm>

namespace Dravelin {

namespace {

/// Qt unpacks the picture of an emoji anew each time it lays one out, which takes longer than this many letters for
/// each of its units.
constexpr qsizetype LettersInPicture = 5;

/// Holds for the units of all emoji.
bool IsPicture(QChar unit) {
    return unit >= u'\u2190' && !unit.isLetter();
}

/// How much of a text one label takes, in whole characters: an emoji may be joined of several, and a letter has marks.
qsizetype FittingLength(QStringView text, qsizetype longest) {
    const auto* const end = std::ranges::find_if(text, [&](QChar unit) {
        longest -= IsPicture(unit) ? LettersInPicture : 1;
        return longest < 0;
    });
    const qsizetype length = end - text.begin();
    if (length == text.size())
        return length;
    QTextBoundaryFinder characters(QTextBoundaryFinder::Grapheme, text.first(std::min(length + 2, text.size())));
    characters.setPosition(length + 1);
    const qsizetype whole = characters.toPreviousBoundary();
    // So many may be joined that they are one character without end.
    return whole > 0 ? whole : length - text[length].isLowSurrogate();
}

/// The length of the first chunk of a text, of which so much would fit.
qsizetype FirstLength(QStringView text, qsizetype fitting) {
    const QStringView window = text.first(fitting);
    const QStringView half = window.sliced(fitting / 2);
    const auto lengthUpTo = [&](auto isEnd) {
        const auto last = std::find_if(half.crbegin(), half.crend(), isEnd);
        return last == half.crend() ? 0 : window.size() - (last - half.crbegin());
    };
    if (const qsizetype line = lengthUpTo([](QChar letter) { return letter == '\n'; }))
        return line;
    if (const qsizetype word = lengthUpTo([](QChar letter) { return letter.isSpace(); }))
        return word;
    return fitting;
}

} // namespace

QStringList TextChunks(const QString& text, qsizetype longest) {
    QStringList chunks;
    QStringView rest = text;
    for (qsizetype fitting = 0; (fitting = FittingLength(rest, longest)) < rest.size();) {
        const qsizetype length = FirstLength(rest, fitting);
        const QStringView chunk = rest.first(length);
        // The next label begins a line by itself.
        chunks.append(chunk.endsWith(u'\n') ? chunk.chopped(1).toString() : chunk.toString());
        rest = rest.sliced(length);
    }
    chunks.append(rest.toString());
    std::ranges::transform(chunks, chunks.begin(), InteractionText::FromRight);
    return chunks;
}

QString Shortened(const QString& text, qsizetype longest) {
    const qsizetype fitting = FittingLength(text, longest);
    return fitting < text.size() ? text.first(FirstLength(text, fitting)) + "…" : text;
}

} // namespace Dravelin
