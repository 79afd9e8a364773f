#include "game/actions/PromptPanels.h"
#include "game/tools/UserPropertiesManager.h"
#include "tests/support/board/BoardTest.h"
#include "ui/text/InteractionText.h"

namespace Dravelin {
namespace {

using testing::ElementsAre;
using testing::IsEmpty;
using Type = MessageGameType;

const QString LinkNotice = "خطا در ارتباط اینترنتی شما";

class Prompts : public BoardTest {
protected:
    PromptPanels& Panels() { return *Board().panels; }
};

TEST_F(Prompts, QuestionsSendTheirAnswerAndClose) {
    const struct {
        QString command;
        QString button;
        QString answer;
    } questions[] = {
        {"cib", "ادامه", "cir`True"},
        {"cib", "لغو", "cir`False"},
        {"mqs", "بله", "mqa`True"},
        {"mqs", "خیر", "mqa`False"},
        {"ndc`3`5", "تیم دراز - 3 نفر ", "ndb`True"},
        {"ndc`3`5`", "تیم شهروندان - 5 نفر ", "ndb`False"},
        {"ndc`3`5`2", "تیم شهروندان - 7 نفر ", "ndb`False"},
        {"vnc`0`4", " بازیکن شماره 1", "voi`0"},
        {"vnc`0`4", " بازیکن شماره 5", "voi`4"},
        {"rpq`4`1`77", "موافقم", "rpa`4`77`True"},
        {"rpq`4`1`78", "مخالفم", "rpa`4`78`False"},
        {"dfb`6`9", "خنثی کردن", "dfb`6`0"},
        {"lmv`[3]`2", "lastMoveCard", "lcs`3"},
    };
    Play();
    for (const auto& question : questions) {
        Receive({question.command});
        Click(question.button);
        EXPECT_THAT(Sent(), ElementsAre(question.answer));
        EXPECT_FALSE(FindShown(question.button)) << question.command.toStdString();
    }
}

TEST_F(Prompts, EachShowsItsContentAndClosesUnansweredAfterItsTime) {
    const struct {
        QString command;
        QString shown;
        double seconds;
    } prompts[] = {
        {"cib", "ادامه", 6},
        {"mqs", "محافظ", 6},
        {"ndc`3`5", "تیم دراز", 6},
        {"vnc`0`4", "بازیکن شماره 5", 6},
        {"rpq`4`1`77", "فاش کردن نقش", 5},
        {"dfb`6`9", "خنثی کردن", 6},
        {"lmv`[1,2,3,4,5]`2", "یک کارت بردارید", 10},
        {"lcs`2", "خلع سلاح", 6},
        {"lcs`5", "سکوت مطلق", 6},
        {"clp`4", "به بازی برگشت", 6},
        {"erl`4`10", "قاتل حرفه‌ای", 5},
        {"nif`[0,4,7,8]`2`1`True", "طرفدار دراز", 5},
        {"nif`[-1,3]`1`0`False", "طرفدار شهروندان", 5},
        {"iqn`1`6500", "استعلام وضعیت", 6},
        {"iqr`4`2`1`1`3000", "مستقل", 3},
        {"iqn`1`", "استعلام وضعیت", 6},
        {"iqr`4`2`1``", "مستقل", 6},
    };
    DeliverArt();
    Play({.scenario = GameMode::Zudiac, .role = 4});
    for (const auto& prompt : prompts) {
        SCOPED_TRACE(prompt.command.toStdString());
        Receive({prompt.command});
        Picture("game-prompt-" + prompt.command.left(3));
        EXPECT_THAT(SeatsBehind(FindShown("prompts")), IsEmpty());
        Advance(prompt.seconds - 0.5);
        EXPECT_TRUE(Shows(prompt.shown));
        Advance(0.3);
        EXPECT_FALSE(Shows(prompt.shown));
    }
    EXPECT_THAT(Sent(), IsEmpty());
}

TEST_F(Prompts, TheCountdownRoundsUpAndStartsAnewWithEachOpening) {
    Play();
    QQuickItem* seconds = Panels().mohafezQuestion->txtTime;
    Receive({"mqs"});
    EXPECT_EQ(textOf(seconds), "6");
    Advance(5.1);
    EXPECT_EQ(textOf(seconds), "1");
    Receive({"mqs"});
    Advance(1.1);
    EXPECT_EQ(textOf(seconds), "5");
}

TEST_F(Prompts, OnlyTheChooserPicksALastMoveCard) {
    Play();
    Receive({"lmv`[3,1]`5"});
    Click("lastMoveCard");
    EXPECT_THAT(Sent(), IsEmpty());
    EXPECT_TRUE(Panels().lastMoveManager->IsActive());
}

TEST_F(Prompts, AnInquiryCountsIndependentsAsCitizensAndOutlivesAnEarlierAnswer) {
    Play();
    Receive({"iqr`1`1`0`0`2000"});
    Advance(1.5);
    Receive({"iqr`4`2`1`1`3000"});
    Advance(2);
    const PanelInquryResault& answer = *Panels().panelJavabEstelam;
    EXPECT_TRUE(answer.IsActive());
    EXPECT_EQ(textOf(answer.txtShahrvandDeathCount), "3");
    EXPECT_FALSE(isShown(answer.txtMostaghelDeathCount));
}

TEST_F(Prompts, TheRoleGuessListsThisGamesCitizensAndStartsWithNothingPicked) {
    Play({.role = 6});
    Offer({{Type::Natoii}, {Type::FireDeraz}});
    Drop(Type::Natoii, 4);
    EXPECT_FALSE(FindShown("شهروند ساده") || FindShown("رئیس دراز"));
    Click("پزشک");
    Picture("game-prompt-guess");
    Click("انصراف");
    EXPECT_THAT(Board().Actions, IsEmpty());
    Advance(1.5);

    Drop(Type::Natoii, 5);
    Click("ثبت حدس");
    EXPECT_TRUE(Shows("لطفا مجددا اقدام نمایید!"));
    Click("کارآگاه");
    Click("ثبت حدس");
    EXPECT_THAT(Sent(), ElementsAre("nto`5`2"));
    EXPECT_FALSE(Token(Type::FireDeraz)) << "the guess ends the night's actions";
}

TEST_F(Prompts, AGuessStaysWithinReachBesideOtherPrompts) {
    DeliverArt();
    Play({.players = 12, .scenario = GameMode::Zudiac, .role = 8});
    Offer({{Type::Natoii}});
    Drop(Type::Natoii, 5);
    Receive({"rpq`4`1`77", "iqr`4`2`1`1`9000"});
    Look("game-prompts-beside-a-guess");
    EXPECT_THAT(SeatsBehind(FindShown("prompts")), IsEmpty());
    EXPECT_TRUE(boundsOf(FindShown("prompts")).contains(boundsOf(FindShown("موافقم")))) << "it has only seconds";
    Click("پزشک");
    Click("ثبت حدس");
    EXPECT_THAT(Sent(), ElementsAre("nto`5`4"));
}

TEST_F(Prompts, TheNarratorIsReadBesideAPanel) {
    DeliverArt();
    const QString news = "همسایه‌ها تا صبح بیدار ماندند.";
    for (const int players : {10, 16}) {
        Play({.players = players});
        for (const int repeats : {1, 9}) {
            Receive({"txa`چه کسی به یاسمن رأی می‌دهد؟``0`5000",
                     "txa`" + news.repeated(repeats) + "`خبرها`1`5000"});
            EXPECT_FALSE(FindShown("wordsBelow"));
            Receive({"vnc`0`4"});
            Picture(QString("game-words-below-%1-%2").arg(players).arg(repeats));
            const QQuickItem* words = FindShown("wordsBelow");
            ASSERT_TRUE(words);
            EXPECT_THAT(SeatsBehind(words), IsEmpty());
            for (const QString& button : {"btnSpeaker", "callManager", "roleHelp"})
                EXPECT_FALSE(boundsOf(FindShown(button)).intersects(boundsOf(words))) << button.toStdString();
            EXPECT_EQ(valueOf(words, "contentHeight").toReal() > words->height(), repeats > 1) << "the rest scrolls";
            Advance(6);
            EXPECT_FALSE(FindShown("wordsBelow"));
        }
        Network().LeftRoom();
    }
}

TEST_F(Prompts, SherlookGuessesAmongCitizensAndDeraz) {
    Play({.players = 16, .scenario = GameMode::Sherlook, .role = 10});
    Offer({{Type::NatoiiSherlook}});
    Drop(Type::NatoiiSherlook, 4);
    EXPECT_TRUE(FindShown("شهروند ساده"));
    Picture("game-prompt-long-guess");
    Click("پدرخوانده");
    Receive({"sya"});
    EXPECT_THAT(Sent(), ElementsAre("ntS`4`8"));
}

TEST_F(Prompts, APlantedBombIsNeverSentAgainWithoutItsCode) {
    Play();
    Offer({{Type::PlantBombGozar}, {Type::FireDeraz}});
    Drop(Type::PlantBombGozar, 4);
    Click("code2");
    Picture("game-prompt-plant");
    Click("کار گذاشتن");
    EXPECT_FALSE(Token(Type::PlantBombGozar));
    Drop(Type::FireDeraz, 5);
    EXPECT_EQ(Board().parentPanelConfirm->childItems().size(), 1);
    Receive({"sya"});
    EXPECT_THAT(Sent(), ElementsAre("pbg`4`2", "fre`5"));
}

TEST_F(Prompts, FiveReportsARunAndNoneOfTheDead) {
    Play();
    Receive({"die`3"});
    Card(3).Report();
    EXPECT_FALSE(ReportWindow::instance->IsActive());

    Card(4).Report();
    ReportWindow::instance->SendReport();
    EXPECT_TRUE(ReportWindow::instance->IsActive()) << "no reason was picked";

    for (int attempt = 0; attempt < 6; ++attempt) {
        Card(4).Report();
        Click("Toggle3");
        Picture("game-report");
        Click("ارسال گزارش");
    }
    EXPECT_EQ(Sent(), QStringList(5, "rpt`2`4`3"));
    EXPECT_TRUE(Shows("شما از حداکثر تعداد گزارشتان استفاده کرده اید!"));
}

TEST_F(Prompts, AMemberOfTheLobbyIsReportedToTheBackendOnce) {
    room.SitDown();
    const auto report = [&] {
        Card(1).showUserProperties();
        Click("گزارش");
    };
    report();
    EXPECT_TRUE(Shows(InteractionText::Quoted(Card(1).usr->DisplayName) + " را گزارش"));
    Picture("lobby-report");
    Click("ارسال گزارش");
    ASSERT_TRUE(RunUntil([] { return Card(1).inLobbyReported; }, 5));
    Advance(3.1);
    report();
    EXPECT_TRUE(Shows("قبلا گزارش شده است!"));
}

TEST_F(Prompts, TheLobbyReportDoesNotCoverTheGame) {
    room.SitDown();
    Card(1).showUserProperties();
    Click("گزارش");
    ASSERT_TRUE(ReportLobby::instance->IsActive());
    room.StartGame();
    EXPECT_FALSE(ReportLobby::instance->IsActive());
}

TEST_F(Prompts, WhileTheLinkIsDownNothingIsUsedUp) {
    Play();
    Offer({{Type::FireDeraz}});
    Drop(Type::FireDeraz, 4);
    Receive({"sel`7", "sbv", "dcl`1", "wlg`2`5"});
    room.Cut();

    Confirm(Type::FireDeraz);
    EXPECT_TRUE(Shows(LinkNotice));
    EXPECT_EQ(Board().Actions.size(), 1);
    Click("رأی می‌دهم");
    EXPECT_TRUE(FindShown("رأی می‌دهم"));

    Card(5).moveChalangeToMe();
    Advance(0.3);
    EXPECT_TRUE(Token(Type::Chalenge));

    Board().DoNow(Type::MohafezQuestion);
    Click("بله");
    EXPECT_TRUE(Panels().mohafezQuestion->isShow);

    Card(4).Report();
    Click("Toggle0");
    Click("ارسال گزارش");
    EXPECT_EQ(ReportWindow::instance->RemainingReport, 5);
}

} // namespace
} // namespace Dravelin
