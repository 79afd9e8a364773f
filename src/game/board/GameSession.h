#pragma once

#include "engine/scene/Component.h"

Q_MOC_INCLUDE("game/actions/NaghshUIBinder.h")
Q_MOC_INCLUDE("game/board/BtnRoleViewAnimationmanager.h")
Q_MOC_INCLUDE("game/board/GamePlayManager.h")
Q_MOC_INCLUDE("table/layout/TemplatePositions.h")

namespace Dravelin {

class BtnRoleViewAnimationmanager;
class GamePlayManager;
class NaghshUIBinder;
class TemplatePositions;

/// Ties the board to the room link: prepares it when a game starts, is watched or is come back to, hands it the
/// commands, and clears it when the player leaves. It lives beside the board, as long as the main scene.
class GameSession : public Component {
    Q_OBJECT
    SCENE_INSTANCE(GameSession, instance)
    REFERENCE(Dravelin::GamePlayManager, board)
    REFERENCE(Dravelin::TemplatePositions, table)
    REFERENCE(Dravelin::NaghshUIBinder, roleReveal)
    REFERENCE(Dravelin::BtnRoleViewAnimationmanager, roleCard)
    ELEMENT(panelGame)
    ELEMENT(imgRole)
    ELEMENT(panelReconnecting)
    /// Where the screens of a newer scenario stand, over the table and its trays and under the prompts.
    ELEMENT(placeInteraction)

    /// The local player holds a role in this game, and neither watches nor moderates it.
    SHOWN_VALUE(bool, isPlayer, false)
    SHOWN_VALUE(bool, isModerator, false)
    /// The player came back too late.
    SHOWN_VALUE(bool, isOver, false)
    /// The link is up, but nothing comes over it.
    SHOWN_VALUE(bool, isSilent, false)

public:
    /// The board is in sight, and no role reveal lies over it.
    bool IsBoardShown() const;
    /// Offers the exit unless a state comes soon.
    void AwaitState();
    /// The game goes on: its state is here.
    void EndExitOffer();
    /// Whoever missed the start must not miss the game as well; the role stands in the header.
    void EndLateReveal();
    void OfferExit();
    /// Asks the moderator first, without whom the game stops.
    Q_INVOKABLE void LeaveGame();
    /// Ends the game phase, and shows `UIManager::panelResault`.
    void ShowResault();
    void RoleViewFinished();

signals:
    /// The results panel was shown: time to fill it from the board's `WinnerID`, `awards` and `WorksList`.
    void resultsShown();

protected:
    void OnCreated() override;

private:
    void StartGame();
    void PrepareBoard();
    void SeatPlayers();
    void FollowSeats();
    void ShowBoard();
    void ClearBoard();
    void ShowOwnRole();
    void ChangeOwnRole();
    void BindRoleReveal();
    bool IsPastIntroduction() const;
    void ShowOwnLink(bool isDown);
    void EchoViewerChat(int id, const QString& text);
    void TellGameIsOver();
    /// As long as the room is silent, the player is told so, and may leave.
    void ShowSilence(bool lasts);

    RoutineHandle m_exitOffer;
    bool m_isExitLent = false;
};

} // namespace Dravelin
