#include "localserver/voice/SimulatedSpeakers.h"

#include "core/Files.h"
#include "localserver/rooms/Crowd.h"
#include "voice/capture/SharedVoicePacketizer.h"

#include <QFile>

#include <sndfile.h>

namespace Dravelin::Local {
namespace {

constexpr int VoicesOfAKind = 5;
constexpr int SampleRate = 48'000;
constexpr int FramesPerPacket = 2;
constexpr double PacketSeconds = 0.04;
constexpr int LargestPacket = 1400;
constexpr int Bitrate = 24'000;
constexpr int Complexity = 5;

/// In the order of their recordings.
const QStringList& Lines() {
    static const QStringList lines =
        QString::fromUtf8(ReadFile(ArtFolder() + "/voices/lines.txt").value_or(QByteArray())).split('\n');
    return lines;
}

/// Neighbours have different voices.
QString RecordingOf(const RoomUser& speaker, const QString& words) {
    return QString("%1/voices/%2%3/%4.ogg")
        .arg(ArtFolder(), IsWoman(speaker) ? "woman" : "man")
        .arg(speaker.IdInRoom / 2 % VoicesOfAKind)
        .arg(Lines().indexOf(words));
}

} // namespace

struct SimulatedSpeakers::Speech {
    std::unique_ptr<SNDFILE, int (*)(SNDFILE*)> recording;
    double begun = 0;
    double seconds = 0;
    int packets = 0;
    SharedVoicePacketizer packetizer;
    Timer next;
};

SimulatedSpeakers::SimulatedSpeakers(Room& room, VoiceRelay& relay) : m_room(room), m_relay(relay) {
    QObject::connect(&room, &Room::said, [this](int seat, const QString& words) { Begin(seat, words); });
}

SimulatedSpeakers::~SimulatedSpeakers() = default;

bool SimulatedSpeakers::CanSay(const QString& words) {
    return Lines().contains(words);
}

void SimulatedSpeakers::Begin(int seat, const QString& words) {
    const Room::Member* speaker = m_room.MemberAt(seat);
    if (!speaker || !m_room.MaySpeak(seat))
        return;
    SF_INFO info{};
    SNDFILE* recording = sf_open(QFile::encodeName(RecordingOf(speaker->user, words)), SFM_READ, &info);
    if (!recording)
        return;
    m_speeches[seat] =
        std::make_unique<Speech>(Speech{.recording = {recording, &sf_close},
                                        .begun = Time::Real(),
                                        .seconds = double(info.frames) / SampleRate,
                                        .packetizer{seat, FramesPerPacket, LargestPacket, Bitrate, Complexity}});
    m_room.OpenMicrophone(seat);
    Continue(seat);
}

void SimulatedSpeakers::Continue(int seat) {
    Speech& speech = *m_speeches.at(seat);
    const double spoken = Time::Real() - speech.begun;
    for (; speech.packets * PacketSeconds <= std::min(spoken, speech.seconds); ++speech.packets) {
        if (m_relay.HasListeners())
            SendPacket(seat, speech);
    }
    if (spoken < speech.seconds && m_room.MaySpeak(seat) && m_room.MemberAt(seat)->user.IsMicOpen) {
        speech.next.Start(speech.packets * PacketSeconds - spoken, [this, seat] { Continue(seat); });
    } else {
        m_speeches.erase(seat);
        m_room.CloseMicrophone(seat);
    }
}

void SimulatedSpeakers::SendPacket(int seat, Speech& speech) {
    for (int frame = 0; frame < FramesPerPacket; ++frame) {
        std::array<float, SharedVoicePacketizer::FrameSamples> samples{};
        sf_readf_float(speech.recording.get(), samples.data(), samples.size());
        speech.packetizer.Push(samples, true,
                               [&](QByteArrayView payload, int frames) { m_relay.Speak(seat, payload, frames); });
    }
}

} // namespace Dravelin::Local
