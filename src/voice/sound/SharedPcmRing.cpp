#include "voice/sound/SharedPcmRing.h"

#include <algorithm>
#include <bit>
#include <cmath>
#include <stdexcept>

namespace Dravelin {

SharedPcmRing::SharedPcmRing(int samples) : m_capacity(quint64(samples)) {
    if (samples < Smallest || samples > Largest)
        throw std::invalid_argument("A ring of speech holds 20 ms to 5 s.");
    m_data = std::vector<std::atomic<float>>(std::bit_ceil(size_t(samples)));
}

void SharedPcmRing::Write(std::span<const float> source) {
    quint64 written = m_written;
    for (const float sample : source)
        At(written++).store(std::isfinite(sample) ? std::clamp(sample, -1.0f, 1.0f) : 0, std::memory_order_relaxed);
    m_written = written;
    if (written > m_capacity)
        m_dropped += AdvanceTo(written - m_capacity);
}

size_t SharedPcmRing::Read(int outputRate, std::span<float> output) {
    quint64 read = m_read;
    if (read != m_next)
        m_cursor = 0;
    const quint64 written = m_written;
    const auto sampleAt = [this](quint64 position) { return At(position).load(std::memory_order_relaxed); };
    size_t filled = 0;
    if (outputRate == SampleRate && m_cursor == 0) {
        const quint64 end = read + std::min<quint64>(output.size(), read < written ? written - read : 0);
        while (read < end)
            output[filled++] = sampleAt(read++);
    }
    for (const double step = double(SampleRate) / outputRate; filled < output.size() && read < written; ++filled) {
        const float sample = sampleAt(read);
        const float next = read + 1 < written ? sampleAt(read + 1) : sample;
        output[filled] = sample + (next - sample) * float(m_cursor);
        m_cursor += step;
        const quint64 passed = std::min(quint64(m_cursor), written - read);
        read += passed;
        m_cursor = read == written ? 0 : m_cursor - double(passed);
    }
    m_next = read;
    AdvanceTo(read);
    return filled;
}

int SharedPcmRing::Count() const {
    // In this order: the other would count backwards if samples were read in between.
    const quint64 read = m_read;
    return int(std::min(m_written - read, m_capacity));
}

quint64 SharedPcmRing::AdvanceTo(quint64 position) {
    quint64 read = m_read;
    while (read < position && !m_read.compare_exchange_weak(read, position)) {
    }
    return read < position ? position - read : 0;
}

} // namespace Dravelin
