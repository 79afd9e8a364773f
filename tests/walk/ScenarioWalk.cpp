#include "game/board/GameSession.h"
#include "interaction/feedback/InteractionMessageView.h"
#include "interaction/feedback/InteractionPresentationPlayer.h"
#include "interaction/offers/GenericAbilityView.h"
#include "interaction/offers/GenericDecisionPanel.h"
#include "interaction/offers/ZiveProposalPanel.h"
#include "localserver/game/SimulatedGames.h"
#include "localserver/rooms/GameServers.h"
#include "localserver/rooms/Room.h"
#include "shell/UIManager.h"
#include "table/cards/GameItem.h"
#include "tests/support/walk/GameClient.h"

namespace Dravelin {
namespace {

using namespace NewScenariosClient;
using testing::IsEmpty;
using testing::IsSubsetOf;

constexpr int Doctor = 4;
constexpr int Liaison = 3;

/// A person plays the newer scenarios, by pointer alone, and takes a picture of each thing when it is first seen.
class ScenarioWalk : public GameClient {
protected:
    /// From the room list into a new room of that scenario. `prepare` finds the create page with the scenario chosen.
    void MakeRoom(int scenario, const Action& prepare) {
        Click("newRoom");
        Tap("scenario" + QString::number(scenario));
        driver.Settle();
        prepare();
        Tap("createRoom");
        ExpectText("اتاق با موفقیت ساخته شد.");
        PassNotice();
        driver.Use(*Games().Rooms().last());
        Tap(Button("connectRoom", driver.Room()));
        Tap("joinRoom");
        Expect("a seat", [] { return Network().isJoined(); });
        driver.Settle();
    }
    void Begin(int role) {
        servers->Get<Local::SimulatedGames>().roles[ServerAccount().profile.Username] = role;
        Tap("startGame");
        Tap("yes");
        WatchUntil("the role reveal", [] { return isShown(UIManager::instance->panelRoleView); });
    }

    QQuickItem* CardInLobby(int seat) const {
        for (const GameItem* card : componentsInChildren<GameItem>(stage->DesignArea())) {
            if (card->IsActive() && card->IdInRoom == seat)
                return card->element();
        }
        throw std::runtime_error("The seat has no card.");
    }

    void LookOnce(const QString& name) {
        if (m_seen.contains(name))
            return;
        m_seen.append(name);
        Look("walk-" + m_story + "-" + name);
    }
    /// Takes every decision that the room asks for.
    void Decide(const QString& what, const std::function<bool()>& condition) {
        WatchUntil(what, [&] {
            LookAround();
            if (condition())
                return true;
            DecideNext();
            return false;
        });
    }
    void DecideToResults() {
        Decide("the results", [] { return isShown(UIManager::instance->panelResault); });
        LookOnce("results");
    }

    QString m_story;
    QStringList m_seen;

private:
    void LookAround() {
        if (isShown(findElement(GameSession::instance->placeInteraction, "turnOrder")))
            LookOnce("turn-order");
        const auto* told = Find<InteractionPresentationPlayer>();
        if (!told)
            return;
        if (told->message->IsActive())
            LookOnce("message");
        if (told->inquiry->IsActive())
            LookOnce("inquiry");
        if (told->loopback->IsActive())
            LookOnce("notice");
    }

    void DecideNext() {
        if (auto* proposal = Find<ZiveProposalPanel>(); proposal && proposal->IsActive())
            return Propose(*proposal);
        if (auto* panel = Find<GenericDecisionPanel>(); panel && panel->IsActive())
            return Answer(*panel);
        if (FindShown("رأی می‌دهم")) {
            LookOnce("vote");
            return Click("رأی می‌دهم");
        }
        for (const GenericAbilityView* token : componentsInChildren<GenericAbilityView>(stage->Scene())) {
            if (token->IsActive() && token->canAct && !m_used.contains(token->title)) {
                m_used.insert(token->title);
                return Use(*token);
            }
        }
        if (FindShown("پایان نوبت"))
            Click("پایان نوبت");
    }

    void Use(const GenericAbilityView& token) {
        QQuickItem* disc = FindShown("offer " + token.title);
        if (!token.isDropped)
            return Click(disc);
        ScrollIntoView(disc);
        Press(centreOf(disc));
        MoveTo(centreOf(Card(SomeoneElse()).element()));
        LookOnce("drag");
        Release();
        driver.Settle();
    }

