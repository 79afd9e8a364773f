#pragma once

#include "engine/scene/Component.h"
#include "protocol/rooms/GameRecords.h"

#include <QQueue>
#include <QSet>

#include <mutex>

Q_MOC_INCLUDE("game/actions/PromptPanels.h")
Q_MOC_INCLUDE("game/board/ActionEchoes.h")

namespace Dravelin {

class ActionEchoes;
class GameItem;
class ItemMoveSelect;
class PromptPanels;
struct Ability;

/// The values of `GamePlayManager::time`.
namespace GameTime {
enum Id : int { None = -1, Day = 1, Night = 2, DerazTeam = 3, CitizenTeam = 4, LastDay = 6 };

constexpr bool IsNight(int time) {
    return time >= Night && time <= CitizenTeam;
}
} // namespace GameTime

/// The board of a classic game: it holds the game's state, carries out the room server's in-game commands, and sends
/// the player's actions. The main scene owns it, and one board serves every game. Main thread only, except for `Do`
/// and `EnqueueGameAction`.
///
/// The handlers of the commands stand apart, by subject (see GameCommand.h).
class GamePlayManager : public Component {
    Q_OBJECT
    SCENE_INSTANCE(GamePlayManager, instance)

    /// The tray of the night's abilities, the talk tokens and the vote token; and the tray of the day shots.
    ELEMENT(parentAction)
    ELEMENT(parentActionDay)
    ELEMENT(parentPanelConfirm)
    REFERENCE(Dravelin::ActionEchoes, parentLoopBack)
    TEMPLATE(templateAbility)
    TEMPLATE(templateVote)
    TEMPLATE_AS(panelConfirmInstance, PanelConfirmInstance)
    REFERENCE(Dravelin::PromptPanels, panels)

    ELEMENT_AS(swipeUI, SwipeUI)
    /// The narrator's passing line.
    ELEMENT(txtMessage)
    ELEMENT(txtTimerGame)
    ELEMENT(txtTimerDetailGame)
    /// A FillTrack for what the room's clock has left.
    ELEMENT(imageTimeRemaining)
    ELEMENT(txtNumberDayGame)
    ELEMENT(btnExitGame)
    /// Where the card of whoever has the floor stands.
    ELEMENT(locationSpeakGame)
    /// A panel lies there: whoever has the floor sits at home rather than behind it.
    SETTING(bool, isSpotTaken, false)
    SETTING_AS(double, speedMove, SpeedMove, 10)
    /// The place between the seats, where the panels stand.
    SHOWN_VALUE(QRectF, clearing, {})

    /// A `GameTime`.
    SHOWN_VALUE(int, time, GameTime::None)
    SHOWN_VALUE(bool, isLocalPlayerDye, false)
    /// What the player may do to the turn and to the game.
    SHOWN_VALUE(bool, canSkip, false)
    SHOWN_VALUE(bool, canPause, false)
    SHOWN_VALUE(bool, canResume, false)
    /// The room lets its moderator skip nothing just now.
    SHOWN_VALUE(bool, isSkipBlocked, false)
    /// A moderator keeps the player from using any ability.
    SHOWN_VALUE(bool, hasNoAbilities, false)
    /// By night the room takes no reactions.
    SHOWN_VALUE(bool, hasNoReactions, false)
    Q_PROPERTY(bool isNight READ IsNight NOTIFY published)
    Q_PROPERTY(bool hasFloor READ HasFloor NOTIFY published)
    Q_PROPERTY(int speaker MEMBER SelectdPlayer NOTIFY published)
    Q_PROPERTY(QString speakerName READ SpeakerName NOTIFY published)

public:
    /// Queues a command. Commands take effect in the order of these calls, in the next frame at the latest.
    void Do(MessageGameType type, const QStringList& Params = {});
    /// Carries a command out inside this call, ahead of those that wait. One that fails is logged and abandoned.
    void DoNow(MessageGameType type, const QStringList& Params = {});
    void EnqueueGameAction(Action action);
    /// Runs what waits in the queue, and what that queues in turn.
    void RunQueuedActions();
    void ClearQueueMainThread();

    /// Forgets all of the last game, its cards too.
    void ResetGame();
    void HideAllPanels();
    /// Ends the moves, the narrator's texts and the prompts; the state of the game stays.
    void ResetTransientPresentation();

    /// The card of a player, a moderator or a further seat. Throws when the seat has none.
    GameItem& CardAt(int seat) const;
    /// The players' cards that exist, by seat.
    QList<GameItem*> Cards() const;
    /// Nothing for a seat without a card.
    void SetstateInternetDisconnect(int IdInRoom, bool state);
    void ResizeAllPlayers();
    void clearTagPlayers() { challengeAskers.clear(); }
    void HideChalengeAllPlayers();

    void SetTime(int phase);
    /// The speaker of a classic game, who may end the own turn.
    void SetSpeaker(int seat);
    /// The others vote on the speaker, who has no turn to end any more.
    void SetAccused();
    /// Finds what the player may do to the turn and to a classic game. A newer one sets it itself.
    void WorkOutRights();
    void SetLocalPlayerDead(bool dead);
    void SetRights(bool skip, bool pause, bool resume);
    bool IsNight() const { return GameTime::IsNight(time); }
    bool HasFloor() const;
    QString SpeakerName() const;

    // The player's actions (GamePlayActions.cpp).

