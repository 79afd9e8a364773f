#pragma once

#include <algorithm>
#include <span>

namespace Dravelin {

/// Fades speech in and out within 5 ms where it begins, ends or breaks off, so that no gap clicks.
class SharedVoicePlaybackTransition {
public:
    /// The sample to play, at `rate`: `sample`, if one is `available`, or the end of what was played before.
    float Apply(float sample, bool available, int rate) {
        const float step = 200.0f / float(std::max(8000, rate));
        if (available) {
            if (!m_hadSample) {
                m_ramp = 0;
                m_resumeFrom = m_last;
            }
            m_hadSample = true;
            m_remaining = 0;
            m_ramp = std::min(1.0f, m_ramp + step);
            m_last = m_ramp < 1 ? m_ramp * sample + (1 - m_ramp) * m_resumeFrom : sample;
        } else {
            if (m_hadSample) {
                m_hadSample = false;
                m_remaining = 1;
                m_tail = m_last;
            }
            m_remaining = std::max(0.0, m_remaining - double(step));
            m_last = m_tail * float(m_remaining);
        }
        return m_last;
    }

    /// Turns a whole block, of which the first samples are available, into what is to be played.
    void Apply(std::span<float> block, size_t available, int rate) {
        size_t index = 0;
        while (index < available && !(m_hadSample && m_ramp == 1)) {
            block[index] = Apply(block[index], true, rate);
            ++index;
        }
        if (index < available)
            m_last = block[available - 1];
        for (index = available; index < block.size(); ++index)
            block[index] = HasTail() ? Apply(0, false, rate) : 0;
    }

    bool HasTail() const { return m_hadSample || m_remaining > 0; }

private:
    bool m_hadSample = false;
    float m_last = 0;
    float m_tail = 0;
    float m_ramp = 0;
    float m_resumeFrom = 0;
    double m_remaining = 0;
};

} // namespace Dravelin
