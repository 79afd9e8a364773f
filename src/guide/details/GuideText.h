#pragma once

#include <QStringList>

namespace Dravelin::Guide::GuideText {

/// No label holds more of a guide, since a text is laid out whole.
constexpr qsizetype LongestChunk = 1800;

/// Cuts a text into the labels that show it one below the other. A cut goes to the end of a line where there is one in
/// the second half, else to the end of a word. An empty text is one empty chunk.
QStringList Chunks(const QString& text);

} // namespace Dravelin::Guide::GuideText
