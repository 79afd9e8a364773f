#include "chat/assistant/UlmarChatView.h"
#include "localserver/assistant/AssistantService.h"
#include "tests/support/walk/RoomsClient.h"

namespace Dravelin {
namespace {

class AssistantWalk : public RoomsClient {
public:
    void Open() {
        Tap("quickAccess");
        Advance(0.3);
        Picture("assistant-way-in");
        Click("assistant");
        ExpectText("متصل • آماده گفتگو");
        ExpectText("یک دستور را انتخاب کنید");
        Expect("the closed menu", [&] { return !FindShown("assistant"); });
    }
    void SignOut() {
        ClientWalk::SignOut();
        EXPECT_FALSE(Find<Assistant::UlmarChatView>());
    }
    void Command(const QString& title) {
        Click("chatMenu");
        Click(title);
    }
};

TEST_F(AssistantWalk, TalksSavesWaitsLosesTheLinkAndComesBack) {
    phone->pictureOutcome = PictureOutcome::Saved;
    LaunchToMainPage();
    Open();

    Type("سلام! امشب چه کسی دروغ می‌گوید؟");
    Key(Qt::Key_Return);
    ExpectText("من فقط دستورها را می‌فهمم");
    ExpectText("پاسخ دریافت شد");
    Command("یک پیوند");
    Tap("link");
    EXPECT_THAT(phone->opened, testing::ElementsAre(QUrl("https://example.org/")));
    Command("یک تصویر");
    Tap("save");
    ExpectText("تصویر ذخیره شد.");
    EXPECT_EQ(phone->pictures.value(0).fileName, "assistant.png");
    Picture("assistant-dark");
    Click("theme");
    Picture("assistant-light");
    Click("theme");

    Click("chatMenu");
    Picture("assistant-commands");
    Click("کمی مکث");
    ExpectText("برای ارسال بعدی 5 ثانیه صبر کنید.");
    Type("زود");
    Key(Qt::Key_Return);
    Advance(2);
    EXPECT_TRUE(Shows("برای ارسال بعدی 3 ثانیه صبر کنید."));
    Picture("assistant-countdown", 0);
    Advance(3);
    Key(Qt::Key_Return);
    ExpectText("زود");

    const QRectF before = boundsOf(FindShown("assistantWindow"));
    Drag(centreOf(FindShown("Connection")), centreOf(FindShown("Connection")) + QPointF(-40, 100));
    Drag(centreOf(FindShown("Resize window")), centreOf(FindShown("Resize window")) + QPointF(-100, -300));
    const QRectF after = boundsOf(FindShown("assistantWindow"));
    EXPECT_LT((after.topLeft() - before.topLeft() - QPointF(-40, 100)).manhattanLength(), 1);
    EXPECT_LT((after.bottomRight() - before.bottomRight() - QPointF(-140, -200)).manhattanLength(), 1);

    servers->Get<Local::AssistantService>().BreakLinks();
    ExpectText("اتصال قطع شد. برای ادامه دوباره متصل شوید.");
    Picture("assistant-lost");
    Key(Qt::Key_Escape);
    EXPECT_FALSE(FindShown("assistantWindow"));
    Open();
    EXPECT_EQ(boundsOf(FindShown("assistantWindow")), after);
    EXPECT_TRUE(Shows("زود"));
    Click("disconnect");
    EXPECT_FALSE(FindShown("assistantWindow"));
    Open();
    EXPECT_FALSE(Shows("زود"));
}

TEST_F(AssistantWalk, MakesWayForTheGameAndGoesOnMeanwhile) {
    LaunchToMainPage();
    const int seat = driver.SitDown();
    Open();
    Type("نیمه");
    driver.StartGame();
    EXPECT_FALSE(FindShown("assistantWindow"));
    Open();
    Type(" و نیمه");
    Key(Qt::Key_Return);
    driver.PushCommand("sel`" + QString::number(seat));
    EXPECT_FALSE(FindShown("assistantWindow"));
    Open();
    ExpectText("نیمه و نیمه");
    ExpectText("من فقط دستورها را می‌فهمم");
}

TEST_F(AssistantWalk, GoesWithTheAccountWhateverItIsDoing) {
    servers->Accounts().Create("sister", "secret-word", "خواهر");
    LaunchToMainPage();
    EXPECT_FALSE(Find<Assistant::UlmarChatView>());
    Open();
    Command("یک تصویر");
    Tap("save");
    Expect("the save", [&] { return phone->pictures.size() == 1; });
    Https().SetFault("assistant/picture", Local::Fault::Late(), 1);
    Command("یک تصویر");
    ASSERT_TRUE(WaitFor([&] { return Https().LateAnswerCount() == 1; }));
    Type("سلام");
    Key(Qt::Key_Return);
    SignOut();
    phone->pictures[0].finished(PictureOutcome::Saved);
    Https().ReleaseLateAnswers();

    SubmitLogin("sister", "secret-word");
    ReachMainPage();
    Tap("quickAccess");
    Advance(0.3);
    Click("assistant");
    SignOut();
    SubmitLogin();
    ReachMainPage();
    Open();
    EXPECT_EQ(Find<Assistant::UlmarChatView>()->conversation->childItems().size(), 1);
}

} // namespace
} // namespace Dravelin