    /// Puts the ability's token into its tray.
    ItemMoveSelect* CreateToken(const Ability& ability);
    void AddAction(int ObjectID, const QString& command, bool IsRealTimeAffect, ItemMoveSelect* token,
                   MessageGameType ActionType);
    void RemoveAction(int ObjectID);
    /// Sends home the tokens whose role or code was to be picked in a panel.
    void WithdrawPanelActions();
    /// Takes away the ability's token that lies on a card: a panel has sent its action.
    void UseUp(MessageGameType ability);
    /// Takes back whatever the room's management keeps the player from.
    void WithdrawBlocked();
    void SetSkipBlocked(bool isBlocked) { Publish(isSkipBlocked, isBlocked); }
    void SetAbilitiesBlocked(bool areBlocked) { Publish(hasNoAbilities, areBlocked); }
    void SetReactionsBlocked(bool areBlocked) { Publish(hasNoReactions, areBlocked); }
    /// How many commands of the ability of that name wait for confirmation.
    int CountWaiting(const QString& abilityName) const;
    void redrawConfirmActionsPanel();
    /// Sends a waiting command, which uses its token up. While the link is down it tells the player instead.
    void SendActionFromConfirmPanel(int objId);
    Q_INVOKABLE void SkipTurnME();
    Q_INVOKABLE void SendAdminReqwuest();
    /// To the main page, which offers the way back to whoever may still be needed.
    void ExitFromGame();

    // What changes with time (GamePlayMoves.cpp).

    /// The timer shows nothing new while it is below zero.
    void StartTimer(double fromSeconds = 0);
    void ResetTimerAndStop();
    /// Shows how much the room's clock has left, of 1, and for as long as `seconds` has a value that in place of the
    /// timer, which goes on unseen.
    void ShowRoomClock(double share, std::optional<int> seconds);
    /// Shows the narrator's line; with a time above zero, for so many milliseconds.
    void ShowLine(const QString& text, double milliseconds);
    /// The line of a newer game.
    void SetInteractionText(const QString& text, int durationMs) { ShowLine(text, durationMs); }
    /// Moves a card to the speaking spot, or home, after the moves that were asked for before.
    void QueueMove(int seat, bool toSpeakingSpot);
    /// Gives the floor in a newer game: all cards move at once, the speaker's to the middle and the others home.
    void ApplyInteractionTurn(int seat);
    /// Ends all moves, and puts every card but the speaker's at home.
    void ResetPosition();
    /// Drops the speaker's challenge token on that card, which the player has tapped.
    void moveChalangeToMe(GameItem* card);

    /// The seat that has the floor, or -1.
    int SelectdPlayer = -1;
    /// The day as the server counts it: 1 is the introduction.
    int NumberDay = -1;
    /// The local player was granted a challenge in this phase.
    bool GotChanleng = false;
    /// Whether the swipe pad shows again when the local player's turn ends.
    bool swipeStateBackup = false;
    bool enableTimer = false;
    double timerVal = 0;

    QMap<int, QPointer<GameItem>> PlayerInstantiated;
    QSet<int> dyeList;
    /// The seats that the challenge token may be dropped on.
    QSet<int> challengeAskers;
    QList<int> rolesInGame;

    /// The limits of the offered abilities, by the ability's name.
    QMap<QString, QString> limitsOtherAction;
    QMap<QString, int> limitsCount;
    QMap<QString, QList<int>> limitsIdInRoom;
    /// The confirm list: the waiting command and its token, by the token's id.
    QMap<int, QString> Actions;
    QMap<int, QPointer<ItemMoveSelect>> ActionsRefrenceToObject;
    QList<QPointer<ItemMoveSelect>> ActionTalk;

    /// The outcome, for the results screen. It stays until the next game starts.
    int WinnerID = -1;
    QList<Award> awards;
    /// Null without one.
    const Award* AwardOf(int seat) const {
        const auto found = std::ranges::find(awards, seat, &Award::roomIdNumber);
        return found == awards.end() ? nullptr : &*found;
    }
    QMap<int, QList<WorkDetail>> WorksList;

signals:
    /// The awards have come: the game is over.
    void awarded();

protected:
    void OnCreated() override;
    void OnFrame() override;
    void OnLateFrame() override { KeepSpeakerOnSpot(); }

private:
    struct Move {
        QPointer<QQuickItem> card;
        bool toSpeakingSpot;
    };

    GameItem* FindCard(int seat) const;
    Action TakeQueuedAction();
    void AdvanceTimer();
    void ShowTimer();
    void AdvanceMoves();
    void KeepSpeakerOnSpot();
    void GiveFloorTo(int seat);
    QPointF PositionFor(const QQuickItem* card, bool onSpeakingSpot) const;
    bool StepTowards(QQuickItem* card, bool speakingSpot) const;
    Routine GotoLocation();
    Routine MoveAllCards();
    Routine WaitAndRaycast(QPointer<ItemMoveSelect> token, QPointF place);

    std::mutex m_queueLock;
    QQueue<Action> queueMainThread;
    QQueue<Move> queuGotoLocation;
    RoutineHandle legacyTurnMove;
    RoutineHandle interactionTurnMove;
    RoutineHandle m_lineClear;
    std::optional<int> m_roomSeconds;
    bool m_isAccused = false;
    /// Of a moderator's two buttons, only the one that does something is shown. A room without management does not
    /// tell.
    std::optional<bool> m_isPaused;
    bool m_runningQueue = false;
};

} // namespace Dravelin
