#include "net/NetworkManager.h"

namespace Dravelin {
namespace {

void Include(QSet<int>& seats, int seat, bool isIncluded) {
    if (isIncluded && Seats::IsSeat(seat))
        seats.insert(seat);
    else
        seats.remove(seat);
}

} // namespace

bool RoomConnection::HandleTalk(const RoomMessage& message) {
    RoomEvents& events = *m_network.roomEvents;
    const Neighbours& neighbours = m_network.neighbours;
    const int id = message.Integer(0);
    switch (message.type) {
        using enum MessageType;
    case TextMessage: emit events.chatReceived(id, message.Text(1)); break;
    case ModeratorMessage: emit events.moderatorSaid(message.Text(0)); break;
    case Like: emit events.liked(id); break;
    case DisLike: emit events.disliked(id); break;
    case HandUp: emit events.handRaised(id); break;
    case Emoji: emit events.emojiShown(id, message.Integer(1)); break;
    case ViewerCount: emit events.viewerCountChanged(message.Integer(0), message.Integer(1)); break;
    case MicOpen:
        if (neighbours.scenarios->MayDisplaySpeaker(id))
            SetMicrophone(id, true);
        break;
    case MicClose:
        neighbours.voice->TryHandleMicrophoneClose(*this, id, message.Text(1) == "echo");
        SetMicrophone(id, false);
        break;
    case MicAllow:
    case MicDisallow: SetMicrophoneRight(id, message.type == MicAllow); break;
    case SetBoostMic:
        if (message.Integer(1) == MyIDInRoom)
            emit events.ownMicrophoneBoosted(message.Integer(0) == 1);
        break;
    default: return false;
    }
    return true;
}

void RoomConnection::SetMicrophone(int id, bool isOpen) {
    if (User* member = m_network.MemberAt(id))
        member->IsMicOpen = isOpen;
    emit m_network.roomEvents->microphoneChanged(id, isOpen);
}

void RoomConnection::SetMicrophoneRight(int id, bool isAllowed) {
    if (id == MyIDInRoom) {
        if (!isAllowed)
            m_network.neighbours.voice->TryHandleMicrophoneClose(*this, id, false);
        if (InteractionProtocol && m_network.phase == Phase::Game)
            m_network.neighbours.scenarios->ApplyMicrophonePermission(*this, isAllowed);
    }
    emit m_network.roomEvents->microphoneRightChanged(id, isAllowed);
}

bool RoomConnection::HandleControls(const RoomMessage& message) {
    RoomState& room = m_network;
    switch (message.type) {
        using enum MessageType;
    case ChangeSenario: ChangeScenario(message.Integer(0)); return true;
    case LockMic: room.LockMic = message.Flag(0); break;
    case LockJoin: room.LockJoin = message.Flag(0); break;
    case LockEmoji: room.LockEmoji = message.Flag(0); break;
    case LockChat: room.LockChat = message.Flag(0); break;
    case LockViewerChat: room.LockViewerChat = message.Flag(0); break;
    case SetNight: room.IsNight = message.Flag(0); break;
    case BlockSendTextMessage: Include(room.chatBlocked, message.Integer(0), message.Flag(1)); break;
    default:
        if (!ChangeVoiceGroup(message))
            return false;
        m_network.neighbours.voice->AudienceChanged(*this);
    }
    emit m_network.roomEvents->controlsChanged();
    return true;
}

bool RoomConnection::ChangeVoiceGroup(const RoomMessage& message) {
    RoomState& room = m_network;
    switch (message.type) {
        using enum MessageType;
    case AddToVoipGroup:
    case RemoveFromVoipGroup: Include(room.voipGroup, message.Integer(0), message.type == AddToVoipGroup); break;
    case ClearVoipGroup: room.voipGroup.clear(); break;
    case EnableVoipGroup:
    case DisableVoipGroup: room.VoipGroupEnabled = message.type == EnableVoipGroup; break;
    default: return false;
    }
    return true;
}

void RoomConnection::ChangeScenario(int scenario) {
    // The game's start stores it.
    m_network.gameMode = roomDetail.SenarioIndex = scenario;
    emit m_network.roomEvents->scenarioChanged(scenario);
}

} // namespace Dravelin
