#pragma once

#include "media/roles/IRoleCard.h"
#include "table/cards/LobbyItem.h"

Q_MOC_INCLUDE("media/emoji/RoomEmojiPlayer.h")
Q_MOC_INCLUDE("media/roles/RoomRoleImages.h")

namespace Dravelin {

class RoomEmojiPlayer;
class RoomRoleImages;

/// The card of a seat at a table, in the lobby and in the game: a seat card with reactions, votes, the challenge badge,
/// the dead state and the revealed role. Its table owns it. Its template places every marker by `isLeft` and `group`.
class GameItem : public LobbyItem, public IRoleCard {
    Q_OBJECT
    SHOWN_VALUE(bool, isLeft, true)
    /// A SeatRow.
    SHOWN_VALUE(int, group, -1)
    /// One of the two moderator seats, whose cards bring their own chair.
    SHOWN_VALUE(bool, isLargeMode, false)
    SHOWN_VALUE(bool, dye, false)
    Q_PROPERTY(int seat MEMBER IdInRoom NOTIFY published)

    ELEMENT_AS(actLike, ActLike)
    ELEMENT_AS(actDisLike, ActDisLike)
    ELEMENT_AS(actVote, ActVote)
    ELEMENT_AS(actSupport, ActSupport)
    ELEMENT_AS(actHate, ActHate)
    SETTING_AS(double, likeDuration, LikeDuration, 2)
    SETTING_AS(double, disLikeDuration, DisLikeDuration, 2)
    SETTING_AS(double, voteDuration, VoteDuration, 2)
    SETTING_AS(double, supportDuration, SupportDuration, 2)
    SETTING_AS(double, hateDuration, HateDuration, 2)

    ELEMENT_AS(actChalenge, ActChalenge)
    ELEMENT_AS(imageGetChalesh, ImageGetChalesh)
    ELEMENT_AS(actVoteCount, ActVoteCount)
    // The template's blue, yellow and red.
    SETTING(QColor, voteOpenColour, {})
    SETTING(QColor, voteConfirmedColour, {})
    SETTING(QColor, voteForDeadColour, {})
    ELEMENT(panelDangVote)
    ELEMENT(txtDangVote)
    ELEMENT_AS(actEmoji, ActEmoji)
    REFERENCE(Dravelin::RoomEmojiPlayer, deliveredEmojiPlayer)

    ELEMENT_AS(actRole, ActRole)
    ELEMENT(imgRole)
    ELEMENT(txtRole)
    REFERENCE(Dravelin::RoomRoleImages, deliveredRoles)
    SETTING_AS(double, delayShowRole, DelayShowRole, 23)

    ELEMENT_AS(actInternetState, ActInternetState)
    ELEMENT(btnHate)
    ELEMENT(btnSupport)
    ELEMENT(txtPlayerNameCenter)
    ELEMENT(imgChair)
    ELEMENT(handleCenterAvatar)

public:
    bool ShowRoleActivated = false;

    void BindUI(int id, RoomUser user) override;
    /// Sets the card up for where its seat now is.
    void OnEnableMe();

    void Like() { ShowFor(ActLike, LikeDuration); }
    void DisLike() { ShowFor(ActDisLike, DisLikeDuration); }
    /// The raised hand.
    void Vote() { ShowFor(ActVote, VoteDuration); }
    void Support() { ShowFor(ActSupport, SupportDuration); }
    void Hate() { ShowFor(ActHate, HateDuration); }
    void Emoji(int ID);
    /// Shows a sticker in place of the last one. One that its pack does not have is not shown.
    void ShowRoomSticker(int pack, const QString& member);
    void ClearRoomStickers() { destroy(m_sticker); }

    /// Shows that the player asks for a challenge, or was granted one.
    void Chalenge() { show(ActChalenge); }
    void GetChalenge();
    void GetChalengeHide();
    void ChalengeHide() { GetChalengeHide(); }
    void SetInteractionVolunteer(bool visible) { setShown(ActChalenge, visible); }
    Q_INVOKABLE void moveChalangeToMe();

    void ShowVoteCount(bool state, bool ForDead, bool Confirmed, int count);
    bool VotePanelsAllowed() const;
    bool EnforceVotePanelEligibility();
    void HideVotePanels();

    void Dye();
    void ReLive() { SetDead(false); }

    void ShowRole(bool state, int roleID, int mode);
    void HideRole() { ShowRole(false, -1, -1); }
    bool IsShowRoleActivated() const { return isShown(ActRole); }
    std::optional<Member> RevealedMember() const override;
    QQuickItem* RoleImage() const override { return imgRole; }
    bool UsesDeliveredRoles() const { return !deliveredRoles.isNull(); }
    qint64 RoleCardLifetime() const;
    bool HasDeliveredRoleAssignment() const;
    bool RoleDisplayReady() const { return ActRole && imgRole && txtRole; }

    void InternetState(bool state) { setShown(ActInternetState, state); }
    void ShowHateButton() { ToggleButton(btnHate, btnSupport); }
    void ShowSupportButton() { ToggleButton(btnSupport, btnHate); }
    void OffMultiple();
    Q_INVOKABLE void SendHate();
    Q_INVOKABLE void SendSupport();
    void Report();
    Q_INVOKABLE void showUserProperties();
    Q_INVOKABLE void ShowTools();

protected:
    void ShowName() override;
    void OnShown() override { EnforceVotePanelEligibility(); }
    void OnFrame() override;
    void OnHidden() override;

private:
    void ShowFor(QQuickItem* marker, double seconds);
    void ToggleButton(QQuickItem* button, QQuickItem* other);
    void SetDead(bool dead);

    double timestartShowRole = 0;
    QPointer<QQuickItem> m_sticker;
};

} // namespace Dravelin
