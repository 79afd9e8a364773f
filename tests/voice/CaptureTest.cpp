#include "core/Time.h"
#include "tests/support/core/CoreTest.h"
#include "voice/capture/SharedVoiceCapturePump.h"
#include "voice/wire/SharedVoiceWire.h"

#include <deque>

namespace Dravelin {
namespace {

using namespace std::chrono_literals;
using Source = ISharedVoiceCaptureSource;

constexpr int Seat = 3;

class SharedVoiceCaptureAuthorizationTest : public CoreTest {
public:
    bool IsGranted() const {
        const bool isGranted = authorization.IsGrantedFor(session);
        EXPECT_EQ(isGranted, authorization.IsGrantedFast());
        return isGranted;
    }

    SharedVoiceCaptureAuthorization authorization;
    quint64 session = authorization.BeginSession();
};

TEST_F(SharedVoiceCaptureAuthorizationTest, LapsesUnlessItIsRenewed) {
    EXPECT_FALSE(IsGranted());
    authorization.Renew();
    EXPECT_TRUE(IsGranted());
    Advance(0.49);
    EXPECT_TRUE(IsGranted());
    Advance(0.01);
    EXPECT_FALSE(IsGranted());
    authorization.Renew();
    EXPECT_TRUE(IsGranted());
}

TEST_F(SharedVoiceCaptureAuthorizationTest, EveryHoldMustBeReleasedBeforeItIsRenewed) {
    authorization.Renew();
    std::shared_ptr<void> first = authorization.Hold();
    std::shared_ptr<void> second = authorization.Hold();
    EXPECT_FALSE(IsGranted());
    first.reset();
    authorization.Renew();
    EXPECT_FALSE(IsGranted());
    second.reset();
    EXPECT_FALSE(IsGranted());
    authorization.Renew();
    EXPECT_TRUE(IsGranted());
}

TEST_F(SharedVoiceCaptureAuthorizationTest, NothingIsSentOnceAHoldIsThere) {
    // Only the hold keeps the threads apart.
    int sent = 0;
    std::thread network([&] {
        for (int message = 0; message < 1000; ++message) {
            const std::shared_ptr<void> hold = authorization.Hold();
            const int before = sent;
            std::this_thread::yield();
            EXPECT_EQ(sent, before);
        }
    });
    for (int frame = 0; frame < 1000; ++frame)
        authorization.RunUnlessHeld([&] { ++sent; });
    network.join();
    EXPECT_TRUE(authorization.RunUnlessHeld([&] { ++sent; }));
}

TEST_F(SharedVoiceCaptureAuthorizationTest, OnlyANewRecordingLiftsASeal) {
    authorization.Renew();
    authorization.Seal(session - 1);
    EXPECT_TRUE(IsGranted());
    authorization.Seal(session);
    authorization.Renew();
    EXPECT_FALSE(IsGranted());
    const quint64 old = std::exchange(session, authorization.BeginSession());
    authorization.Renew();
    EXPECT_TRUE(IsGranted());
    EXPECT_FALSE(authorization.IsGrantedFor(old));
}

TEST(SharedVoicePacketizerTest, GathersFramesAndLeavesOutSilence) {
    SharedVoicePacketizer packetizer(Seat, 5, 244, 12'000, 5);
    const std::vector<float> frame(960, 0.1f);
    int sent = 0;
    for (const QByteArray& audible : {"00000", "00100", "00000", "00001"})
        for (const char each : audible)
            packetizer.Push(frame, each == '1', [&](QByteArrayView payload, int frames) {
                ++sent;
                EXPECT_EQ(frames, 5);
                EXPECT_LE(payload.size(), 244 - SharedVoiceWire::HeaderBytes);
                const SharedVoiceHeader header{.Kind = SharedVoiceKind::Audio,
                                               .Seat = Seat,
                                               .PayloadLength = quint16(payload.size()),
                                               .FrameCount = 5};
                EXPECT_TRUE(SharedVoiceWire::ValidatePayload(header, payload, 5, 5));
            });
    EXPECT_EQ(sent, 2);

    EXPECT_THROW(SharedVoicePacketizer(Seat, 5, 243, 12'000, 5), std::invalid_argument);
    EXPECT_THROW(SharedVoicePacketizer(65'536, 5, 244, 12'000, 5), std::invalid_argument);
    EXPECT_THROW(SharedVoicePacketizer(Seat, 51, 65'507, 12'000, 5), std::invalid_argument);
    EXPECT_THROW(SharedVoicePacketizer(Seat, 5, 65'508, 12'000, 5), std::invalid_argument);
}

/// A microphone that gives what it is told to.
struct Microphone {
    std::mutex mutex;
    std::deque<Source::Result> waiting;
    std::function<void()> beforeFrame = [] {};
    std::atomic<int> read = 0;
    bool isRunning = true;

    void Record(int frames, Source::Result result = Source::Result::Frame) {
        std::lock_guard lock(mutex);
        waiting.insert(waiting.end(), size_t(frames), result);
    }
    size_t Waiting() {
        std::lock_guard lock(mutex);
        return waiting.size();
    }
};

class ScriptedSource : public Source {
public:
    explicit ScriptedSource(Microphone& microphone) : m_microphone(microphone) {}

    Result Read(std::span<float> frame) override {
        std::lock_guard lock(m_microphone.mutex);
        if (m_microphone.waiting.empty())
            return Result::NothingYet;
        std::ranges::fill(frame, 0.1f);
        const Result result = m_microphone.waiting.front();
        m_microphone.waiting.pop_front();
        ++m_microphone.read;
        m_microphone.beforeFrame();
        return result;
    }
    bool IsRunning() const override {
        std::lock_guard lock(m_microphone.mutex);
        return m_microphone.isRunning;
    }
    void DiscardPending() override {
        std::lock_guard lock(m_microphone.mutex);
        m_microphone.waiting.clear();
    }

private:
    Microphone& m_microphone;
};

class SharedVoiceCapturePumpTest : public SharedVoiceCaptureAuthorizationTest {
public:
    SharedVoiceCapturePumpTest() {
        pump.emplace(
            std::make_unique<ScriptedSource>(microphone),
            std::make_unique<SharedVoicePacketizer>(Seat, 2, 1200, 12'000, 5), authorization, session,
            [this](QByteArrayView, int frames, auto created) {
                EXPECT_EQ(frames, 2);
                lastCreated = created;
                ++sent;
            },
            SharedVoiceInputOptions());
    }

    Microphone microphone;
    std::atomic<int> sent = 0;
    std::atomic<std::chrono::nanoseconds> lastCreated{};
    std::optional<SharedVoiceCapturePump> pump;
};

TEST_F(SharedVoiceCapturePumpTest, SendsWhatIsRecordedWithTheRightToSpeak) {
    authorization.Renew();
    microphone.Record(4);
    ASSERT_TRUE(WaitFor([&] { return sent == 2; }));
    EXPECT_EQ(lastCreated.load(), Time::Steady());
    EXPECT_FLOAT_EQ(pump->Peak(), 0.11f);
    EXPECT_FLOAT_EQ(pump->Rms(), 0.11f);

    // Half a payload from before a gap is not sent with what comes after it.
    microphone.Record(1);
    microphone.Record(1, Source::Result::Gap);
    microphone.Record(3);
    ASSERT_TRUE(WaitFor([&] { return sent == 3 && microphone.Waiting() == 0; }));
}

TEST_F(SharedVoiceCapturePumpTest, WhatWasSaidWithoutTheRightIsForgotten) {
    microphone.Record(10);
    // The clock moves on until the pump has noticed that there is no right, and for how long.
    ASSERT_TRUE(WaitFor([&] {
        Advance(0.05);
        return microphone.Waiting() == 0;
    }));
    EXPECT_EQ(microphone.read, 0);
    EXPECT_EQ(sent, 0);
    authorization.Renew();
    EXPECT_TRUE(WaitFor([&] {
        microphone.Record(2);
        return sent > 0;
    }));
}

TEST_F(SharedVoiceCapturePumpTest, APayloadThatMeetsAHoldWaitsForItsEndButNotForLong) {
    std::shared_ptr<void> hold;
    microphone.beforeFrame = [&] {
        if (microphone.read % 2 == 0)
            hold = authorization.Hold();
    };
    const auto recordIntoHold = [&] {
        authorization.Renew();
        microphone.Record(2);
        return WaitFor([&] {
            std::lock_guard lock(microphone.mutex);
            return hold != nullptr;
        });
    };
    const auto release = [&] {
        std::lock_guard lock(microphone.mutex);
        hold.reset();
    };
    ASSERT_TRUE(recordIntoHold());
    Advance(0.1);
    EXPECT_EQ(sent, 0);
    release();
    authorization.Renew();
    ASSERT_TRUE(WaitFor([&] { return sent == 1; }));

    ASSERT_TRUE(recordIntoHold());
    Advance(0.15);
    release();
    authorization.Renew();
    microphone.Record(1);
    ASSERT_TRUE(WaitFor([&] { return microphone.Waiting() == 0; }));
    EXPECT_EQ(sent, 1);
}

TEST_F(SharedVoiceCapturePumpTest, EndsWithItsMicrophoneOrItsRecording) {
    authorization.Renew();
    microphone.Record(1, Source::Result::Ended);
    ASSERT_TRUE(WaitFor([&] { return pump->IsCompleted(); }));
    EXPECT_STREQ(pump->LastError(), "MicrophoneCaptureStopped");
    authorization.Renew();
    EXPECT_FALSE(IsGranted());

    session = authorization.BeginSession();
    SharedVoiceCapturePump next(std::make_unique<ScriptedSource>(microphone),
                                std::make_unique<SharedVoicePacketizer>(Seat, 2, 1200, 12'000, 5), authorization,
                                session, [](auto&&...) {}, {});
    authorization.BeginSession();
    ASSERT_TRUE(WaitFor([&] { return next.IsCompleted(); }));
    EXPECT_STREQ(next.LastError(), "");
}

} // namespace
} // namespace Dravelin
