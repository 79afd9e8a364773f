#include "game/tools/AdminPanel.h"
#include "game/tools/PlayerActions.h"
#include "game/tools/UserPropertiesManager.h"
#include "localserver/rooms/Room.h"
#include "tests/support/lobby/LobbyTest.h"

namespace Dravelin {
namespace {

using testing::ElementsAre;
using testing::IsEmpty;

TEST(PlayerRules, EachStandingGetsItsActions) {
    using enum PlayerAction;
    const PlayerActions moderating = Report | MicRights | Remove | VoiceGroup | BlockChat | ChangeSeat;
    const PlayerActions voice = Report | MicRights | MicClose | VoiceGroup;
    const struct {
        const char* who;
        RoomStanding standing;
        Phase phase;
        int target;
        PlayerActions actions;
    } cases[] = {
        {"special user", {.accType = 1, .isJoined = true}, Phase::lobby, 0, Report},
        {"player on the own card", {.ownSeat = 3}, Phase::lobby, 3, {}},
        {"player on the own card in the game", {.ownSeat = 3}, Phase::Game, 3, {}},
        {"creator", {.isCreator = true}, Phase::lobby, 0, moderating | MicClose | Kick | MakeModerator | Unjoin},
        {"creator on the own card",
         {.isCreator = true, .ownSeat = 3},
         Phase::lobby,
         3,
         MicRights | VoiceGroup | BlockChat | ChangeSeat | MicClose | MakeModerator | Unjoin},
        {"creator on a moderator",
         {.isCreator = true},
         Phase::lobby,
         16,
         Report | MicRights | Remove | VoiceGroup | ChangeSeat | MicClose | Kick | DismissModerator},
        {"moderator", {.ownSeat = 17}, Phase::lobby, 0, moderating},
        {"observer looking in", {.accType = 2}, Phase::lobby, 18, Report | BoostAndAge | TimedBan},
        {"manager looking in",
         {.accType = 4},
         Phase::lobby,
         16,
         Report | TimedBan | MicClose | Remove | Kick | MicRights | Unjoin | DismissModerator},
        {"creator in the game", {.isCreator = true}, Phase::Game, 0, Report},
        {"player in a game with a moderator", {.roomHasModerator = true}, Phase::Game, 0, {}},
        {"moderator in the game", {.isModerator = true}, Phase::Game, 0, voice | KillAndRevive | BlockChat},
        {"moderator on the other one", {.isModerator = true}, Phase::Game, 17, voice},
        {"observer who plays", {.accType = 2, .isSeated = true}, Phase::Game, 0, voice | BoostAndAge},
        {"observer who watches",
         {.accType = 2},
         Phase::Game,
         0,
         voice | BoostAndAge | TimedBan | KillAndRevive | BlockChat},
        {"player at the results", {}, Phase::Resault, 0, {}},
        {"senior at the results",
         {.accType = 3},
         Phase::Resault,
         0,
         MicRights | Remove | MicClose | BoostAndAge | Kick | TimedBan},
    };
    for (const auto& [who, standing, phase, target, actions] : cases)
        EXPECT_EQ(standing.ActionsOn(target, phase).toInt(), actions.toInt()) << who;
}

TEST(PlayerRules, ATimedBanStaysWithinTheAccountsLimit) {
    const std::tuple<int, QString, QString, QString> cases[] = {
        {2, "", "abc", "زمان محدودیت وارد نشده"},
        {2, "1.5", "abc", "درست وارد نشده"},
        {2, "0", "abc", "حداقل 1 ساعت"},
        {2, "336", "abc", ""},
        {2, "337", "abc", "336"},
        {2, "۳۳۷", "abc", "336"},
        {3, "721", "abc", "720"},
        {4, "8761", "", "8760"},
        {3, "720", "ab", "حداقل 3"},
        {4, "8760", "", ""},
    };
    for (const auto& [access, hours, reason, notice] : cases) {
        const auto refusal = TimedBanRefusal(access, hours, reason);
        EXPECT_EQ(refusal.has_value(), !notice.isEmpty()) << hours.toStdString();
        EXPECT_TRUE(refusal.value_or("").contains(notice)) << hours.toStdString();
    }
}

class PlayerPanel : public LobbyTest {
public:
    PlayerPanel() {
        room.SignIn(4);
        own = room.SitDown({.simulated = 0, .isOwn = true});
        for (const int seat : {1, 2, 16})
            room.Room().SeatSimulated(Member(seat));
        room.TakeSent();
        room.roomAnswers = false;
    }

    static UserPropertiesManager& Panel() { return *UserPropertiesManager::instnce; }
    void Open(int seat) { Click(Card(seat).handleCenterAvatar); }

