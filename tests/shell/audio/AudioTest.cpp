#include "shell/UIManager.h"
#include "shell/audio/FxPlayer.h"
#include "shell/audio/MusicPlayer.h"
#include "shell/audio/Narator.h"
#include "tests/support/SceneTest.h"

namespace Dravelin {
namespace {

using testing::ElementsAre;

class Audio : public SceneTest {
protected:
    Audio() { Open(); }

    void Open() {
        Load(R"(import Dravelin.Shell
                Item {
                    component Level: Item { property real value }
                    Level { id: fx } Level { id: music } Level { id: ravi }
                    UIManager { sliderFx: fx; sliderMusic: music; sliderRavi: ravi }
                    GameAudio {}
                })");
    }

    /// The loudest sample of the next tenth of a second.
    float Peak() {
        EXPECT_TRUE(WaitFor([] { return !BackgroundWork::Any(); }));
        Frames();
        std::vector<float> block(Mixer::SampleRate / 10);
        Mixer::Current().Render(block);
        return std::ranges::max(block);
    }

    static QString NameOf(const AudioSource& source) {
        return source.IsPlaying() ? source.Clip().Path().section('/', -2).chopped(4) : "";
    }

    QStringList HearNarrator() {
        QStringList heard;
        for (const AudioSource& player = Narator::instance->player; player.IsPlaying();) {
            heard += NameOf(player);
            Advance(player.Clip().Length() + 0.01, 60);
        }
        return heard;
    }

    static MusicPlayer& Music() { return *MusicPlayer::instance; }
};

TEST_F(Audio, EffectsSoundOverEachOtherAtAVolumeThatOutlivesARestart) {
    phone->audible = true;
    FxPlayer::instance->PlayGameFx(-1);
    FxPlayer::instance->PlayGameFx(int(FxPlayer::instance->FxGameClips.size()));
    EXPECT_EQ(Peak(), 0);
    FxPlayer::instance->PlayFx(0);
    const float one = Peak();
    EXPECT_GT(one, 0.1);

    setNumber(UIManager::instance->sliderFx, 0.25);
    FxPlayer::instance->SetVolume();
    Restart();
    Open();
    EXPECT_EQ(numberOf(UIManager::instance->sliderFx), 0.25);
    FxPlayer::instance->PlayFx(0);
    FxPlayer::instance->PlayFx(0);
    EXPECT_NEAR(Peak(), one / 2, 0.001);
}

TEST_F(Audio, ARushOfEffectsLeavesTheOtherSoundsTheirVoices) {
    constexpr int vote = 12;
    phone->audible = true;
    for (int count = 0; count < 100; ++count)
        FxPlayer::instance->PlayFx(vote);
    EXPECT_GT(Peak(), 0.1);
    EXPECT_TRUE(Mixer::Current().Start(std::make_shared<std::vector<float>>(1), 0, false, 1));
}

TEST_F(Audio, EveryClipThatTheSceneNamesExists) {
    SoundLibrary effects("effects");
    for (const QString& name : FxPlayer::instance->FxClips + FxPlayer::instance->FxGameClips)
        EXPECT_TRUE(effects.Clip(name)) << name.toStdString();
    SoundLibrary music("music");
    for (const SoundTrack* track : Music().tracks)
        EXPECT_TRUE(music.Clip(track->clip.first())) << track->name.toStdString();
}

TEST_F(Audio, MusicCrossFadesKeepsATrackOfTwoStatesAndFadesOutOnAnUnknownOne) {
    Music().SetState(2);
    Advance(0.52);
    EXPECT_EQ(NameOf(Music().getPlayer()), "music/night");
    EXPECT_NEAR(Music().getPlayer().Volume(), 0.25, 0.02);
    Music().SetState(3);
    Advance(1);
    EXPECT_NEAR(Music().getPlayer().Position(), 1.5, 0.05);
    EXPECT_EQ(Music().getPlayer().Volume(), 0.5);

    Music().SetState(77);
    Advance(0.5);
    EXPECT_TRUE(Music().getPlayer().IsPlaying());
    Advance(0.6);
    EXPECT_FALSE(Music().getPlayer().IsPlaying());
}

TEST_F(Audio, HomeMusicStaysOutOfRooms) {
    bool inRoom = false;
    Music().isInRoom = [&] { return inRoom; };
    Music().SetState(MusicPlayer::Home);
    Advance(2);
    EXPECT_EQ(NameOf(Music().getPlayer()), "music/home");
    inRoom = true;
    Advance(1.1);
    Music().SetState(MusicPlayer::Home);
    Frames(2);
    EXPECT_EQ(NameOf(Music().getPlayer()), "");
}

TEST_F(Audio, AVoicePauseHoldsTheFadeAndALoopSegmentRepeats) {
    SoundTrack& track = *Music().tracks.first();
    track.LoopDuringClip = true;
    track.timeLoopstart = 2;
    track.timeLoopEnd = 3;
    Music().SetState(MusicPlayer::PauseForVoice);
    Music().SetState(MusicPlayer::Home);
    Advance(5);
    EXPECT_FALSE(Music().getPlayer().IsPlaying());
    EXPECT_EQ(Music().getPlayer().Volume(), 0);
    Music().SetState(MusicPlayer::ResumeAfterVoice);
    Advance(3.5);
    EXPECT_NEAR(Music().getPlayer().Position(), 2.5, 0.05);
}

TEST_F(Audio, TheNarratorSpeaksKnownLinesInOrderInTheRoomsVoice) {
    Narator& narrator = *Narator::instance;
    narrator.raviIndex = [] { return 2; };
    narrator.playSequently(QStringList{"109s1", "../1/3", "443", "3"});
    narrator.playSequently(QList{-1, 5, 9999});
    EXPECT_THAT(HearNarrator(), ElementsAre("2/109s1", "2/3", "2/5"));

    narrator.playSequently(QStringList(10'000, "1"));
    EXPECT_LT(HearNarrator().size(), 200);

    narrator.TestDummy();
    narrator.Stop();
    narrator.TestDummy();
    narrator.SetStop(false);
    Frames();
    EXPECT_FALSE(narrator.player.IsPlaying());
}

TEST_F(Audio, ALateListenerHearsTheRestOfAnAnnouncement) {
    Narator& narrator = *Narator::instance;
    EXPECT_FALSE(narrator.PlayInteractionVoices({"finale"}, 0, 0));
    SoundLibrary music("music");
    narrator.scenarioVoice = [&](int, const QString& name) { return music.Clip(name); };
    EXPECT_FALSE(narrator.PlayInteractionVoices({"finale", "missing"}, 0, 0));
    EXPECT_FALSE(narrator.player.IsPlaying());

    EXPECT_TRUE(narrator.PlayInteractionVoices({"finale", "vote"}, 0, int(music.Clip("finale").Length() * 1000) + 500));
    EXPECT_EQ(NameOf(narrator.player), "music/vote");
    EXPECT_NEAR(narrator.player.Position(), 0.5, 0.01);
}

} // namespace
} // namespace Dravelin
