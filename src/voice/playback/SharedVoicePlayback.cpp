#include "voice/playback/SharedVoicePlayback.h"

#include "core/Log.h"
#include "core/Time.h"
#include "voice/sound/SharedPcmRing.h"
#include "voice/sound/SharedVoicePlaybackTransition.h"

namespace Dravelin {
namespace {

using std::chrono::milliseconds;

constexpr size_t FrameSamples = 960;
/// How soon the decode thread looks again at a packet that was too young.
constexpr milliseconds RetryPause{5};

/// Speech is played faster by at most 1 %, which nobody hears, while more of it waits than has to.
constexpr float LargestHaste = 0.01f;
constexpr float HastePerSample = 5e-6f;
constexpr float ToleratedExcess = 960;
constexpr float AveragedSamples = 2 * SharedPcmRing::SampleRate;

int SamplesIn(int length) {
    return length * (SharedPcmRing::SampleRate / 1000);
}

} // namespace

void SharedVoicePlaybackOptions::Validate() const {
    const auto isWithin = [](int value, int lowest, int highest) { return lowest <= value && value <= highest; };
    if (!isWithin(PrebufferMilliseconds, 0, 3000) ||
        !isWithin(MaximumPcmMilliseconds, std::max(200, PrebufferMilliseconds), 5000) ||
        !isWithin(MaximumPacketAgeMilliseconds, 1, 1000) ||
        !isWithin(ReorderMilliseconds, 0, std::min(100, MaximumPacketAgeMilliseconds - 1)) ||
        !isWithin(MaximumPacketsPerSpeaker, 1, 8) || !isWithin(MaximumSpeakers, 1, 128) ||
        !isWithin(MaximumPayloadBytes, SharedVoiceWire::SmallestAudio, 65'427))
        throw std::invalid_argument("Invalid shared voice playback options.");
}

struct SharedVoicePlayback::Speaker {
    explicit Speaker(const SharedVoicePlaybackOptions& options)
        : pending(size_t(options.MaximumPacketsPerSpeaker)), pcm(SamplesIn(options.MaximumPcmMilliseconds)) {
        for (Packet& packet : pending)
            packet.payload.reserve(size_t(options.MaximumPayloadBytes));
    }

    // Under the lock.
    std::optional<int> seat;
    quint64 session = 0;
    quint64 lastSequence = 0;
    Moment acceptAfter{};
    /// The first `waiting` wait, by sequence; the others are spare buffers.
    std::vector<Packet> pending;
    size_t waiting = 0;

    /// Counts the flushes. Nothing from before one is heard after it.
    std::atomic<quint64> version = 0;
    std::atomic<bool> isAllowed = false;
    std::atomic<float> volume = 1;
    std::atomic<Moment> lastArrival{};
    SharedPcmRing pcm;
    /// How much comes at a time.
    std::atomic<int> packetSamples = 0;

    // The decode thread's.
    SharedOpusDecoder decoder;
    quint64 decoderVersion = 0;
    Moment decodedOrigin{};

    // The output's.
    quint64 renderedVersion = 0;
    bool isBuffered = false;
    float usualExcess = 0;
    SharedVoicePlaybackTransition transition;

    void RemoveFirst() {
        std::ranges::rotate(pending.begin(), pending.begin() + 1, pending.begin() + ptrdiff_t(waiting));
        --waiting;
    }
    /// True when the speaker has just run out of samples.
    bool AddTo(std::span<float> mix, std::span<float> block, int rate, int prebuffer, Moment now) noexcept;
};

SharedVoicePlayback::SharedVoicePlayback(const QUuid& epoch, const SharedVoicePlaybackOptions& options)
    : m_epoch(epoch), m_options((options.Validate(), options)),
      m_packetAge(milliseconds(options.MaximumPacketAgeMilliseconds)),
      m_pcm(FrameSamples * size_t(SharedVoiceWire::MostFrames)) {
    m_packet.payload.reserve(size_t(options.MaximumPayloadBytes));
    m_thread = std::thread(&SharedVoicePlayback::Run, this);
}

SharedVoicePlayback::~SharedVoicePlayback() {
    {
        std::lock_guard lock(m_gate);
        m_isStopping = true;
    }
    m_wake.notify_one();
    m_thread.join();
}

void SharedVoicePlayback::BindSpeaker(int seat) {
    std::lock_guard lock(m_gate);
    if (Find(seat))
        return;
    const size_t count = m_speakerCount;
    const auto end = m_speakers.begin() + ptrdiff_t(count);
    const auto unused = std::find_if(m_speakers.begin(), end, [](const auto& speaker) { return !speaker->seat; });
    if (unused == end) {
        if (count == size_t(m_options.MaximumSpeakers))
            return;
        try {
            *unused = std::make_unique<Speaker>(m_options);
        } catch (const std::runtime_error&) {
            m_lastError = "OpusUnavailable";
            return;
        }
        m_speakerCount = count + 1;
    }
    Speaker& speaker = **unused;
    speaker.seat = seat;
    speaker.session = speaker.lastSequence = 0;
    speaker.volume = 1;
    Flush(speaker, Time::Steady());
    speaker.isAllowed = true;
}

void SharedVoicePlayback::UnbindSpeaker(int seat) {
    std::lock_guard lock(m_gate);
    if (Speaker* speaker = Find(seat)) {
        speaker->isAllowed = false;
        Flush(*speaker, Time::Steady());
        speaker->seat.reset();
    }
}

void SharedVoicePlayback::SetSpeakerVolume(int seat, float volume) {
    if (!(volume >= 0 && volume <= 1))
        throw std::invalid_argument("Invalid shared voice processing value.");
    std::lock_guard lock(m_gate);
    if (Speaker* speaker = Find(seat))
        speaker->volume = volume;
}

void SharedVoicePlayback::SetSpeakerAllowed(int seat, bool allowed) {
    std::lock_guard lock(m_gate);
    Speaker* speaker = Find(seat);
    if (speaker && speaker->isAllowed.exchange(allowed) != allowed)
        Flush(*speaker, Time::Steady());
}

void SharedVoicePlayback::ResetSpeaker(int seat) {
    std::lock_guard lock(m_gate);
    if (Speaker* speaker = Find(seat))
        Flush(*speaker, Time::Steady());
}

void SharedVoicePlayback::SetOutputEnabled(bool enabled) {
    std::lock_guard lock(m_gate);
    if (m_outputEnabled.exchange(enabled) && !enabled)
        for (size_t index = 0; index < m_speakerCount; ++index)
            Flush(*m_speakers[index], Time::Steady());
}

void SharedVoicePlayback::Enqueue(const SharedVoiceReceivedFrame& frame) {
    {
        std::lock_guard lock(m_gate);
        const Moment now = Time::Steady();
        Speaker* speaker = Find(frame.SpeakerSeat);
        if (!m_outputEnabled || frame.RoomEpoch != m_epoch || frame.Payload.size() > m_options.MaximumPayloadBytes ||
            frame.OriginTimestamp > now || now - frame.OriginTimestamp > m_packetAge || !speaker ||
            !Accept(*speaker, frame, now)) {
            ++m_dropped;
            return;
        }
    }
    m_wake.notify_one();
}

SharedVoicePlayback::Speaker* SharedVoicePlayback::Find(int seat) {
    for (size_t index = 0; index < m_speakerCount; ++index)
        if (m_speakers[index]->seat == seat)
            return m_speakers[index].get();
    return nullptr;
}

bool SharedVoicePlayback::Accept(Speaker& speaker, const SharedVoiceReceivedFrame& frame, Moment now) {
    if (!speaker.isAllowed || frame.OriginTimestamp < speaker.acceptAfter || frame.SourceSessionId < speaker.session)
        return false;
    if (frame.SourceSessionId > speaker.session) {
        speaker.session = frame.SourceSessionId;
        speaker.lastSequence = 0;
        Flush(speaker, frame.OriginTimestamp);
    }
    const auto end = [&] { return speaker.pending.begin() + ptrdiff_t(speaker.waiting); };
    if (frame.Sequence <= speaker.lastSequence ||
        std::find_if(speaker.pending.begin(), end(),
                     [&](const Packet& packet) { return packet.sequence == frame.Sequence; }) != end())
        return false;
    if (speaker.waiting == speaker.pending.size())
        Drop(speaker);

    const auto place = std::find_if(speaker.pending.begin(), end(),
                                    [&](const Packet& packet) { return packet.sequence > frame.Sequence; });
    std::rotate(place, end(), end() + 1);
    ++speaker.waiting;
    place->sequence = frame.Sequence;
    place->origin = frame.OriginTimestamp;
    place->payload.assign(frame.Payload.begin(), frame.Payload.end());
    speaker.lastArrival = now;
    return true;
}

void SharedVoicePlayback::Drop(Speaker& speaker) {
    speaker.RemoveFirst();
    ++m_dropped;
}

void SharedVoicePlayback::Flush(Speaker& speaker, Moment acceptAfter) {
    ++speaker.version;
    speaker.acceptAfter = acceptAfter;
    speaker.waiting = 0;
    speaker.pcm.Clear();
}

void SharedVoicePlayback::Run() {
    try {
        std::unique_lock lock(m_gate);
        while (!m_isStopping) {
            Speaker* speaker = TakeNext(Time::Steady());
            if (!speaker) {
                const bool isAnyWaiting =
                    std::any_of(m_speakers.begin(), m_speakers.begin() + ptrdiff_t(m_speakerCount.load()),
                                [](const auto& each) { return each->waiting > 0; });
                isAnyWaiting ? void(m_wake.wait_for(lock, RetryPause)) : m_wake.wait(lock);
                continue;
            }
            const quint64 version = speaker->version;
            lock.unlock();
            const size_t frames = Decode(*speaker, version);
            lock.lock();

            if (frames == 0) {
                ++m_decodeErrors;
                ++m_dropped;
                Flush(*speaker, Time::Steady());
            } else if (speaker->version != version || Time::Steady() - m_packet.origin > m_packetAge) {
                ++m_dropped;
            } else {
                speaker->packetSamples = int(frames * FrameSamples);
                speaker->pcm.Write(std::span(m_pcm).first(frames * FrameSamples));
                m_decoded += frames;
            }
        }
    } catch (...) {
        Log::CurrentError("Voice");
        m_lastError = "PlaybackWorkerFailed";
    }
}

/// The speakers take turns, so that a flood of one never silences the others.
SharedVoicePlayback::Speaker* SharedVoicePlayback::TakeNext(Moment now) {
    const size_t count = m_speakerCount;
    for (size_t left = count; left > 0; --left) {
        Speaker& speaker = *m_speakers[m_nextTurn++ % count];
        while (speaker.waiting > 0 && now - speaker.pending.front().origin > m_packetAge)
            Drop(speaker);
        if (speaker.waiting == 0 || now - speaker.pending.front().origin < milliseconds(m_options.ReorderMilliseconds))
            continue;
        std::swap(m_packet, speaker.pending.front());
        speaker.RemoveFirst();
        speaker.lastSequence = m_packet.sequence;
        return &speaker;
    }
    return nullptr;
}

size_t SharedVoicePlayback::Decode(Speaker& speaker, quint64 version) {
    // After a pause the microphone may have been opened anew, with an encoder that knows nothing of earlier speech. A
    // decoder that still does would make the first sounds many times too loud.
    const Moment sinceLast = m_packet.origin - std::exchange(speaker.decodedOrigin, m_packet.origin);
    const bool isNewSpeech = sinceLast >= EndOfSpeech + milliseconds(speaker.packetSamples / SamplesIn(1));
    if (std::exchange(speaker.decoderVersion, version) != version || isNewSpeech)
        speaker.decoder.Reset();
    QByteArrayView packets = SharedVoiceWire::FramesOf(m_packet.payload);
    size_t frames = 0;
    while (!packets.isEmpty()) {
        const std::optional<QByteArrayView> packet = SharedVoiceWire::TakeFrame(packets);
        const auto output = std::span(m_pcm).subspan(frames * FrameSamples, FrameSamples);
        if (!packet || speaker.decoder.Decode(*packet, output) != FrameSamples)
            return 0;
        ++frames;
    }
    return frames;
}

void SharedVoicePlayback::Render(std::span<float> mix, int rate) noexcept {
    std::ranges::fill(mix, 0.0f);
    if (!m_outputEnabled)
        return;
    const size_t count = m_speakerCount;
    for (size_t index = 0; index < count; ++index)
        Add(*m_speakers[index], mix, rate);
    for (float& sample : mix)
        sample = std::clamp(sample, -1.0f, 1.0f);
}

std::optional<size_t> SharedVoicePlayback::NumberOf(int seat) {
    std::lock_guard lock(m_gate);
    for (size_t index = 0; index < m_speakerCount; ++index)
        if (m_speakers[index]->seat == seat)
            return index;
    return std::nullopt;
}

void SharedVoicePlayback::RenderSpeaker(size_t number, std::span<float> output, int rate) noexcept {
    std::ranges::fill(output, 0.0f);
    if (m_outputEnabled)
        Add(*m_speakers[number], output, rate);
}

void SharedVoicePlayback::Add(Speaker& speaker, std::span<float> mix, int rate) noexcept {
    const Moment now = Time::Steady();
    for (size_t at = 0; at < mix.size(); at += m_block.size())
        m_underruns += speaker.AddTo(mix.subspan(at, std::min(m_block.size(), mix.size() - at)), m_block, rate,
                                     SamplesIn(m_options.PrebufferMilliseconds), now);
}

bool SharedVoicePlayback::Speaker::AddTo(std::span<float> mix, std::span<float> block, int rate, int prebuffer,
                                         Moment now) noexcept {
    if (std::exchange(renderedVersion, version) != version) {
        isBuffered = false;
        transition = {};
    }
    if (!isAllowed)
        return false;
    const int waitingSamples = pcm.Count();
    if (waitingSamples > 0 && (waitingSamples >= prebuffer || now - lastArrival.load() >= EndOfSpeech))
        isBuffered = true;
    if (!isBuffered && !transition.HasTail())
        return false;

    block = block.first(mix.size());
    // Each late thread on the way, and the sender's faster clock, leave a little more waiting than before.
    const float excess = float(waitingSamples - (prebuffer - packetSamples / 2));
    usualExcess = isBuffered ? usualExcess + (excess - usualExcess) * float(block.size()) / AveragedSamples : 0;
    const float haste = std::clamp((usualExcess - ToleratedExcess) * HastePerSample, 0.0f, LargestHaste);
    const size_t read = isBuffered ? pcm.Read(rate - int(float(rate) * haste), block) : 0;
    const bool hasRunOut = isBuffered && read < block.size();
    isBuffered = read == block.size();
    transition.Apply(block, read, rate);
    const float level = volume;
    for (size_t index = 0; index < mix.size(); ++index)
        mix[index] += level * block[index];
    return hasRunOut;
}

} // namespace Dravelin
