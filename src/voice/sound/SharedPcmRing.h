#pragma once

#include <QtGlobal>

#include <atomic>
#include <span>
#include <vector>

namespace Dravelin {

/// Decoded speech at 48 kHz on its way from the thread that writes it to the one that plays it. Neither waits for the
/// other, and nothing is allocated once it is made. A full ring gives up its oldest samples.
class SharedPcmRing {
public:
    static constexpr int SampleRate = 48'000;
    static constexpr int Smallest = SampleRate / 50;
    static constexpr int Largest = SampleRate * 5;

    /// Throws std::invalid_argument for a size out of range.
    explicit SharedPcmRing(int samples);

    /// For the writer. What is not a number becomes silence.
    void Write(std::span<const float> source);
    /// For the writer, or whoever keeps it from writing.
    void Clear() { AdvanceTo(m_written); }

    /// For the reader: fills `output`, which plays at `outputRate`, as far as there is something, and tells how far.
    size_t Read(int outputRate, std::span<float> output);

    int Count() const;
    /// How many samples a full ring has given up so far.
    quint64 DroppedSamples() const { return m_dropped; }

private:
    /// Tells how many samples it has passed over.
    quint64 AdvanceTo(quint64 position);
    std::atomic<float>& At(quint64 position) { return m_data[position & (m_data.size() - 1)]; }

    const quint64 m_capacity;
    /// Its size is a power of two.
    std::vector<std::atomic<float>> m_data;
    /// Positions count all samples since the beginning, and only grow. The writer moves `m_read` too, past what it
    /// overwrites or clears.
    std::atomic<quint64> m_written = 0;
    std::atomic<quint64> m_read = 0;
    std::atomic<quint64> m_dropped = 0;

    /// The reader's: where it goes on, and how far it is from there to the next sample.
    quint64 m_next = 0;
    double m_cursor = 0;
};

} // namespace Dravelin
