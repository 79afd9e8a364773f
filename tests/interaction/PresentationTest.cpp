/*
 * Drives the presentation player by hand: a test edits the shared state, Play hands it over, and
 * Advance moves time on before the board is read again. Since the state persists between calls, a
 * notice or inquiry set once is repeated in later snapshots until the test changes it. The checks
 * cover remaining time, queueing, placement and what a reset or a cut discards.
 */
#include "interaction/feedback/InteractionPresentationPlayer.h"
#include "shell/audio/Narator.h"
#include "tests/interaction/InteractionTest.h"

namespace Dravelin::NewScenariosClient {
namespace {

class Presentations : public InteractionTest {
protected:
    Presentations() : InteractionTest("Interaction/feedback/Presentations") {
        player = componentInChildren<InteractionPresentationPlayer>(scene);
        player->Initialize(controller);
    }

    // elapsedMs is the part of a presentation that had passed before this state came; only the
    // rest is shown. 8000 ms with 5000 elapsed leaves 3 s, so the line stands at 2.9 s and is gone
    // at 3.1 s.
    void Play(int elapsedMs = 0) {
        Send();
        player->Apply(state, elapsedMs);
        Frames();
    }
    /// What the next state brings.
    void Bring(const QString& body, int position, int durationMs) {
        state.Presentation =
            InteractionPresentationMessage{.Body = body, .Position = position, .DurationMs = durationMs};
    }
    QString Line() const { return valueOf(Board().txtMessage, "source").toString(); }

    InteractionPresentationPlayer* player = nullptr;
};

TEST_F(Presentations, AreShownForWhatIsLeftOfThem) {
    Bring("شهر به خواب می‌رود", 0, 8000);
    Play(5000);
    // The zero-width non-joiner in the verb comes out as a plain space.
    EXPECT_EQ(Line(), "شهر به خواب می رود");
    Advance(2.9);
    EXPECT_NE(Line(), "");
    Advance(0.2);
    EXPECT_EQ(Line(), "");

    QStringList spoken;
    Narator::instance->scenarioVoice = [&](int narrator, const QString& line) {
        spoken += QString::number(narrator) + line;
        return AudioClip();
    };
    Network().RaviIndex = 2;
    Bring("دیر", 1, 4000);
    state.Presentation->Voices = {"12"};
    Play(4000);
    EXPECT_FALSE(Shows("دیر"));
    EXPECT_THAT(spoken, testing::IsEmpty());
    // A duration of 0 has no end, so elapsed time takes nothing off it. The recorded "213" is
    // narrator 2 followed by voice 13.
    Bring("بماند", 1, 0);
    state.Presentation->Voices = {"13"};
    Play(4000);
    Advance(600);
    EXPECT_TRUE(Shows("بماند"));
    EXPECT_THAT(spoken, testing::ElementsAre("213"));
}

TEST_F(Presentations, NoticesWaitForEachOtherAndComeOnce) {
    Play();
    state.Notice = InteractionNotice{.Id = 1, .Header = "خبر", .Body = "یک", .DurationMs = 2000};
    Bring("همراه", 1, 0);
    Play();
    state.Notice = InteractionNotice{.Id = 2, .Header = "خبر", .Body = "دو", .DurationMs = 2000};
    state.Inquiry = InteractionInquiry{
        .Id = 1,
        .Header = "استعلام وضعیت",
        .Body = "از بازی دو نفر بیرون رفته‌اند: یک دراز و یک شهروند.",
        .DurationMs = 60'000};
    Play();
    // The repeat carries the same Ids and must queue nothing twice: each notice gets its 2 s once.
    Play();
    EXPECT_TRUE(Shows("یک"));
    EXPECT_TRUE(Shows("یک دراز"));
    EXPECT_FALSE(Shows("همراه"));
    Picture("presentation-notice-and-inquiry");
    for (const QString& header : {"خبر", "استعلام وضعیت"})
        EXPECT_THAT(SeatsBehind(FindShown(header)->parentItem()), testing::IsEmpty());
    Advance(2.1);
    EXPECT_TRUE(FindShown("دو"));
    Advance(2.1);
    EXPECT_FALSE(FindShown("دو"));

    // What the snapshot after a cut repeats is of the past, and what waited is too late.
    state.Notice->Id = 3;
    Play();
    state.Notice->Id = 4;
    Play();
    // Notice 3 is up and notice 4 waits at the cut; both still carry the body "دو", so one check
    // covers the two.
    controller.Disconnect();
    Frames();
    EXPECT_FALSE(FindShown("دو"));
    controller.BeginConnection(state.Scenario.Id);
    player->Clear();
    state.Notice->Id = 5;
    Play();
    Advance(0.1);
    EXPECT_FALSE(FindShown("دو"));
}

TEST_F(Presentations, NewsLeaveTheAnswerToAnInquiryInSight) {
    Play();
    state.Inquiry = InteractionInquiry{.Id = 1,
                                       .Header = "استعلام",
                                       .Body = "از بازی دو نفر بیرون رفته‌اند.",
                                       .DurationMs = 60'000};
    Play();
    state.Inquiry.reset();
    Bring("رستم به شیرین شلیک کرد!", 1, 3000);
    state.Presentation->Header = "شلیک";
    Play();
    const auto windowOf = [&](const QString& header) { return boundsOf(FindShown(header)->parentItem()); };
    EXPECT_FALSE(windowOf("استعلام").intersects(windowOf("شلیک")));
    Picture("presentation-news-and-inquiry");
}

TEST_F(Presentations, ASequencePlaysInItsTimeAndTheResultsWaitForIt) {
    const auto at = [](int ms, const QString& body) {
        return InteractionTimedPresentation{ms, {.Body = body, .DurationMs = 2000}};
    };
    // With 3000 ms gone, 1000 + 2000 is just over and 0 + 2000 long past, whatever their place in
    // the list. The entry at 4000 starts in 1 s and ends in 3 s, which gives endingUntil.
    state.PresentationSequence = {at(1000, "اول"), at(4000, "دوم"), at(0, "گذشته")};
    const double start = Time::Real();
    Play(3000);
    EXPECT_EQ(Line(), "");
    EXPECT_NEAR(player->endingUntil, start + 3, 0.05);
    Advance(1.1);
    EXPECT_EQ(Line(), "دوم");

    state.PresentationSequence = {at(1000, "سوم")};
    Play();
    player->ResetTransientPresentation();
    EXPECT_EQ(player->endingUntil, 0);
    // The same sequence must not start over after a reset, or its line would appear in 1 s.
    player->Apply(state, 0);
    Advance(1.1);
    EXPECT_NE(Line(), "سوم");
}

} // namespace
} // namespace Dravelin::NewScenariosClient
