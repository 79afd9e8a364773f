#pragma once

#include <QStringList>

namespace Dravelin {

/// No label holds more of a text that may be of any length: it is laid out whole, and on the main thread.
constexpr qsizetype LongestChunk = 1800;
/// What somebody says in a room is shown to all there the moment it arrives, however much of it comes. Clients send
/// less.
constexpr qsizetype LongestSaying = 500;

/// Cuts a text into the labels that show it one below the other. A cut goes to the end of a line where there is one in
/// the second half, else to the end of a word. Emoji count as several letters. An empty text is one empty chunk.
/// They are for showing only: Persian ones carry the marks of `InteractionText::FromRight`.
QStringList TextChunks(const QString& text, qsizetype longest = LongestChunk);
/// The first chunk, which ends in "…" where there are more.
QString Shortened(const QString& text, qsizetype longest = LongestChunk);

} // namespace Dravelin
