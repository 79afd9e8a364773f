#pragma once

#include "voice/sound/SharedOpus.h"

#include <QByteArrayList>

#include <functional>
#include <vector>

namespace Dravelin {

class ZVoip;

/// One opening of the older voice's microphone. It cuts what is recorded into frames of 20 ms, leaves silence out,
/// encodes the rest and packs it into datagrams. What was recorded before is not among it.
class ZVoipCapture {
public:
    static constexpr size_t FrameSamples = 960;
    /// A datagram of more would be late by a second.
    static constexpr int MostFrames = 50;

    /// Throws std::invalid_argument when the game server's settings cannot be served.
    explicit ZVoipCapture(const ZVoip& settings);
    ~ZVoipCapture();

    /// Once a frame: gives a datagram to `send` for each time that enough was said. False once the microphone has gone.
    bool Read(const std::function<void(const QByteArray& datagram)>& send);
    /// Whether anything was recorded yet.
    bool HasBegun() const { return m_hasBegun; }
    /// The peak of the last frame.
    float Level() const { return m_level; }

private:
    /// Whether a frame is speech, or follows it closely.
    bool IsAudible();
    void Encode();

    const ZVoip& m_settings;
    const int m_framesPerDatagram;
    SharedOpusEncoder m_encoder;
    std::vector<float> m_ring;
    size_t m_head = 0;
    std::array<float, FrameSamples> m_frame;
    std::vector<char> m_packet;
    QByteArrayList m_packets;
    bool m_hasBegun = false;
    float m_level = 0;
    bool m_isSpeaking = false;
    double m_fadeRemaining = 0;
};

} // namespace Dravelin
