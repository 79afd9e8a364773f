#pragma once

#include <QString>

#include <span>
#include <vector>

/// Made speech, and how to find it again. All sound is 48 kHz with one channel.
namespace Dravelin::Speech {

constexpr size_t SampleRate = 48'000;

/// A Persian line. Throws std::runtime_error without the programs that make it.
std::vector<float> Make(const QString& text);

/// Whether the speech is in what was heard. It may have lost pieces, and its rhythm between them: each second of it is
/// looked for by how its loudness rises and falls.
bool IsFound(std::span<const float> speech, std::span<const float> heard);

double Energy(std::span<const float> samples);

} // namespace Dravelin::Speech
