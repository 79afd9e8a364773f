#include "core/Time.h"
#include "tests/support/core/CoreTest.h"
#include "tests/voice/VoiceSamples.h"
#include "voice/playback/SharedVoicePlayback.h"

#include <cmath>

namespace Dravelin {
namespace {

using namespace std::chrono_literals;

constexpr int Rate = 48'000;

class SharedVoicePlaybackTest : public CoreTest {
public:
    SharedVoicePlaybackTest() {
        playback.SetOutputEnabled(true);
        playback.BindSpeaker(5);
        playback.BindSpeaker(6);
        Advance(1);
    }

    /// 100 ms of a tone, spoken at this moment.
    SharedVoiceReceivedFrame Speech(int seat, quint64 sequence, quint64 session = 7, float volume = 0.4f) {
        SharedOpusEncoder encoder(24'000, 5, 400);
        std::vector<float> tone(960);
        for (size_t index = 0; index < tone.size(); ++index)
            tone[index] = volume * float(std::sin(double(index) / 960 * 10 * 2 * std::numbers::pi));
        QByteArrayList frames;
        for (int count = 0; count < 5; ++count) {
            QByteArray frame(400, '\0');
            frame.resize(encoder.Encode(tone, {frame.data(), size_t(frame.size())}));
            frames += frame;
        }
        return {Payload(seat, frames), epoch, seat, session, sequence, Time::Steady(), Time::Steady()};
    }
    /// Waits until the decode thread has dealt with all that was said. Each packet counts 5 frames, or one drop.
    [[nodiscard]] bool Settle(quint64 packets) {
        Advance(0.02);
        return WaitFor([&] { return playback.DecodedFrames() / 5 + playback.DroppedPackets() >= packets; });
    }
    float Loudness(int milliseconds = 20) {
        std::vector<float> mix(size_t(milliseconds * Rate / 1000));
        playback.Render(mix, Rate);
        return std::ranges::max(mix);
    }

    const QUuid epoch{SampleSession().roomEpoch};
    SharedVoicePlayback playback{epoch, {}};
};

TEST_F(SharedVoicePlaybackTest, ASpeakerIsHeardOnceEnoughIsThere) {
    playback.Enqueue(Speech(5, 1));
    ASSERT_TRUE(Settle(1));
    EXPECT_EQ(Loudness(), 0);
    playback.Enqueue(Speech(5, 2));
    ASSERT_TRUE(Settle(2));
    EXPECT_GT(Loudness(), 0.2);
    EXPECT_GT(Loudness(180), 0.2);
    // The last sample fades, and after the gap the speaker has to collect again.
    Loudness();
    EXPECT_EQ(Loudness(), 0);
    playback.Enqueue(Speech(5, 3));
    ASSERT_TRUE(Settle(3));
    EXPECT_EQ(Loudness(), 0);
}

TEST_F(SharedVoicePlaybackTest, AShortWordIsHeardWhenNothingFollows) {
    playback.Enqueue(Speech(5, 1));
    ASSERT_TRUE(Settle(1));
    Advance(0.17);
    EXPECT_EQ(Loudness(), 0);
    Advance(0.01);
    EXPECT_GT(Loudness(100), 0.2);
}

TEST_F(SharedVoicePlaybackTest, AfterAPauseSpeechBeginsAsLoudAsItIs) {
    playback.Enqueue(Speech(5, 1, 7, 0.9f));
    ASSERT_TRUE(Settle(1));
    Advance(1);
    EXPECT_GT(Loudness(200), 0.8);
    playback.Enqueue(Speech(5, 2, 7, 0.01f));
    ASSERT_TRUE(Settle(2));
    Advance(0.2);
    EXPECT_LT(Loudness(100), 0.02);
}

TEST_F(SharedVoicePlaybackTest, WhatPiledUpWhileTheOutputStoodStillIsCaughtUpWith) {
    SharedVoiceReceivedFrame packet = Speech(5, 0);
    const auto speak = [&] {
        ++packet.Sequence;
        packet.OriginTimestamp = Time::Steady();
        playback.Enqueue(packet);
        return Settle(packet.Sequence);
    };
    for (int count = 0; count < 4; ++count)
        ASSERT_TRUE(speak());
    for (int count = 0; count < 400; ++count) {
        ASSERT_TRUE(speak());
        Advance(0.08);
        EXPECT_GT(Loudness(100), 0.2);
    }
    int waiting = 0;
    while (Loudness() > 0.2)
        waiting += 20;
    EXPECT_LE(waiting, 200);
}

TEST_F(SharedVoicePlaybackTest, PacketsAreTakenOnceInOrderAndInTime) {
    const auto dropsOf = [&](const SharedVoiceReceivedFrame& frame) {
        const quint64 before = playback.DroppedPackets();
        playback.Enqueue(frame);
        return playback.DroppedPackets() - before;
    };
    playback.Enqueue(Speech(5, 10));
    ASSERT_TRUE(Settle(1));
    EXPECT_EQ(dropsOf(Speech(5, 10)), 1u) << "heard already";
    EXPECT_EQ(dropsOf(Speech(5, 9)), 1u) << "too late in its order";
    EXPECT_EQ(dropsOf(Speech(5, 11, 6)), 1u) << "an older session";
    EXPECT_EQ(dropsOf(Speech(9, 11)), 1u) << "nobody's seat";
    SharedVoiceReceivedFrame frame = Speech(5, 11);
    frame.RoomEpoch = QUuid(1, 1, 1, 1, 1, 1, 1, 1, 1, 1, 1);
    EXPECT_EQ(dropsOf(frame), 1u) << "another room";
    frame = Speech(5, 11);
    frame.OriginTimestamp -= 251ms;
    EXPECT_EQ(dropsOf(frame), 1u) << "too old";
    frame = Speech(5, 11);
    frame.OriginTimestamp += 1ms;
    EXPECT_EQ(dropsOf(frame), 1u) << "from the future";
    frame = Speech(5, 11);
    frame.Payload.resize(1121);
    EXPECT_EQ(dropsOf(frame), 1u) << "too long";

    // Of four that wait, the first gives way.
    EXPECT_EQ(dropsOf(Speech(5, 14)), 0u);
    EXPECT_EQ(dropsOf(Speech(5, 12)), 0u);
    EXPECT_EQ(dropsOf(Speech(5, 13)), 0u);
    EXPECT_EQ(dropsOf(Speech(5, 13)), 1u) << "waits already";
    EXPECT_EQ(dropsOf(Speech(5, 15)), 1u);
    ASSERT_TRUE(Settle(1 + 10 + 3));
    EXPECT_EQ(playback.DecodedFrames(), 20u);
}

TEST_F(SharedVoicePlaybackTest, WhoeverIsSilencedIsSilentAtOnceAndForgotten) {
    const auto say = [&](quint64 sequence) {
        playback.Enqueue(Speech(5, sequence));
        playback.Enqueue(Speech(5, sequence + 1));
        return Settle(playback.DecodedFrames() / 5 + playback.DroppedPackets() + 2);
    };
    const std::pair<std::function<void()>, std::function<void()>> switches[] = {
        {[&] { playback.SetSpeakerAllowed(5, false); }, [&] { playback.SetSpeakerAllowed(5, true); }},
        {[&] { playback.SetOutputEnabled(false); }, [&] { playback.SetOutputEnabled(true); }},
        {[&] { playback.UnbindSpeaker(5); }, [&] { playback.BindSpeaker(5); }},
        {[&] { playback.ResetSpeaker(5); }, [] {}},
    };
    quint64 sequence = 1;
    for (const auto& [off, on] : switches) {
        ASSERT_TRUE(say(sequence));
        EXPECT_GT(Loudness(), 0.2) << sequence;
        const SharedVoiceReceivedFrame late = Speech(5, sequence + 2);
        Advance(0.01);
        off();
        EXPECT_EQ(Loudness(), 0) << sequence;
        on();
        EXPECT_EQ(Loudness(), 0) << sequence;
        const quint64 drops = playback.DroppedPackets();
        playback.Enqueue(late);
        EXPECT_EQ(playback.DroppedPackets(), drops + 1) << "spoken before";
        sequence += 10;
    }
    playback.SetSpeakerVolume(5, 0);
    ASSERT_TRUE(say(sequence));
    EXPECT_EQ(Loudness(), 0);
    EXPECT_THROW(playback.SetSpeakerVolume(5, 1.5f), std::invalid_argument);
    EXPECT_THROW(playback.SetSpeakerVolume(5, std::nanf("")), std::invalid_argument);
}

TEST_F(SharedVoicePlaybackTest, BrokenOpusCostsOnlyItsSpeaker) {
    playback.Enqueue(Speech(6, 1));
    playback.Enqueue(Speech(6, 2));
    SharedVoiceReceivedFrame broken = Speech(5, 1);
    broken.Payload = Payload(5, {"\xff\xff\xff"});
    playback.Enqueue(broken);
    ASSERT_TRUE(Settle(3));
    EXPECT_EQ(playback.DecodeErrors(), 1u);
    EXPECT_GT(Loudness(), 0.2);
    EXPECT_STREQ(playback.LastError(), "");

    playback.UnbindSpeaker(6);
    playback.Enqueue(Speech(5, 2));
    playback.Enqueue(Speech(5, 3));
    ASSERT_TRUE(Settle(5));
    EXPECT_GT(Loudness(), 0.2);
}

TEST_F(SharedVoicePlaybackTest, SpeakersComeAndGoWhileTheOutputPlays) {
    std::atomic<bool> isOver = false;
    std::thread output([&] {
        for (std::array<float, 480> mix; !isOver; std::this_thread::yield())
            playback.Render(mix, Rate);
    });
    for (quint64 sequence = 1; sequence <= 50; ++sequence) {
        const int seat = int(sequence % 20);
        playback.BindSpeaker(seat);
        playback.Enqueue(Speech(seat, sequence));
        Advance(0.02);
        playback.SetSpeakerVolume(seat, 0.5f);
        if (sequence % 3 == 0)
            playback.UnbindSpeaker(seat);
    }
    EXPECT_TRUE(WaitFor([&] { return playback.DecodedFrames() > 0; }));
    isOver = true;
    output.join();
}

TEST(SharedVoicePlaybackOptionsTest, AbsurdOptionsAreRefused) {
    EXPECT_NO_THROW(SharedVoicePlaybackOptions().Validate());
    for (const SharedVoicePlaybackOptions& options : {SharedVoicePlaybackOptions{.PrebufferMilliseconds = 1001},
                                                      {.MaximumPcmMilliseconds = 199},
                                                      {.ReorderMilliseconds = 101},
                                                      {.ReorderMilliseconds = 10, .MaximumPacketAgeMilliseconds = 10},
                                                      {.MaximumPacketsPerSpeaker = 9},
                                                      {.MaximumSpeakers = 129},
                                                      {.MaximumPayloadBytes = 6}})
        EXPECT_THROW(SharedVoicePlayback(QUuid(), options), std::invalid_argument);
}

} // namespace
} // namespace Dravelin
