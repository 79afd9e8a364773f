#include "engine/sound/Speakers.h"

#include "engine/sound/Mixer.h"
#include "voice/devices/SharedVoiceOutputPump.h"

#include <pulse/pulseaudio.h>

namespace Dravelin {

namespace {

using namespace std::chrono_literals;
using std::chrono::milliseconds;
using Clock = std::chrono::steady_clock;

/// How much the sound server asks for at a time. With less the sound breaks up.
constexpr milliseconds UsualRequest = 20ms;
constexpr milliseconds RestingRequest = 200ms;
/// By then the table's voice writes no more silence, which would pile up and delay the next word.
constexpr milliseconds RestAfter = 2 * SharedVoiceOutputPump::LongestSilence;
constexpr milliseconds RetryInterval = 500ms;
constexpr milliseconds LongestPause = 1s;

/// What waits in the server: two requests, and what the device takes at a time, which may be more than this.
constexpr milliseconds UsualDeviceShare = 20ms;
constexpr milliseconds UsualBuffer = UsualDeviceShare + 2 * UsualRequest;

constexpr size_t Samples(Clock::duration time) {
    return size_t(Mixer::SampleRate * time / 1s);
}

/// Takes the mixer's samples as time passes, whether they are heard or not.
class MixerPace {
public:
    explicit MixerPace(Mixer& mixer) : m_mixer(mixer) {}

    void Render(std::span<float> heard, Clock::duration buffered) {
        const auto now = Clock::now();
        const auto pause = now - std::exchange(m_lastRender, now) - buffered;
        if (pause > 0s)
            m_mixer.AddPause(Samples(std::min<Clock::duration>(pause, LongestPause)));
        m_mixer.Render(heard);
    }

    bool IsStalled() const { return Clock::now() - m_lastRender >= LongestPause; }
    /// Drops what would have been heard since the last samples were taken.
    void CatchUp() {
        const auto now = Clock::now();
        m_lastRender = std::max(m_lastRender, now - LongestPause);
        for (; now - m_lastRender >= UsualBuffer; m_lastRender += UsualBuffer)
            m_mixer.Render(m_unheard);
    }

private:
    Mixer& m_mixer;
    Clock::time_point m_lastRender = Clock::now();
    std::array<float, Samples(UsualBuffer)> m_unheard;
};

/// A stream to the sound server's default device, which the server moves when that changes. It ends with the server, or
/// with its last device.
class Stream {
public:
    Stream(pa_mainloop& loop, bool mayStartServer)
        : m_context(pa_context_new(pa_mainloop_get_api(&loop), Name), pa_context_unref) {
        pa_context_connect(m_context.get(), nullptr, mayStartServer ? PA_CONTEXT_NOFLAGS : PA_CONTEXT_NOAUTOSPAWN,
                           nullptr);
    }
    ~Stream() { pa_context_disconnect(m_context.get()); }

    bool HasEnded() const {
        return !PA_CONTEXT_IS_GOOD(pa_context_get_state(m_context.get())) ||
               (m_stream && !PA_STREAM_IS_GOOD(pa_stream_get_state(m_stream.get())));
    }
    bool IsPlaying() const { return m_stream && pa_stream_get_state(m_stream.get()) == PA_STREAM_READY; }

    /// Opens the stream once the server has answered.
    void Open() {
        if (m_stream || pa_context_get_state(m_context.get()) != PA_CONTEXT_READY)
            return;
        m_stream.reset(pa_stream_new(m_context.get(), Name, &Format, nullptr));
        const pa_buffer_attr buffer = Buffer();
        pa_stream_connect_playback(m_stream.get(), nullptr, &buffer, PA_STREAM_NOFLAGS, nullptr, nullptr);
    }

    /// Gives what the server has asked for.
    void Feed(MixerPace& mixer) {
        void* data = nullptr;
        for (size_t size; (size = pa_stream_writable_size(m_stream.get())) > 0;) {
            if (pa_stream_begin_write(m_stream.get(), &data, &size) < 0)
                return;
            const std::span block(static_cast<float*>(data), size / sizeof(float));
            mixer.Render(block, std::chrono::microseconds(pa_bytes_to_usec(Granted().tlength, &Format)));
            const bool isSilent = std::ranges::all_of(block, [](float sample) { return sample == 0; });
            m_silence = isSilent ? m_silence + block.size() : 0;
            if (pa_stream_write(m_stream.get(), data, size, nullptr, 0, PA_SEEK_RELATIVE) < 0)
                return;
        }
    }