    void Answer(const GenericDecisionPanel& panel) {
        static const QMap<OfferMode, QString> names{{OfferMode::Action, "action"},
                                                    {OfferMode::Player, "player"},
                                                    {OfferMode::Choice, "choice"},
                                                    {OfferMode::Form, "form"}};
        const QString picture = "decision-" + names[panel.Offer()->Mode];
        const QVariantList fields = panel.fields;
        for (int field = 0; field < fields.size() && panel.canAct; ++field) {
            // The last choice may be the answer.
            if (field + 1 == fields.size())
                LookOnce(picture);
            const QVariantList options = fields[field].toMap()["options"].toList();
            Click(Option(fields[field], options[field % options.size()]));
        }
        if (panel.canConfirm) {
            LookOnce(picture);
            Click("تأیید");
        }
        driver.Settle();
    }

    void Propose(const ZiveProposalPanel& proposal) {
        LookOnce("proposal");
        for (const QVariant& row : QVariantList(proposal.rows)) {
            if (row.toMap()["canAct"].toBool()) {
                Click(Option(row, row.toMap()["options"].toList().first()));
                return driver.Settle();
            }
        }
    }

    /// Several fields may offer the same.
    QQuickItem* Option(const QVariant& field, const QVariant& option) const {
        QQuickItem* under = Below(stage->DesignArea(), "caption", field.toMap()["caption"]);
        return Below(under ? under : stage->DesignArea(), "text", option.toMap()["text"]);
    }
    static QQuickItem* Below(QQuickItem* parent, const char* property, const QVariant& value) {
        for (QQuickItem* child : parent->childItems()) {
            if (!child->isVisible())
                continue;
            if (child->property(property) == value)
                return child;
            if (QQuickItem* found = Below(child, property, value))
                return found;
        }
        return nullptr;
    }

    static int SomeoneElse() {
        for (const GameItem* card : Board().Cards()) {
            if (!card->dye && card->IdInRoom != Network().MyIdInRoom())
                return card->IdInRoom;
        }
        throw std::runtime_error("Nobody else is left.");
    }

