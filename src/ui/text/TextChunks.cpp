#include "ui/text/TextChunks.h"

#include <algorithm>

namespace Dravelin {

namespace {

/// The length of the first chunk of a text that is too long for one.
qsizetype FirstLength(QStringView text, qsizetype longest) {
    const QStringView window = text.first(longest);
    const QStringView half = window.sliced(longest / 2);
    const auto lengthUpTo = [&](auto isEnd) {
        const auto last = std::find_if(half.crbegin(), half.crend(), isEnd);
        return last == half.crend() ? 0 : window.size() - (last - half.crbegin());
    };
    if (const qsizetype line = lengthUpTo([](QChar letter) { return letter == '\n'; }))
        return line;
    if (const qsizetype word = lengthUpTo([](QChar letter) { return letter.isSpace(); }))
        return word;
    return window.size() - window.last(1).front().isHighSurrogate();
}

} // namespace

QStringList TextChunks(const QString& text, qsizetype longest) {
    QStringList chunks;
    QStringView rest = text;
    while (rest.size() > longest) {
        const qsizetype length = FirstLength(rest, longest);
        const QStringView chunk = rest.first(length);
        // The next label begins a line by itself.
        chunks.append(chunk.endsWith(u'\n') ? chunk.chopped(1).toString() : chunk.toString());
        rest = rest.sliced(length);
    }
    chunks.append(rest.toString());
    return chunks;
}

} // namespace Dravelin
