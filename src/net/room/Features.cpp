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
    const RightToSpeak right = message.type == MessageType::GameCommand
                                   ? MessageGame::RightToSpeakAfter(message.fields[0])
                                   : message.rightToSpeak;
    return right == RightToSpeak::MayChange;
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