    QSet<QString> m_used;
};

TEST_F(ScenarioWalk, AnOwnerSetsARoomOfANewerScenarioAndPlaysItToItsResults) {
    m_story = "newer";
    LaunchToRoomList();
    MakeRoom(GameMode::FirstNewer, [&] {
        LookOnce("cells");
        Click("talkTimes");
        driver.Settle();
        Fill("timeTurnNormal", "20.5");
        LookOnce("clocks");
        Click("applyTimes");
        PassNotice();
    });
    EXPECT_EQ(driver.Room().Plan().clocks.timeTurnNormal, 20'500);

    Tap("roomSettingsButton");
    driver.Settle();
    Click("own limits.heroArmor");
    Fill("value limits.heroArmor", "3");
    Click("savePreset");
    Fill("value limits.heroArmor", "2");
    Click("loadPreset");
    EXPECT_EQ(textOf(FindShown("value limits.heroArmor")), "3");
    LookOnce("settings");
    Click("saveSettings");
    ExpectText("تنظیمات ثبت‌شدهٔ اتاق دریافت شد.");
    Key(Qt::Key_Back);
    Click("roleHelp");
    Advance(1);
    LookOnce("roles");
    Key(Qt::Key_Back);

    Begin(Doctor);
    Click("btnCardSelectRole5");
    Advance(1.5);
    EXPECT_TRUE(Shows("پزشک"));
    LookOnce("reveal");

    Decide("the second day", [] { return Board().NumberDay == 2 && Board().SelectdPlayer >= 0; });
    Click("gameDetails");
    Advance(1);
    LookOnce("details");
    Key(Qt::Key_Back);
    DecideToResults();
    EXPECT_THAT((QStringList{"turn-order", "drag", "decision-player", "decision-choice", "decision-form", "vote",
                             "message", "inquiry", "notice"}),
                IsSubsetOf(m_seen));
    LeaveResults();
}

TEST_F(ScenarioWalk, ACutLinkCostsNothingOfAGameWithProposals) {
    m_story = "zive";
    LaunchToMainPage();
    StartOwnRoom(GameMode::Zive, 10, Liaison);
    PickRole();
    Decide("somebody's death", [] { return !Board().dyeList.isEmpty(); });
    const QSet<int> dead = Board().dyeList;
    driver.Cut();
    LookOnce("cut");
    driver.Reconnect();
    Expect("the state", [&] { return Board().dyeList.contains(dead); });
    EXPECT_TRUE(Shows("رابط"));
    LookOnce("back");
    DecideToResults();
    EXPECT_TRUE(m_seen.contains("proposal"));
}

TEST_F(ScenarioWalk, AModeratorRulesAGame) {
    m_story = "moderator";
    LaunchToMainPage();
    driver.Use(OpenRoom({.record = {.name = "میز خودمان",
                                    .MaxUser = 10,
                                    .CreatorUsername = ServerAccount().profile.Username,
                                    .SenarioIndex = GameMode::FirstNewer}},
                        9));
    OpenRoomList();
    Tap(Button("connectRoom", driver.Room()));
    Tap("joinRoom");
    Expect("a seat", [] { return Network().isJoined(); });
    driver.Settle();
    Click(CardInLobby(Network().MyIdInRoom()));
    Tap("تعیین گرداننده");
    Expect("the moderator's seat", [] { return Seats::IsModerator(Network().MyIdInRoom()); });
    driver.Settle();
    LookOnce("lobby");
    Tap("startGame");
    Tap("yes");
    WatchUntil("a speaker", [] { return Board().SelectdPlayer >= 0; });
    LookOnce("board");

    Click("pauseGame");
    Reach("resumeGame");
    ExpectText("بازی متوقف است");
    EXPECT_FALSE(FindShown("pauseGame"));
    const int victim = Board().SelectdPlayer + 1;
    Click(Card(victim).element());
    LookOnce("player");
    Tap("حذف از بازی");
    Expect("the death", [&] { return Board().dyeList.contains(victim); });
    LookOnce("paused");
    Click(Card(victim).element());
    Tap("زنده کردن");
    Expect("the return", [&] { return !Board().dyeList.contains(victim); });
    driver.Settle();
    Click("resumeGame");
    Reach("pauseGame");
    driver.Settle();

    const int speaker = Board().SelectdPlayer;
    Click("پایان نوبت");
    driver.Settle();
    EXPECT_NE(Board().SelectdPlayer, speaker);
    Decide("a night", [] { return Board().IsNight(); });
    LookOnce("night");
    driver.Cut();
    EXPECT_FALSE(FindShown("پایان نوبت"));
    driver.Reconnect();
    Reach("پایان نوبت");
    LookOnce("back");
    Click("gameDetails");
    Advance(1);
    EXPECT_TRUE(Shows("نقش شناخته‌شده"));
    LookOnce("details");
    Key(Qt::Key_Back);
    DecideToResults();
    LeaveResults();
}

TEST_F(ScenarioWalk, AGameIsWatchedToItsResults) {
    m_story = "newer-viewer";
    Local::Room& room = OpenRoom({.record = {.name = "میز دیگران", .MaxUser = 10, .SenarioIndex = GameMode::Zive}}, 10);
    ASSERT_TRUE(room.StartGame());
    LaunchToMainPage();
    driver.Use(room);
    Tap("runningGames");
    Tap("watchGame");
    Reach("شما تماشاگر این بازی هستید");
    WatchUntil("a speaker", [] { return Board().SelectdPlayer >= 0; });
    LookOnce("board");
    WatchUntil("a night", [] { return Board().IsNight(); });
    LookOnce("night");
    driver.Cut();
    LookOnce("cut");
    driver.Reconnect();
    LookOnce("back");
    WatchUntil("a vote", [&] { return Shows("رأی‌گیری"); });
    LookOnce("vote");
    EXPECT_THAT(Board().parentAction->childItems(), IsEmpty());
    Click("gameDetails");
    Advance(1);
    LookOnce("details");
    Key(Qt::Key_Back);
    WatchUntil("the results", [] { return isShown(UIManager::instance->panelResault); });
    LookOnce("results");
    LeaveResults();
}

} // namespace
} // namespace Dravelin
