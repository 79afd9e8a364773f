#include "game/tools/UserPropertiesManager.h"

#include "game/actions/Reports.h"
#include "game/board/GameLink.h"
#include "game/board/GamePlayManager.h"
#include "game/board/TableSight.h"
#include "game/tools/PlayerActions.h"
#include "media/appearance/RoomCardAppearance.h"
#include "net/NetworkManager.h"
#include "protocol/interaction/InteractionProjection.h"
#include "services/legacy/MorvaneService.h"
#include "table/cards/CardEvents.h"
#include "table/cards/GameItem.h"
#include "ui/Toast.h"
#include "ui/text/WholeNumber.h"

namespace Dravelin {

QML_COMPONENT(UserPropertiesManager)

namespace {
Phase CurrentPhase() {
    return NetworkManager::instance->phase;
}
} // namespace

void UserPropertiesManager::OnCreated() {
    connect(&CardEvents::Get(), &CardEvents::propertiesAsked, this, &UserPropertiesManager::ShowPanelProperties);
}

void UserPropertiesManager::ShowPanelProperties(GameItem* gameItem, int idinRoom) {
    if (idinRoom < 0)
        return;
    Publish(IdUser, idinRoom);
    gameItemTarget = gameItem;
    kickProfileRoom = NetworkManager::instance->roomConnection;
    kickProfileEpoch = kickProfileRoom ? kickProfileRoom->InteractionConnectionEpoch.load() : 0;
    kickProfileRoomId = kickProfileRoom ? kickProfileRoom->roomDetail.roomIdentity : QUuid();

    const RoomUser* target = Target();
    usernameSelect = target ? target->Username : QString();
    setText(txtDisplayname,
            (target ? target->DisplayName : QString()) + (IdUser == GameLink::OwnSeat() ? "  (خودم)" : ""));
    setPictureKey(imgAvatar,
                  RoomCardAppearance::Key("avatar/", target ? target->AvatarIndex : -1, true).value_or(QString()));

    RefreshRoomManagementPermissions();
    show(element());
    if (TableSight::instance)
        connect(TableSight::instance, &TableSight::needed, this, &UserPropertiesManager::MakeWay, Qt::UniqueConnection);
}

void UserPropertiesManager::RefreshRoomManagementPermissions() {
    if (!IsActive())
        return;
    const RoomStanding standing = RoomStanding::OfLocalPlayer();
    accType = standing.accType;
    const PlayerActions offered = standing.ActionsOn(IdUser, CurrentPhase());
    const auto offer = [offered](PlayerAction action, std::initializer_list<QQuickItem*> items) {
        for (QQuickItem* item : items)
            setShown(item, offered.testFlag(action));
    };

    show(itemProfileUser);
    offer(PlayerAction::Report, {itemReport});
    offer(PlayerAction::MicClose, {itemMicClose});
    offer(PlayerAction::MicRights, {itemMicAllow, itemMicDisallow});
    offer(PlayerAction::Remove, {itemRemoveFromRoom});
    offer(PlayerAction::Kick, {itemKick});
    offer(PlayerAction::Unjoin, {ItemUnjoin});
    offer(PlayerAction::MakeModerator, {itemSetAdGod});
    offer(PlayerAction::DismissModerator, {itemRemoveFromGod});
    offer(PlayerAction::VoiceGroup, {itemAddToVoipGroup, itemRemoveFromVoipGroup});
    offer(PlayerAction::BlockChat, {itemEnableBlockMessage, itemDisableBlockMessage});
    const bool movesSeats = offered.testFlag(PlayerAction::ChangeSeat);
    setShown(itemChangeSeat, Seats::IsPlayer(IdUser) &&
                                 NetworkManager::instance->neighbours.management->CanMoveSeats().value_or(movesSeats));
    offer(PlayerAction::BoostAndAge, {itemBoostMicOn, itemBoostMicOff, panelAge});
    offer(PlayerAction::TimedBan, {itemBanLimmit});
    offer(PlayerAction::KillAndRevive, {itemKill, itemLive});
    setShown(viewClan, TargetClan() > 0);
    RefreshLobbyKickPermission();
}

void UserPropertiesManager::FollowMembers() {
    const RoomUser* target = Target();
    if (HasName() && !(target && target->IsNamed(usernameSelect)))
        hide(element());
    RefreshRoomManagementPermissions();
}

void UserPropertiesManager::RefreshLobbyKickPermission() {
    if (const auto permission = SelectedKickPermission(); permission && IsActive())
        setShown(itemKick, *permission);
}

std::optional<bool> UserPropertiesManager::SelectedKickPermission() const {
    const NetworkManager& network = *NetworkManager::instance;
    const bool sameLink = kickProfileRoom && network.roomConnection == kickProfileRoom &&
                          kickProfileRoom->InteractionConnectionEpoch == kickProfileEpoch &&
                          kickProfileRoom->isAuthenticated &&
                          kickProfileRoom->roomDetail.roomIdentity == kickProfileRoomId;
    if (!sameLink)
        return false;
    return network.neighbours.management->MayKickLobbyMember(IdUser, usernameSelect);
}

const RoomUser* UserPropertiesManager::Target() const {
    return NetworkManager::instance->MemberAt(IdUser);
}

int UserPropertiesManager::TargetClan() const {
    const RoomUser* target = Target();
    return target ? target->GroupCode.value_or(-1) : -1;
}

void UserPropertiesManager::Close() {
    hide(panelBanLimit);
    hide(element());
}

void UserPropertiesManager::SendAndClose(bool applies, const QString& message) {
    if (applies && IdUser >= 0)
        NetworkManager::instance->SendToRoom(message);
    Close();
}

void UserPropertiesManager::SendCommandAndClose(const QString& command) {
    if (Seats::IsPlayer(IdUser))
        NetworkManager::instance->SendGameCommand(command);
    Close();
}

void UserPropertiesManager::ViewProfileUser() {
    Close();
    if (!HasName())
        return;
    MorvaneService::instance->GetProfileAchivementByUsername(
        usernameSelect, [self = QPointer(this), request = ++m_profileRequest, room = kickProfileRoom,
                         phase = CurrentPhase()](const std::optional<UserProfileAchivement>& reply) {
            // A late card would cover the game that has begun, or the page that has followed the room.
            if (!room || room != NetworkManager::instance->roomConnection || phase != CurrentPhase())
                return;
            // During a game the player may have asked for another one meanwhile.
            if (!self || request != self->m_profileRequest)
                return;
            if (!reply || reply->profileUser.Displayname.isEmpty())
                Toast::Show("خطا در دریافت پروفایل کاربر!");
            else
                emit self->profileLoaded(*reply);
        });
}

void UserPropertiesManager::ViewClan() {
    if (const int clan = TargetClan(); clan > 0)
        emit clanRequested(clan);
    Close();
}

void UserPropertiesManager::Report() {
    if (!gameItemTarget || !gameItemTarget->usr || IdUser < 0 || IdUser == GameLink::OwnSeat())
        return;
    if (CurrentPhase() != Phase::lobby) {
        if (!NetworkManager::instance->RoomHasGod() && !IsOnModerator())
            gameItemTarget->Report();
    } else if (gameItemTarget->inLobbyReported) {
        Toast::Show("قبلا گزارش شده است!", 2);
    } else if (ReportLobby::instance) {
        const RoomUser& member = *gameItemTarget->usr;
        ReportLobby::instance->ShowReportPanel(member.Username, member.DisplayName, IdUser, [card = gameItemTarget] {
            if (card)
                card->inLobbyReported = true;
        });
    }
    Close();
}

void UserPropertiesManager::RemoveFromRoom() {
    SendAndClose(HasName(), Message::CreateMessageRequestToRemoveUser(usernameSelect));
}

void UserPropertiesManager::KickFromRoom() {
    SendAndClose(HasName() && SelectedKickPermission().value_or(true),
                 Message::CreateMessageUserBanned(usernameSelect, 1));
}

void UserPropertiesManager::SetAsGod() {
    SendAndClose(HasName() && !IsOnModerator(), Message::CreateMessageSetAsGod(usernameSelect, {}));
}

void UserPropertiesManager::RemoveFromGod() {
    SendAndClose(HasName() && IsOnModerator(), Message::CreateMessageRemoveFromGod(usernameSelect));
}

void UserPropertiesManager::SetBoosMic(bool state) {
    SendAndClose(!IsOnModerator(), Message::CreateMessageSetBoostMic(state ? 1 : 0, IdUser));
}

void UserPropertiesManager::SetAge() {
    const int age = WholeNumber(textOf(inputFieldAge)).value_or(0);
    if (age < 7 || age > 80)
        Toast::Show("سن را یک عدد از 7 تا 80 وارد نمایید!");
    else
        SendAndClose(!IsOnModerator(), Message::CreateMessagesetAge(age, IdUser));
}

void UserPropertiesManager::EnableBlockMessage() {
    SendAndClose(!IsOnModerator(), Message::CreateMessageBlockSendTextMessage(IdUser, true));
}

void UserPropertiesManager::DisableBlockMessage() {
    SendAndClose(!IsOnModerator(), Message::CreateMessageBlockSendTextMessage(IdUser, false));
}

void UserPropertiesManager::ChangeSeat() {
    const int destination = valueOf(dropdownChangeSeat, "currentIndex").toInt();
    RoomManagementNeighbour& management = *NetworkManager::instance->neighbours.management;
    if (management.CanMoveSeats()) {
        // While another command is on its way, the panel stays for the next press.
        if (destination == IdUser || management.ChangeLobbySeat(IdUser, destination, usernameSelect))
            Close();
        return;
    }
    SendAndClose(Seats::IsPlayer(IdUser), Message::CreateMessageChangeSeat(IdUser, destination));
}

bool UserPropertiesManager::SubmitAndClose(const QString& control) {
    ScenarioNeighbour* scenario = GameLink::NewerScenario();
    if (scenario) {
        scenario->SubmitControl(control, IdUser, std::nullopt);
        Close();
    }
    return scenario;
}

void UserPropertiesManager::Kill() {
    if (!SubmitAndClose(NewScenariosClient::ControlCommand::Remove))
        SendCommandAndClose(MessageGame::CreateMessageSetDyePlayer(IdUser));
}

void UserPropertiesManager::Live() {
    if (!SubmitAndClose(NewScenariosClient::ControlCommand::Restore))
        SendCommandAndClose(MessageGame::CreateMessageSetLivePlayer(IdUser));
}

void UserPropertiesManager::BanLimmit() {
    if (!gameItemTarget || accType < AccessType::Observer || !HasName()) {
        Toast::Show("نمی‌توانید محدود کنید!");
        Close();
    } else if (IdUser == GameLink::OwnSeat()) {
        Toast::Show("خودتان را نمی‌توانید بن کنید!");
        Close();
    } else {
        m_banUsername = usernameSelect;
        Publish(banTargetName, textOf(txtDisplayname));
        show(panelBanLimit);
    }
}

void UserPropertiesManager::ConfirmBanLimit() {
    const QString hours = textOf(txtBanLimitHours);
    const QString reason = Message::WithoutSeparators(textOf(txtBanLimitDalil));
    if (const auto refusal = TimedBanRefusal(accType, hours, reason))
        Toast::Show(*refusal);
    else
        SendAndClose(!m_banUsername.isEmpty(),
                     Message::CreateMessageBannLimitPlayer(m_banUsername, *WholeNumber(hours),
                                                           isChecked(tglCloseAppBanLimit), reason));
}

} // namespace Dravelin
