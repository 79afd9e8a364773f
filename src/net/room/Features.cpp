#include "net/NetworkManager.h"
#include "voice/capture/SharedVoiceControlScope.h"

namespace Dravelin {

bool RoomConnection::HandleFeatures(const RoomMessage& message) {
    const Neighbours& neighbours = m_network.neighbours;
    const QString payload = message.Text(0);
    switch (message.type) {
        using enum MessageType;
    case VoiceTransportCapabilities: neighbours.voice->RoomCapabilities(*this, payload); break;
    case VoiceTransportSession: neighbours.voice->RoomSession(*this, payload); break;
    case ListenToRoom2Result: neighbours.voice->HandleListenToRoom2Reply(*this, ToStringList(message.fields)); break;
    case InteractionCapabilitiesResult: neighbours.scenarios->ReceiveRoomCapabilities(*this, payload); break;
    case InteractionRoomSettings: neighbours.scenarios->ReceiveRoomSettings(*this, payload); break;
    case RoomManagementState: neighbours.management->ReceiveRoom(*this, payload); break;
    case RoomManagementReceipt: neighbours.management->ReceiveReceipt(*this, payload); break;
    case RoomReaction: neighbours.stickers->Receive(*this, InteractionConnectionEpoch, payload); break;
    case PublicLobbyReply: neighbours.competitions->Receive(*this, InteractionConnectionEpoch, payload); break;
    default: return false;
    }
    return true;
}

bool RoomConnection::IsVoiceControl(const RoomMessage& message) {
    if (message.type == MessageType::GameCommand) {
        using enum MessageGameType;
        static constexpr MessageGameType commands[] = {SetTimeGame, Die, CurentStateGamePlayer, ConstantinLivePlayer,
                                                       InteractionState};
        QStringList Params;
        return std::ranges::count(commands, MessageGame::TranslateMessage(message.fields[0], Params)) > 0;
    }
    using enum MessageType;
    static constexpr MessageType messages[] = {
        authenticationResualt,
        userDisconectFromServer,
        ConnectedToServer,
        joinToRoomAccepted,
        joinToRoomFailed,
        roomRemoved,
        gameStartLoading,
        gameStarted,
        gameFinished,
        GetAllUsersInRoom,
        UserAddedToRoom,
        SeverRemovedUserFromRoom,
        MicOpen,
        MicClose,
        MicAllow,
        MicDisallow,
        UserRoleID,
        YouBanLimit,
        SetAsGod,
        SetGodResualt,
        RemoveFromGod,
        Unjoin,
        JoinAsViewerResault,
        LockMic,
        AddToVoipGroup,
        RemoveFromVoipGroup,
        ClearVoipGroup,
        EnableVoipGroup,
        DisableVoipGroup,
        YourNewIdInRoom,
        ListenToRoom2Result,
        InteractionCapabilitiesResult,
        InteractionRoomSettings,
        RoomManagementState,
        VoiceTransportCapabilities,
        VoiceTransportSession,
        ClientProfileState,
    };
    return std::ranges::count(messages, message.type) > 0;
}

TcpChannel::Inspector RoomConnection::MakeInspector() {
    const VoiceNeighbour::CaptureHold hold = m_network.neighbours.voice->HoldCaptureForRoomMessage();
    if (!hold)
        return {};
    return [hold](QStringView text) {
        return IsVoiceControl(Message::Grammar().Parse(text, Sender::Server)) ? hold() : nullptr;
    };
}

void RoomConnection::OnHeldMessage(QStringView message, const std::shared_ptr<void>& hold) {
    const SharedVoiceControlScope scope(hold, [self = QPointer(this)] {
        if (self)
            self->m_network.neighbours.voice->CaptureControlFailed(*self);
    });
    try {
        Do(message);
    } catch (...) {
        SharedVoiceControlScope::Fail();
        throw;
    }
}

} // namespace Dravelin