    /// In a silence the server asks rarely, unless `isCalled` says that it is about to end.
    bool Rest(bool mayRest, bool isCalled) {
        const bool isSilent = m_silence >= Samples(RestAfter);
        const bool rests = mayRest && isSilent && !isCalled;
        const milliseconds request = rests ? RestingRequest : UsualRequest;
        if (std::exchange(m_request, request) != request) {
            // PipeWire plays nothing from a buffer that is shorter than the device's share. It lengthens one when that
            // share grows, but not when it is asked for a short one again.
            m_deviceShare = std::max<int>(m_deviceShare, Granted().tlength - 2 * Granted().minreq);
            const pa_buffer_attr buffer = Buffer();
            Release(pa_stream_set_buffer_attr(m_stream.get(), &buffer, nullptr, nullptr));
            if (!rests && isSilent)
                Release(pa_stream_flush(m_stream.get(), nullptr, nullptr));
        }
        if (isCalled)
            m_silence = 0;
        return rests;
    }

private:
    /// For the desktop's volume control.
    static constexpr auto Name = "دراولین";
    static constexpr pa_sample_spec Format{PA_SAMPLE_FLOAT32NE, Mixer::SampleRate, 1};

    static quint32 Bytes(milliseconds length) { return quint32(Samples(length) * sizeof(float)); }
    static void Release(pa_operation* operation) {
        if (operation)
            pa_operation_unref(operation);
    }
    pa_buffer_attr Buffer() const {
        constexpr auto usual = quint32(-1);
        return {usual, m_deviceShare + 2 * Bytes(m_request), usual, Bytes(m_request), usual};
    }
    /// What the server has last made of a buffer.
    const pa_buffer_attr& Granted() const { return *pa_stream_get_buffer_attr(m_stream.get()); }

    const std::unique_ptr<pa_context, void (*)(pa_context*)> m_context;
    std::unique_ptr<pa_stream, void (*)(pa_stream*)> m_stream{nullptr, pa_stream_unref};
    milliseconds m_request = UsualRequest;
    size_t m_silence = 0;
    /// In bytes.
    quint32 m_deviceShare = Bytes(UsualDeviceShare);
};

} // namespace

void Speakers::Open(Mixer& mixer) {
    // Taken as audible until the thread knows better, so that the first music is not lost.
    m_audible = true;
    m_loop.reset(pa_mainloop_new(), pa_mainloop_free);
    m_thread = std::jthread([this, &mixer](const std::stop_token& closed) { Play(mixer, closed); });
}

void Speakers::Close() {
    m_thread = {};
    m_audible = false;
}

void Speakers::Wake() {
    m_isCalled = true;
    if (m_rests)
        pa_mainloop_wakeup(m_loop.get());
}

void Speakers::SetAudible(bool audible) {
    if (m_audible.exchange(audible) != audible)
        Log::Info("Sound",
                  audible ? "There is a sound device again." : "There is no sound device; the game is silent.");
}

void Speakers::Play(Mixer& mixer, const std::stop_token& closed) {
    const std::stop_callback wake(closed, [this] { pa_mainloop_wakeup(m_loop.get()); });
    const auto listen = [&](std::chrono::microseconds longest) {
        // Preparing forgets earlier wake-ups, so their reasons are looked for after it.
        if (pa_mainloop_prepare(m_loop.get(), int(longest.count())) < 0 || closed.stop_requested())
            return false;
        if (m_rests && m_isCalled)
            pa_mainloop_wakeup(m_loop.get());
        return pa_mainloop_poll(m_loop.get()) >= 0 && pa_mainloop_dispatch(m_loop.get()) >= 0;
    };
    MixerPace pace(mixer);
    std::optional<Stream> stream;
    Clock::time_point opensFrom;
    bool isPlaying = false;
    do {
        if (stream && stream->HasEnded()) {
            stream.reset();
            SetAudible(false);
        }
        if (!stream && Clock::now() >= opensFrom) {
            stream.emplace(*m_loop, opensFrom == Clock::time_point());
            opensFrom = Clock::now() + RetryInterval;
        }
        if (stream)
            stream->Open();
        isPlaying = stream && stream->IsPlaying();
        m_rests = isPlaying && stream->Rest(!mixer.IsEchoAwaited(), m_isCalled.exchange(false));
        if (isPlaying) {
            SetAudible(true);
            stream->Feed(pace);
        }
        if (!isPlaying || pace.IsStalled())
            pace.CatchUp();
    } while (listen(isPlaying || mixer.IsIdle() ? RetryInterval : UsualBuffer));
}

int Speakers::SampleRate() const {
    return Mixer::SampleRate;
}

/// The sound server converts to whatever the device wants, so the mixer's rate is the only one there is.
bool Speakers::Reset(int sampleRate, std::function<void()> changed) {
    if (sampleRate != Mixer::SampleRate)
        return false;
    MainThread::Post(std::move(changed));
    return true;
}

} // namespace Dravelin
