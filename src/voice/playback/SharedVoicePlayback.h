#pragma once

#include "voice/link/SharedVoiceTransport.h"
#include "voice/sound/SharedOpus.h"

#include <condition_variable>

namespace Dravelin {

struct SharedVoicePlaybackOptions {
    /// Each speaker has an output of its own, in place of one for all.
    bool UseEngineAudioSource = false;
    /// So much of a speaker is kept back before it is heard, at first and after each gap.
    int PrebufferMilliseconds = 200;
    int MaximumPcmMilliseconds = 1000;
    /// Speech younger than this waits, in case earlier speech is still on its way.
    int ReorderMilliseconds = 20;
    int MaximumPacketAgeMilliseconds = 250;
    int MaximumPacketsPerSpeaker = 3;
    int MaximumSpeakers = 128;
    int MaximumPayloadBytes = 1120;

    /// Throws std::invalid_argument for a value out of its range.
    void Validate() const;
};

/// What the members of one voice session say: each speaker's packets are put in order, decoded on a thread of its own,
/// and mixed when the output asks for them. Lost packets leave a gap.
///
/// The main thread makes it, feeds it and says who is heard. One other thread may render; take it out of the output
/// before it goes.
class SharedVoicePlayback {
public:
    /// Speech that is not followed by more is played although the prebuffer is not full.
    static constexpr std::chrono::milliseconds EndOfSpeech{200};

    /// It is silent until SetOutputEnabled. Throws std::invalid_argument.
    SharedVoicePlayback(const QUuid& epoch, const SharedVoicePlaybackOptions& options);
    ~SharedVoicePlayback();

    /// Does nothing for a speaker that is bound, or when there are too many.
    void BindSpeaker(int seat);
    void UnbindSpeaker(int seat);
    /// From 0 to 1; throws std::invalid_argument for anything else.
    void SetSpeakerVolume(int seat, float volume);
    void SetSpeakerAllowed(int seat, bool allowed);
    /// Forgets what the speaker has said so far.
    void ResetSpeaker(int seat);
    /// From any thread. Switching it off forgets what all have said so far.
    void SetOutputEnabled(bool enabled);

    void Enqueue(const SharedVoiceReceivedFrame& frame);

    /// The next samples of all speakers together. Neither waits, allocates nor frees.
    void Render(std::span<float> mix, int rate) noexcept;

    /// For an output that plays one speaker alone: its number, as long as it is bound.
    std::optional<size_t> NumberOf(int seat);
    /// The next samples of that speaker. One thread renders all of them, and Render is not called beside it.
    void RenderSpeaker(size_t number, std::span<float> output, int rate) noexcept;

    /// Empty while all is well.
    const char* LastError() const { return m_lastError; }
    quint64 DroppedPackets() const { return m_dropped; }
    quint64 DecodedFrames() const { return m_decoded; }
    quint64 DecodeErrors() const { return m_decodeErrors; }
    /// How often a speaker who was heard ran out of samples, also at the end of what was said.
    quint64 Underruns() const { return m_underruns; }

private:
    using Moment = std::chrono::nanoseconds;
    struct Speaker;

    struct Packet {
        quint64 sequence = 0;
        Moment origin{};
        std::vector<char> payload;
    };

    void Run();
    // Under the lock.
    Speaker* Find(int seat);
    bool Accept(Speaker& speaker, const SharedVoiceReceivedFrame& frame, Moment now);
    /// Puts the next packet that is due into m_packet. None if there is none.
    Speaker* TakeNext(Moment now);
    void Flush(Speaker& speaker, Moment acceptAfter);
    void Drop(Speaker& speaker);

    void Add(Speaker& speaker, std::span<float> mix, int rate) noexcept;

    /// Decodes m_packet into m_pcm, outside the lock. Gives the number of frames, or none if one is broken.
    size_t Decode(Speaker& speaker, quint64 version);

    const QUuid m_epoch;
    const SharedVoicePlaybackOptions m_options;
    const Moment m_packetAge;

    std::mutex m_gate;
    std::condition_variable m_wake;
    bool m_isStopping = false;
    /// Made one after the other and kept to the end, so that the output may walk over them at any time. A speaker that
    /// was unbound is used again.
    std::array<std::unique_ptr<Speaker>, 128> m_speakers;
    std::atomic<size_t> m_speakerCount = 0;
    size_t m_nextTurn = 0;

    std::atomic<bool> m_outputEnabled = false;
    std::atomic<const char*> m_lastError = "";
    std::atomic<quint64> m_dropped = 0;
    std::atomic<quint64> m_decoded = 0;
    std::atomic<quint64> m_decodeErrors = 0;
    std::atomic<quint64> m_underruns = 0;

    /// Used by the decode thread alone.
    Packet m_packet;
    std::vector<float> m_pcm;
    /// Used by the output's thread alone.
    std::array<float, 960> m_block;

    std::thread m_thread;
};

} // namespace Dravelin
