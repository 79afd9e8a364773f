/*
 * Runs what a seat's card shows at a table beyond the user data that LobbyItem keeps: timed
 * reactions, votes, the challenge badge, death and the revealed role. BindUI clears leftovers of
 * the last binding and then lets OnEnableMe fit the card to its seat. From then on OnFrame ends
 * the role's showing and takes down vote panels that are no longer allowed. Opinions go out over
 * the room connection, while reports, tools, properties and challenge moves are emitted through
 * CardEvents.
 */
#include "table/cards/GameItem.h"

#include "media/appearance/RoomCardAppearance.h"
#include "media/emoji/RoomEmojiPlayer.h"
#include "media/roles/RoomRoleImages.h"
#include "media/stickers/StickerDisplaySlot.h"
#include "net/NetworkManager.h"
#include "table/cards/CardEvents.h"
#include "table/cards/SeatCards.h"
#include "table/chairs/RoomChairImage.h"
#include "table/layout/DynamicRoomManager.h"
#include "ui/Toast.h"

namespace Dravelin {

QML_COMPONENT(GameItem)

namespace {
void SendOpinion(const QString& command) {
    const NetworkManager& network = *NetworkManager::instance;
    // While the link is down the command is dropped with a message, not kept for later.
    if (network.IsRoomLinkUp())
        network.roomConnection->SendAsyncFrameGameMessage(command);
    else
        Toast::Show("ارتباط اینترنتی شما برقرار نیست!");
}
} // namespace

void GameItem::BindUI(int id, RoomUser user) {
    // Compares with the old `usr`, so it must come before the base BindUI replaces it. Binding the
    // same user name to the same seat again keeps the lifetime; another name or seat resets it.
    if (deliveredRoles && (!usr || usr->IdInRoom != user.IdInRoom || usr->Username != user.Username))
        deliveredRoles->ResetLifetime();
    HideVotePanels();
    LobbyItem::BindUI(id, std::move(user));
    if (deliveredEmojiPlayer)
        deliveredEmojiPlayer->Clear();
    ClearRoomStickers();
    dye = false;
    OnEnableMe();
}

void GameItem::OnEnableMe() {
    EnforceVotePanelEligibility();
    isLargeMode = Seats::IsModerator(IdInRoom);
    // Without a layout manager, isLeft and group keep their last values.
    if (const DynamicRoomManager* layout = DynamicRoomManager::instance) {
        isLeft = layout->getIsLeftSide(IdInRoom, group);
        if (isLargeMode) {
            RoomChairImage::Bind(imgChair, layout->activeChairID, true);
            setColour(imgChair, layout->ChairLight());
        }
    }
    setShown(imgChair, isLargeMode);
    // Two ids decide here: IdInRoom makes it a moderator's card with the centre label, while
    // idCustomRoomManager alone brings up the top label. The remaining label is for cards that are
    // neither.
    setShown(txtPlayerNameCenter, isLargeMode);
    setShown(txtDisplayname, !isLargeMode && idCustomRoomManager < Seats::FirstFurther);
    setShown(txtDisplaynameTop, idCustomRoomManager >= Seats::FirstFurther);
    // The `seat` property notifies through this signal, so bindings learn here of the IdInRoom
    // that BindUI has set.
    emit published();
}

void GameItem::ShowName() {
    LobbyItem::ShowName();
    // A hidden label is laid out, too.
    setText(txtPlayerNameCenter, Seats::IsModerator(IdInRoom) ? usr->DisplayName : QString());
}

void GameItem::OnFrame() {
    EnforceVotePanelEligibility();
    // With the default of 23, the role goes at the first frame where the summed frame times reach
    // 23. HideRole clears the flag, which also stops the count.
    if (ShowRoleActivated && (timestartShowRole += Time::Delta()) >= DelayShowRole)
        HideRole();
}

// The markers' timers end here, so nothing else would hide them.
void GameItem::OnHidden() {
    HideVotePanels();
    ClearRoomStickers();
    for (QQuickItem* marker : {ActLike, ActDisLike, ActVote, ActSupport, ActHate})
        hide(marker);
}

void GameItem::ShowFor(QQuickItem* marker, double seconds) {
    if (!IsActive())
        return;
    show(marker);
    // The QPointer turns null if the marker is deleted before the time is up, where a plain
    // pointer would dangle.
    After(Seconds(seconds), [marker = QPointer(marker)] { hide(marker); });
}

void GameItem::Emoji(int ID) {
    if (deliveredEmojiPlayer)
        deliveredEmojiPlayer->Play(ID, ActEmoji);
}

void GameItem::ShowRoomSticker(int pack, const QString& member) {
    ClearRoomStickers();
    // The last sticker is already gone here, even when the new one is not shown because ActEmoji
    // is hidden.
    if (!isShown(ActEmoji))
        return;
    m_sticker = instantiate(StickerDisplaySlot::Template, ActEmoji);
    componentOf<StickerDisplaySlot>(m_sticker)->Show(pack, member);
}

void GameItem::GetChalenge() {
    show(ActChalenge);
    show(ImageGetChalesh);
}

void GameItem::GetChalengeHide() {
    hide(ImageGetChalesh);
    hide(ActChalenge);
}

void GameItem::moveChalangeToMe() {
    emit CardEvents::Get().challengeMoved(this);
}

void GameItem::ShowVoteCount(bool state, bool ForDead, bool Confirmed, int count) {
    if (!EnforceVotePanelEligibility())
        return;
    setShown(ActVoteCount, state);
    // ForDead only matters once the vote is confirmed; an unconfirmed count has the open colour
    // either way.
    const QColor confirmedColour = ForDead ? voteForDeadColour : voteConfirmedColour;
    setColour(ActVoteCount, Confirmed ? confirmedColour : voteOpenColour);
    setText(ActVoteCount, QString::number(count));
}

bool GameItem::VotePanelsAllowed() const {
    return Seats::IsPlayer(IdInRoom) && NetworkManager::instance->phase == Phase::Game;
}

// Runs every frame, since the seat or the phase may change while a panel is up. Testing first
// whether a panel is shown keeps it from hiding and emptying them each time.
bool GameItem::EnforceVotePanelEligibility() {
    const bool allowed = VotePanelsAllowed();
    if (!allowed && (isShownItself(ActVoteCount) || isShownItself(panelDangVote)))
        HideVotePanels();
    return allowed;
}

void GameItem::HideVotePanels() {
    hide(ActVoteCount);
    hide(panelDangVote);
    setText(txtDangVote, {});
}

void GameItem::Dye() {
    hide(imgSpeak);
    SetDead(true);
}

void GameItem::SetDead(bool dead) {
    if (roomAppearance)
        roomAppearance->SetDead(dead);
    Publish(dye, dead);
}

void GameItem::ShowRole(bool state, int roleID, int mode) {
    ShowRoleActivated = state;
    // Starting at 0 gives a role that is shown again its full delay.
    timestartShowRole = state ? 0 : DelayShowRole;
    for (QQuickItem* part : {ActRole, imgRole, txtRole})
        setShown(part, state);
    // Without delivered roles, only the three parts are shown or hidden and no role is filled in.
    if (!deliveredRoles)
        return;
    if (state)
        deliveredRoles->Show(NetworkManager::instance->neighbours.scenarios->NewProtocolRoom(), mode, roleID);
    else
        deliveredRoles->Clear();
}

std::optional<IRoleCard::Member> GameItem::RevealedMember() const {
    // The card must still be the one registered for its seat, or a replaced card could answer for
    // the player who sits there now.
    if (!ShowRoleActivated || !usr || SeatCards::CardOf(IdInRoom) != this)
        return std::nullopt;
    return Member{IdInRoom, usr->Username};
}

qint64 GameItem::RoleCardLifetime() const {
    return deliveredRoles ? deliveredRoles->LifetimeVersion : 0;
}

bool GameItem::HasDeliveredRoleAssignment() const {
    return deliveredRoles && deliveredRoles->HasAssignment();
}

// At most one of the two buttons stays up: asking for hate hides support, and asking for hate
// again leaves both hidden. A dead player's card and one's own card ignore the request.
void GameItem::ToggleButton(QQuickItem* button, QQuickItem* other) {
    if (dye || !button || NetworkManager::instance->MyIdInRoom() == IdInRoom)
        return;
    setShown(button, !isShownItself(button));
    hide(other);
}

void GameItem::OffMultiple() {
    hide(btnHate);
    hide(btnSupport);
}

void GameItem::SendHate() {
    Log::Info("Game", QString("hte:%1 called").arg(IdInRoom));
    SendOpinion(MessageGame::CreateMessageHate(IdInRoom));
}

void GameItem::SendSupport() {
    Log::Info("Game", QString("spt:%1 called").arg(IdInRoom));
    SendOpinion(MessageGame::CreateMessageSupport(IdInRoom));
}

void GameItem::Report() {
    emit CardEvents::Get().reportAsked(IdInRoom, dye);
}

void GameItem::showUserProperties() {
    emit CardEvents::Get().propertiesAsked(this, IdInRoom);
}

void GameItem::ShowTools() {
    emit CardEvents::Get().toolsAsked(IdInRoom);
}

} // namespace Dravelin
