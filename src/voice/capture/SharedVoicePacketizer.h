#pragma once

#include "voice/sound/SharedOpus.h"

#include <functional>
#include <vector>

namespace Dravelin {

/// Encodes recorded frames and gathers them into audio payloads. It does not allocate once it is made.
class SharedVoicePacketizer {
public:
    static constexpr size_t FrameSamples = 960;

    using Send = std::function<void(QByteArrayView payload, int frames)>;

    /// Throws std::invalid_argument when the bit rate does not fit into datagrams of that size and count of frames.
    SharedVoicePacketizer(int seat, int framesPerPacket, int maximumDatagramBytes, int bitrate, int complexity);

    /// Adds a frame of 20 ms. A payload that is full goes to `send`, unless nothing in it was audible.
    void Push(std::span<const float> pcm, bool frameAudible, const Send& send);
    /// Forgets the payload under construction.
    void ResetPending();

private:
    const int m_seat;
    const int m_framesPerPacket;
    const int m_largestFrame;
    SharedOpusEncoder m_encoder;
    std::vector<char> m_payload;
    size_t m_length = 0;
    int m_frames = 0;
    bool m_isAudible = false;
};

} // namespace Dravelin
