#include "clans/pages/ClanTexts.h"
#include "clans/pages/ConnectedClanPage.h"
#include "localserver/rooms/Room.h"
#include "protocol/AccessType.h"
#include "settings/GameState.h"
#include "table/cards/LobbyItem.h"
#include "talk/room/ZVoip.h"
#include "tests/clans/pages/ClanPagesTest.h"

namespace Dravelin::Clans {
namespace {

using Local::ClanHall;
using Local::Fault;

constexpr int OwnClan = 7;

std::optional<Clan> OwnClanAs(int rank, int joined = 1) {
    return Clan{.id = OwnClan, .ClansMembers = {{.userType = rank, .joinedRequested = joined}}};
}

TEST(ClanStanding, OffersOnlyWhatTheBackendWillDo) {
    struct Case {
        std::optional<Clan> own;
        int access;
        int shown;
        QString offers;
    };
    const int staff = AccessType::GameManager;
    const Case cases[] = {
        {{}, AccessType::SeniorObserver, OwnClan, "join"},
        {{}, staff, OwnClan, "manage board names"},
        {OwnClanAs(1), 0, OwnClan + 1, "names"},
        {OwnClanAs(0), 0, OwnClan, "manage board names"},
        {OwnClanAs(1), 0, OwnClan, "leave manage board names"},
        {OwnClanAs(5), 0, OwnClan, "leave board"},
        {OwnClanAs(5, 0), 0, OwnClan, "leave request"},
        {OwnClanAs(5), staff, OwnClan + 1, "manage board names"},
        {Clan{.id = OwnClan}, 0, OwnClan, "leave"},
        {Clan{.id = 0}, 0, OwnClan, "join"},
    };
    for (const Case& given : cases) {
        const ClanStanding standing(given.own, given.access);
        const Clan shown{.id = given.shown};
        QStringList offers;
        const auto add = [&](const char* name, bool isOffered) {
            if (isOffered)
                offers << name;
        };
        add("join", standing.MayJoin());
        add("leave", standing.MayLeave(shown));
        add("request", standing.IsAsking());
        add("manage", standing.MayManage(shown));
        add("board", standing.MayOpenBoard(shown));
        add("names", standing.SeesEveryName());
        EXPECT_EQ(offers.join(' '), given.offers) << &given - cases;
    }
}

TEST(JoinFilters, OneDemandThatIsMetIsEnoughButOneThatIsOffIsNone) {
    const LoginData player{.Win = 30, .Loose = 20, .PlayTime = 100, .PlayTimeGod = 10};
    const auto meets = [&](const char* filters, int joinType = ByRequest) {
        return MeetsJoinFilters({.activeJoinRequest = joinType, .joinFilters = filters}, player);
    };
    EXPECT_TRUE(meets(R"({"GameCount":50,"PlayTime":-1,"NazerTime":-1})"));
    EXPECT_FALSE(meets(R"({"GameCount":51,"PlayTime":-1,"NazerTime":-1})"));
    EXPECT_TRUE(meets(R"({"GameCount":51,"PlayTime":100,"NazerTime":11})"));
    EXPECT_FALSE(meets(R"({"GameCount":51,"PlayTime":101,"NazerTime":11})"));
    EXPECT_TRUE(meets(R"({"GameCount":0,"PlayTime":-1,"NazerTime":-1})"));
    EXPECT_TRUE(meets(R"({"GameCount":51})", Open));
    EXPECT_TRUE(meets("") && meets("{["));
}

using ClanPages = ClanPagesTest;

TEST_F(ClanPages, ListsFindsAndShowsClans) {
    OpenClans();
    EXPECT_EQ(Manager().ClansLoaded.first().id, ClanHall::ReadyClanId);
    Look("clans");
    Tap("برترین‌ها");
    Expect("the ranking", [&] { return !Manager().loading; });
    Tap("جستجو");
    Picture("clans-search");
    Tap("searchClan");
    ExpectText("باید حداقل یک ورودی را کامل درج کنید!");
    Fill("searchClanName", "ناپیدا");
    Key(Qt::Key_Return);
    Reach("کلنی با این مشخصات پیدا نشد.");
    Fill("searchClanName", "سيمرغ");
    Key(Qt::Key_Return);
    Tap("سیمرغ");
    Expect("the clan", [&] { return Manager().LastShowedClan.has_value(); });
    const Clan& clan = servers->Get<ClanHall>().Find(Manager().LastShowedClan->id)->clan;
    const auto figure = [this](const QString& caption) { return textOf(FindShown(caption)->parentItem()).toInt(); };
    EXPECT_EQ(figure("بازی"), clan.gameCount);
    EXPECT_EQ(figure("امتیاز"), clan.score);
    PassNotice();
    Look("clan-other");
    Click("back");
    Tap("پیشنهادی");
    Tap("کمانداران شب");
    Expect("the own clan", [&] { return Manager().LastShowedClan.has_value(); });
    Look("clan-own");
}

TEST_F(ClanPages, AFailedListCanBeReadAgain) {
    Https().SetFault("services/GetRandom50Clans", Fault::Status(500));
    Tap("clans");
    Reach("تلاش دوباره");
    PassNotice();
    Picture("clans-failed");
    Https().ClearFaults();
    Click("تلاش دوباره");
    Reach("کمانداران شب");
}

TEST_F(ClanPages, AListThatComesLateDoesNotFillTheNextTab) {
    OpenClans();
    Https().SetFault("services/GetTopRankedClans", Fault::Late());
    Manager().TopClan();
    ASSERT_TRUE(WaitFor([&] { return Https().LateAnswerCount() == 1; }));
    Manager().DeleteClansUI();
    Https().ReleaseLateAnswers();
    PassNotice();
    Manager().RedrawClans();
    EXPECT_EQ(Manager().Clans()->rowCount(), 0);
}

TEST_F(ClanPages, AClanThatComesLateDoesNotReturn) {
    OpenClans();
    // Makes the clan's page, which brings its own way to read a clan.
    emit Manager().clanAsked();
    Manager().ConnectedClan = nullptr;
    Https().SetFault("services/GetClanById", Fault::Late());
    Manager().ShowClan(1);
    Manager().ShowClan(1);
    ASSERT_TRUE(WaitFor([&] { return Https().LateAnswerCount() == 1; }));
    Manager().CloseClan();
    Https().ClearFaults();
    Https().ReleaseLateAnswers();
    PassNotice();
    EXPECT_EQ(Sent("GetClanById"), 1);
    EXPECT_FALSE(isShown(Manager().panelShowClan));
    EXPECT_FALSE(Manager().LastShowedClan);
}

TEST_F(ClanPages, JoinsOnceAndLeaves) {
    BeWithoutClan();
    OpenClans();
    const Clan open = *std::ranges::find(Manager().ClansLoaded, int(JoinType::Open), &Clan::activeJoinRequest);
    OpenClan(open.id);
    Https().SetFault("services/AddMemberToClan", Fault::Dropped(), 1);
    Tap("joinClan");
    ExpectText("خطا در ارسال اطلاعات");
    PassNotice();
    EXPECT_FALSE(Manager().isChangingMembership);

    Https().SetFault("services/AddMemberToClan", Fault::Late(), 1);
    Click("joinClan");
    EXPECT_TRUE(Manager().isChangingMembership);
    Manager().JoinToGroup();
    ASSERT_TRUE(WaitFor([&] { return Https().LateAnswerCount() == 1; }));
    Https().ReleaseLateAnswers();
    ExpectText("درخواست ارسال شد!");
    Expect("the own clan", [] { return GameState::instance->clan.has_value(); });
    EXPECT_EQ(Sent("AddMemberToClan"), 2);

    PassNotice();
    OpenClan(open.id);
    EXPECT_FALSE(isShown(Manager().btnJoin));
    Tap("leaveClan");
    Look("clan-leave");
    Tap("yes");
    ExpectText("درخواست انجام شد!");
    PassNotice();
    EXPECT_FALSE(GameState::instance->clan);
}

TEST_F(ClanPages, WhoeverHasAnotherClanReadsWhyThereIsNoWayToJoin) {
    OpenClans();
    OpenClan(std::ranges::find_if(Manager().ClansLoaded, [](const Clan& clan) {
                 return clan.id != ClanHall::ReadyClanId;
             })->id);
    EXPECT_TRUE(Shows("شما عضو کلن دیگری هستید."));
    Picture("clan-of-others");
    OpenClan(ClanHall::ReadyClanId);
    EXPECT_FALSE(Shows("شما عضو کلن دیگری هستید."));
}

TEST_F(ClanPages, ARefusalShowsThatThePlayerHasAClan) {
    OpenClans();
    GameState::instance->clan.reset();
    OpenClan(ClanHall::ReadyClanId);
    Tap("joinClan");
    ExpectText("شما عضویت و یا درخواستی در یک گروه دارید!");
    Reach("openBoard");
    EXPECT_FALSE(isShown(Manager().btnJoin));
}

TEST_F(ClanPages, WhoeverWasAcceptedMeanwhileHasNoRequestToTakeBack) {
    Local::ClanEntry& own = *servers->Get<ClanHall>().Find(ClanHall::ReadyClanId);
    const int player = ServerAccount().profile.ID;
    own.RowOf(player)->joinedRequested = 0;
    OpenClans();
    own.RowOf(player)->joinedRequested = Local::ClanEntry::Joined;
    OpenClan(ClanHall::ReadyClanId);
    Reach("openBoard");
    EXPECT_FALSE(Shows("پس گرفتن درخواست"));
}

TEST_F(ClanPages, ACardInARoomLeadsToTheClanAndBack) {
    Local::Room& room = OpenRoom({.record = {.name = "کافه نادری"}}, 3);
    OpenRoomList();
    driver.Use(room);
    Tap(Button("connectRoom", room));
    Tap("joinRoom");
    Expect("a seat", [] { return Network().isJoined(); });
    driver.Settle();

    Click(ZVoip::CardOf(3)->element());
    Picture("member-with-clan");
    Tap("کلن");
    Expect("the clan", [] { return Manager().LastShowedClan.has_value(); });
    Click("back");
    EXPECT_FALSE(isShown(Manager().element()));
    EXPECT_TRUE(Network().isJoined());

    Click(ZVoip::CardOf(3)->element());
    Tap("کلن");
    Network().LeftRoom();
    Frames(2);
    EXPECT_FALSE(isShown(Manager().element()));
}

TEST_F(ClanPages, TheQuickAccessLeadsToTheOwnClansBoard) {
    Expect("the own clan", [] { return GameState::instance->clan.has_value(); });
    Tap("quickAccess");
    Advance(0.3);
    Click("quickClan");
    Reach("messageInput");
    Expect("the menu's end", [this] { return !FindShown("quickClan"); });
    Click("back");
    BeWithoutClan();
    Click("back");
    EXPECT_FALSE(isShown(Manager().element()));
    Expect("the news that the clan has let the player go", [] { return !GameState::instance->clan; });
}

} // namespace
} // namespace Dravelin::Clans