    int own = -1;
};

TEST_F(PlayerPanel, EachActionSendsItsCommandAndCloses) {
    const std::tuple<int, QString, QString> cases[] = {
        {1, "بستن میکروفن", "mcc^1"},
        {1, "اجازهٔ صحبت", "mca^1"},
        {1, "منع صحبت", "mcd^1"},
        {1, "بیرون کردن", "urr^member1"},
        {1, "اخراج و منع ورود", "urb^member1^1"},
        {1, "خالی کردن صندلی", "ujn^member1"},
        {1, "تعیین گرداننده", "sag^member1^"},
        {16, "عزل گرداننده", "rfg^member16"},
        {1, "ورود به گروه صدا", "avg^1"},
        {1, "خروج از گروه صدا", "rvg^1"},
        {2, "تقویت صدا", "sbm^1^2"},
        {2, "لغو تقویت صدا", "sbm^0^2"},
        {1, "منع پیام", "bsm^1^True"},
        {1, "اجازهٔ پیام", "bsm^1^False"},
        {2, "جابه‌جایی", "cse^2^0"},
    };
    for (const auto& [seat, action, sent] : cases) {
        Open(seat);
        Click(action);
        EXPECT_EQ(room.TakeSent().join(' '), sent);
        EXPECT_FALSE(Panel().IsActive());
    }

    PlayGame();
    for (const auto* action : {"حذف از بازی", "زنده کردن"}) {
        Open(2);
        Click(action);
    }
    EXPECT_THAT(room.TakeCommands(), ElementsAre("sdp`2", "slp`2"));
}

TEST_F(PlayerPanel, NamesThePlayerAndRefusesWhatMakesNoSense) {
    Panel().ShowPanelProperties(nullptr, -1);
    EXPECT_FALSE(Panel().IsActive());

    Open(own);
    EXPECT_TRUE(textOf(Panel().txtDisplayname).endsWith("  (خودم)"));
    Fill("memberAge", "81");
    Click("ثبت سن");
    EXPECT_TRUE(Shows("از 7 تا 80"));
    Advance(3.5, 0.25);
    Click("محدود کردن حساب");
    EXPECT_TRUE(Shows("خودتان را نمی‌توانید بن کنید!"));
    EXPECT_THAT(room.TakeSent(), IsEmpty());
}

TEST_F(PlayerPanel, NoCommandCarriesAnEmptyName) {
    using Manager = UserPropertiesManager;
    for (const auto action : {&Manager::RemoveFromRoom, &Manager::KickFromRoom, &Manager::Unjoin, &Manager::SetAsGod}) {
        Panel().ShowPanelProperties(nullptr, 9);
        (Panel().*action)();
    }
    AdminPanel::instance->SelectPlayer(9);
    AdminPanel::instance->SendWork();
    EXPECT_THAT(room.TakeSent(), IsEmpty());
}

TEST_F(PlayerPanel, TheBanFormKeepsItsTarget) {
    Open(1);
    Click("محدود کردن حساب");
    Fill("banHours", "12");
    Fill("banReason", "تقلب^x");
    Look("ban-form");
    Panel().ShowPanelProperties(&Card(2), 2);
    Click("محدود کردن");
    EXPECT_THAT(room.TakeSent(), ElementsAre("blp^member1^12^False^تقلبx"));
    EXPECT_FALSE(FindShown("banHours"));
}

TEST_F(PlayerPanel, ClosesWhenAnotherMemberTakesTheSeat) {
    Open(1);
    RoomUser newcomer = Member(1);
    newcomer.Username = "newcomer";
    room.Push("uar^" + WriteRecord(newcomer));
    EXPECT_FALSE(Panel().IsActive());
}

TEST_F(PlayerPanel, AKickDoesNotOutliveItsConnection) {
    room.roomAnswers = true;
    Open(1);
    room.Cut();
    room.Reconnect();
    room.TakeSent();
    EXPECT_FALSE(isShown(Panel().itemKick));
    Panel().KickFromRoom();
    EXPECT_THAT(room.TakeSent(), IsEmpty());
}

TEST_F(PlayerPanel, TheRoomsRulingOnKicksHoldsInEveryPhase) {
    struct Ruling : RoomManagementNeighbour {
        std::optional<bool> mayKick;
        std::optional<bool> MayKickLobbyMember(int, const QString&) const override { return mayKick; }
    };
    const auto room = std::make_shared<Ruling>();
    Network().neighbours.management = room;
    for (const Phase phase : {Phase::lobby, Phase::Resault}) {
        Network().phase = phase;
        for (const std::optional<bool> ruling : {std::optional<bool>(), std::optional(false), std::optional(true)}) {
            room->mayKick = ruling;
            Panel().ShowPanelProperties(&Card(1), 1);
            EXPECT_EQ(isShown(Panel().itemKick), ruling.value_or(true)) << int(phase);
        }
    }
}

TEST_F(PlayerPanel, HoldingACardOpensTheShortFormWhichWorksOnlyInTheLobby) {
    const std::pair<QString, QString> cases[] = {
        {"اخراج و منع ورود", "urb^member1^1"}, {"بستن میکروفن", "mcc^1"}, {"بیرون کردن از اتاق", "urr^member1"}};
    for (const auto& [choice, sent] : cases) {
        LongPress(Card(1).element());
        Click(choice);
        Click("انجام");
        EXPECT_THAT(room.TakeSent(), ElementsAre(sent));
    }
    LongPress(Card(1).element());
    Click("بستن میکروفن");
    RoomUser newcomer = Member(1);
    newcomer.Username = "newcomer";
    room.Push("uar^" + WriteRecord(newcomer));
    Click("انجام");
    EXPECT_THAT(room.TakeSent(), IsEmpty()) << "it was meant for whoever sat there before";

    AdminPanel::instance->SelectPlayer(own);
    EXPECT_FALSE(AdminPanel::instance->IsActive());

    PlayGame();
    AdminPanel::instance->SelectPlayer(1);
    Look("admin-form");
    Click("انجام");
    EXPECT_THAT(room.TakeSent(), IsEmpty());
}

} // namespace
} // namespace Dravelin
