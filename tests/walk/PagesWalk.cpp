#include "app/menu/badges/PanelAchivementBinder.h"
#include "app/menu/history/PanelGameHistoryBinder.h"
#include "clans/history/PanelMembershiphistoryBinder.h"
#include "core/Setting.h"
#include "engine/input/BackHandler.h"
#include "localserver/realtime/RealtimeService.h"
#include "localserver/rooms/Room.h"
#include "media/pictures/DeliveredSpriteView.h"
#include "services/legacy/LinkSettings.h"
#include "table/cards/LobbyItem.h"
#include "talk/room/ZVoip.h"
#include "tests/support/walk/RoomsClient.h"

namespace Dravelin {
namespace {

class PagesWalk : public RoomsClient {
public:
    /// Takes the picture once the delivered art has come.
    void Look(const QString& name) {
        for (int round = 0; round < 3; ++round) {
            Advance(0.12);
            Expect("the pictures", [&] {
                return std::ranges::all_of(
                    componentsInChildren<DeliveredSpriteView>(stage->DesignArea()),
                    [](const auto* view) { return view->CurrentKey().isEmpty() || view->IsLoaded(); });
            });
        }
        Picture("pages-" + name);
    }
    void ExpectPicture(QQuickItem* within, const QString& key) {
        Expect(key, [&] {
            return std::ranges::any_of(componentsInChildren<DeliveredSpriteView>(within),
                                       [&](const auto* view) { return view->IsLoaded() && view->CurrentKey() == key; });
        });
    }
    /// Pulls the list upwards until it has no more pages, and gives the number of its rows.
    template <class Binder>
    qsizetype PullToEnd() {
        QQuickItem* list = Reach("pagedList");
        const Binder* binder = componentInParents<Binder>(list);
        Expect("the first page", [&] { return !binder->Data().isEmpty(); });
        const QRectF box = boundsOf(list);
        for (int pull = 0; pull < 40 && binder->HasMore(); ++pull) {
            Drag({box.center().x(), box.bottom() - 20}, {box.center().x(), box.top() + 20});
            Expect("the list's rest", [&] { return !binder->IsLoading() && !valueOf(list, "moving").toBool(); });
        }
        EXPECT_FALSE(binder->HasMore());
        return binder->Data().size();
    }
    void Buy(const QString& item) {
        Tap(item);
        Expect("the item's picture", [&] { return Reach("buy")->isEnabled(); });
        Tap("buy");
        Expect("the worn " + item, [&] { return isChecked(FindShown(item)); });
        PassNotice();
    }
};

TEST_F(PagesWalk, WhatIsBoughtIsWornOnTheMainPageAndAtTheTable) {
    Local::RoomPlan plan{.record = {.name = "کافه نادری"}};
    plan.record.CreatorUsername = ServerAccount().profile.Username;
    Local::Room& room = OpenRoom(plan, 6);
    const int gems = ServerAccount().profile.Gem;
    LaunchToMainPage();
    Look("main");

    Tap("shop");
    Buy("avatar/20");
    Click("category1");
    Buy("frame/5");
    Click("convertGems");
    ExpectText("عملیات تبدیل را متوقف کردیم");
    Look("shop");
    PassNotice();

    Click("back");
    ExpectPicture(Reach("profile"), "avatar/20");
    ExpectPicture(Reach("profile"), "frame/5");
    EXPECT_LT(ServerAccount().profile.Gem, gems);
    EXPECT_EQ(textOf(FindShown("mainGems")), QString::number(ServerAccount().profile.Gem));

    OpenRoomList();
    Click("userSearch");
    Click("searchUser");
    ExpectText("یک مورد را حداقل وارد نمایید!");
    PassNotice();
    Fill("searchUsername", ServerAccount().profile.Username);
    Key(Qt::Key_Return);
    EXPECT_EQ(textOf(Reach("foundByUsername")), ServerAccount().profile.DisplayName);
    PassNotice();
    Look("search");
    Key(Qt::Key_Escape);

    driver.Use(room);
    Tap(Button("connectRoom", room));
    Tap("joinRoom");
    Expect("a seat", [] { return Network().isJoined(); });
    driver.Settle();
    ExpectPicture(ZVoip::CardOf(Network().MyIdInRoom())->element(), "avatar/20");
    ExpectPicture(ZVoip::CardOf(Network().MyIdInRoom())->element(), "frame/5");
    Look("table");

    Click("manageRoom");
    Tap("حاضران");
    Reach("اخراج");
    PassNotice();
    Look("peers");
    Key(Qt::Key_Escape);

    Click(ZVoip::CardOf(2)->element());
    Tap("پروفایل");
    EXPECT_EQ(valueOf(Reach("cardName"), "source"), room.MemberAt(2)->user.DisplayName);
    driver.StartGame();
    EXPECT_FALSE(FindShown("cardName"));
}

TEST_F(PagesWalk, FromTheLeaderboardThroughRewardsAndThePastToTheLinks) {
    Setting<LinkSettings>() = {.website = "https://example.org/",
                               .telegramChannel = "https://example.org/channel",
                               .aparat = "https://example.org/clips",
                               .supportChat = "https://example.org/help",
                               .reportChat = "https://example.org/report"};
    const LoginData before = ServerAccount().profile;
    LaunchToMainPage();

    Tap("leaderboard");
    Tap("cups");
    Reach("podium1");
    Look("leaderboard");
    Click("podium2");
    Reach("cardName");
    Look("card");
    EXPECT_GT(PullToEnd<PanelAchivementBinder>(), 40);
    Key(Qt::Key_Escape);
    Click("ownRank");
    EXPECT_EQ(textOf(Reach("cardGames")), QString::number(before.Win + before.Loose));
    Key(Qt::Key_Escape);
    Look("leaderboard-own");
    Click("back");
    Click("back");

    Tap("achievements");
    Tap("جایزه‌ها");
    Tap("claim");
    ExpectText("جایزه را دریافت کردید");
    EXPECT_GT(ServerAccount().profile.Gem, before.Gem);
    EXPECT_EQ(textOf(FindShown("pageGems")), QString::number(ServerAccount().profile.Gem));
    PassNotice();
    Look("rewards");
    Click("back");

    Tap("profile");
    Look("profile");
    Tap("badges");
    EXPECT_EQ(PullToEnd<PanelAchivementBinder>(), before.Win);
    Look("badges");
    Click("back");
    Tap("history");
    EXPECT_EQ(PullToEnd<PanelGameHistoryBinder>(), before.Win + before.Loose);
    Look("history");
    Click("کلن‌ها");
    EXPECT_GT(PullToEnd<PanelMembershiphistoryBinder>(), 20);
    Look("clans");
    Click("back");
    EXPECT_FALSE(FindShown("SendRefral"));
    Click("back");

    Tap("settings");
    EXPECT_FALSE(FindShown("GotoYoutube"));
    Click("GotoAparat");
    EXPECT_THAT(phone->opened, testing::ElementsAre(QUrl("https://example.org/clips")));
    Look("links");
}

/// Each test has a process of its own, but a player opens one page after the other in the same.
TEST_F(PagesWalk, NoPageHarmsTheNextThatIsScrolled) {
    constexpr int Friend = 900'043;
    Local::MessageArchive& archive = servers->Get<Local::RealtimeService>().archive;
    Local::MessageArchive::Conversation& talk = archive.Between(Friend, ServerAccount().profile.ID);
    for (int line = 0; line < 40; ++line)
        archive.Add(talk, Friend, {.ClientMessageId = QString::number(line), .Payload = "سلام"});
    LaunchToMainPage();

    // What leads to each page, and what then shows there.
    const QList<QStringList> ways = {
        {"quickAccess", "privateChatButton", "conversation" + QString::number(Friend), "سلام"},
        {"profile", "history", "pagedList"},
        {"leaderboard", "cups", "podium1"},
        {"achievements", "جایزه‌ها", "claim"},
        {"friends", "socialList"},
        {"clans", "clanList"},
        {"guide", "scenarios"},
        {"shop", "convertGems"}};
    for (const QStringList& way : ways) {
        for (const QString& tap : way.first(way.size() - 1)) {
            Tap(tap);
            Advance(0.3);
        }
        Reach(way.last());
        for (const int notches : {-12, 12}) {
            Wheel(boundsOf(stage->DesignArea()).center(), notches);
            Advance(1);
        }
        while (BackHandler::Front()) {
            Key(Qt::Key_Back);
            Advance(0.3);
        }
    }
}

} // namespace
} // namespace Dravelin
