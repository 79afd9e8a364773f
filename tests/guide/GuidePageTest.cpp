#include "app/startup/GameManager.h"
#include "guide/details/GuideDetailsView.h"
#include "guide/details/GuideRoleView.h"
#include "guide/list/GuideController.h"
#include "guide/pictures/GuideImageView.h"
#include "localserver/guide/GuideService.h"
#include "localserver/rooms/GameServers.h"
#include "localserver/rooms/Room.h"
#include "tests/support/walk/RoomsClient.h"

namespace Dravelin::Guide {
namespace {

using Local::Fault;

constexpr auto TryAgain = "تلاش دوباره";
constexpr auto Failed = "دریافت اطلاعات انجام نشد؛ دوباره تلاش کنید.";

class GuidePageTest : public RoomsClient {
public:
    void Open() {
        LaunchToMainPage();
        Tap("guide");
        Expect("the list", [&] { return Rows() == GuidePage<GuideScenario>::Size; });
    }
    GuideController& List() { return *Find<GuideController>(); }
    GuideDetailsView& Details() { return *Find<GuideDetailsView>(); }
    int Rows() { return List().Scenarios()->rowCount(); }
    Local::GuideService& Service() { return servers->Get<Local::GuideService>(); }
    void Settle() {
        Expect("the end of the calls", [] { return !BackgroundWork::Any(); });
        Frames(2);
    }
};

TEST_F(GuidePageTest, EveryOrderGoesOnToItsLastPage) {
    Open();
    const int all = int(Service().chapters.size());
    for (int order = 7; order >= 0; --order) {
        Click("order" + QString::number(order));
        Settle();
        EXPECT_EQ(Rows(), GuidePage<GuideScenario>::Size);
        while (List().Pages()->HasMore()) {
            Tap("more");
            Settle();
        }
        EXPECT_EQ(Rows(), all);
        EXPECT_EQ(List().sort, order);
    }
}

TEST_F(GuidePageTest, TheListComesToRestAfterAFastWheel) {
    Open();
    QQuickItem* list = FindShown("scenarios");
    for (int away = 300; away < 360; away += 2) {
        setValue(list, "contentY", away);
        for (int notch = 0; notch < 6; ++notch)
            Wheel(centreOf(list), 1);
        Advance(0.5);
        EXPECT_FALSE(valueOf(list, "moving").toBool()) << away;
    }
}

TEST_F(GuidePageTest, EveryScenarioAndRoleHasItsWordsAndItsPicture) {
    Open();
    const auto hasPicture = [&](const GuideImage& image, int scenario, bool isRole) {
        return !Await(GuideImages::instance->Acquire(image, scenario, isRole, {})).Sprite.isNull();
    };
    for (const auto& [scenario, scoreToday, scoreThisWeek, roles] : Service().chapters) {
        SCOPED_TRACE(scenario.Title.toStdString());
        EXPECT_FALSE(scenario.Title.isEmpty() || scenario.Description.isEmpty());
        EXPECT_TRUE(hasPicture(scenario.Image, scenario.Id, false));
        EXPECT_TRUE(!scenario.Official || scenario.Guide.size() > 500);
        for (const GuideRole& role : roles) {
            EXPECT_FALSE(role.Name.isEmpty() || role.Guide.isEmpty());
            EXPECT_TRUE(hasPicture(role.Image, scenario.Id, true));
        }
    }
}

TEST_F(GuidePageTest, AFailedPageCostsOnlyItself) {
    Open();
    for (const Fault& fault : {Fault::Rubbish(), Fault::CutOff(), Fault::Status(500)}) {
        Https().SetFault("Senarios/GetScenarios", fault);
        Tap("more");
        Reach(Failed);
        EXPECT_EQ(Rows(), 20);
    }
    Look("guide-failed-page");
    Https().ClearFaults();
    Tap(TryAgain);
    Settle();
    EXPECT_EQ(Rows(), 40);

    Https().SetFault("Senarios/GetScenarios", Fault::Status(401));
    Click("refreshGuide");
    Reach("نشست معتبر نیست؛ دوباره وارد حساب شوید.");
    EXPECT_EQ(Rows(), 0);
    Https().ClearFaults();
    Tap(TryAgain);
    Settle();
    EXPECT_EQ(Rows(), 20);
}

TEST_F(GuidePageTest, WithoutItsGuideAScenarioShowsNoRoles) {
    Open();
    Https().SetFault("Senarios/GetScenario", Fault::Status(200, R"({"success": false, "code": -4})"));
    Tap("scenario1022");
    const char* gone = "این محتوا پیدا نشد یا دیگر در دسترس نیست.";
    Reach(gone);
    Click("guideTab");
    EXPECT_TRUE(FindShown(gone) && FindShown(TryAgain));
    EXPECT_FALSE(FindShown("rolesTab")->isEnabled());
    Https().ClearFaults();
    Tap(TryAgain);
    Reach("راهنمایی برای این سناریو ثبت نشده است.");

    // A change of tab drops the roles that are on their way, and they are asked for again.
    Https().SetFault("Senarios/GetScenarioRoles", Fault::Late(), 1);
    Click("rolesTab");
    EXPECT_TRUE(WaitFor([&] { return Https().LateAnswerCount() == 1; }));
    Click("guideTab");
    Https().ReleaseLateAnswers();
    Settle();
    EXPECT_EQ(Details().Roles()->rowCount(), 0);
    Tap("rolesTab");
    Reach("role1");
}

TEST_F(GuidePageTest, MoreRolesThanAPageStandByTheirSides) {
    // It is the one that players have made of three.
    Service().chapters = {Service().chapters[19]};
    LaunchToMainPage();
    Tap("guide");
    Tap("scenario1001");
    ExpectText("هر گروه پیش از بازی");
    Click("rolesTab");
    Settle();
    Tap("more");
    Settle();
    EXPECT_FALSE(Details().Pages()->HasMore());
    QList<int> sides;
    int roles = 0;
    for (int row = 0; row < Details().Roles()->rowCount(); ++row) {
        const QVariantMap line = Details().Roles()->data(Details().Roles()->index(row, 0), Qt::UserRole).toMap();
        roles += int(line["Roles"].toList().size());
        if (line["IsFirst"].toBool())
            sides.append(line["Side"].toInt());
    }
    EXPECT_EQ(roles, Service().chapters.first().roles.size());
    EXPECT_EQ(sides, (QList{1, 0, 2}));
    Look("guide-many-roles");
}

TEST_F(GuidePageTest, ALateAnswerNeverLandsElsewhere) {
    Open();
    Https().SetFault("Senarios/GetScenario", Fault::Late(), 1);
    Tap("scenario1023");
    EXPECT_TRUE(WaitFor([&] { return Https().LateAnswerCount() == 1; }));
    Key(Qt::Key_Escape);
    Tap("scenario1022");
    Https().ReleaseLateAnswers();
    Settle();
    EXPECT_EQ(Details().scenario["scenarioId"], 1022);

    // Closed in the middle of everything, the guide leaves nothing behind.
    Https().SetFault("Senarios/", Fault::Late());
    Https().SetFault("guide/pictures", Fault::Late());
    Key(Qt::Key_Escape);
    Click("order3");
    EXPECT_TRUE(WaitFor([&] { return Https().LateAnswerCount() > 0; }));
    Key(Qt::Key_Escape);
    EXPECT_TRUE(WaitFor([] { return !BackgroundWork::Any(); }));
    EXPECT_EQ(Rows(), 0);
    EXPECT_EQ(GuideImages::instance->Count(), 0U);
}

TEST_F(GuidePageTest, AGuideThatAGameHasClosedOpensWithItsList) {
    Open();
    Tap("scenario1023");
    Settle();
    Click("rolesTab");
    Tap("role1");
    hide(List().element()); // as the start of a game does
    Tap("guide");
    Reach("scenario1023");
    EXPECT_FALSE(Details().IsActive());
    Tap("scenario1023");
    Reach("rolesTab");
    EXPECT_FALSE(Find<GuideRoleView>()->IsActive());
}

TEST_F(GuidePageTest, SigningOutLeavesNothingForTheNextAccount) {
    Open();
    Https().SetFault("Senarios/GetScenario", Fault::Late(), 1);
    Tap("scenario1023");
    EXPECT_TRUE(WaitFor([&] { return Https().LateAnswerCount() == 1; }));
    GameManager::instance->LogoutLocalOnly();
    Https().ReleaseLateAnswers();
    Reach("login");
    EXPECT_FALSE(Find<GuideController>());
    SubmitLogin();
    ReachMainPage();
    EXPECT_FALSE(FindShown("refreshGuide"));
    Tap("guide");
    Reach("scenario1023");
}

TEST_F(GuidePageTest, TheClassicScenarioOfTheNewerOnesNumberHasNoGuide) {
    Games().scenarios.at(GameMode::Masson).isNewer = false;
    Local::Room& room = OpenRoom({.record = {.name = "شب یلدا", .SenarioIndex = GameMode::Masson}}, 5);
    LaunchToRoomList();
    driver.Use(room);
    Tap(Button("connectRoom", room));
    Reach("joinRoom");
    driver.Settle();
    EXPECT_FALSE(FindShown("roomGuide"));
}

TEST_F(GuidePageTest, ARoomsGuideSaysNothingBeforeItKnows) {
    Local::Room& room = OpenRoom({.record = {.name = "شب یلدا", .SenarioIndex = 1}}, 5);
    LaunchToRoomList();
    driver.Use(room);
    Tap(Button("connectRoom", room));
    Https().SetFault("Senarios/GetScenario", Fault::Late(), 1);
    Tap("roomGuide");
    EXPECT_TRUE(WaitFor([&] { return Https().LateAnswerCount() == 1; }));
    Frames(2);
    EXPECT_FALSE(Shows("کاربر #") || Shows("غیرعمومی") || Shows("برد شهر"));
    Picture("guide-room-loading");
    Https().ReleaseLateAnswers();
    ExpectText("برد شهر");
    EXPECT_TRUE(Shows("Dravelin"));
}

} // namespace
} // namespace Dravelin::Guide
