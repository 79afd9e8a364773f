#include "localserver/rooms/Room.h"

namespace Dravelin::Local {

bool Room::MaySpeak(int seat) {
    const Member* member = MemberAt(seat);
    if (!member || !member->mayTalk)
        return false;
    return CurrentPhase() == Phase::Game || !IsSet(MessageType::LockMic) || Seats::IsModerator(seat) ||
           (member->account && IsOwnedBy(*member->account));
}

bool Room::IsHeard(int speaker, const Ear& ear) {
    if (ear.id == speaker || !MaySpeak(speaker))
        return false;
    const bool isForGroup = m_isVoiceGroupOn && m_voiceGroup.contains(speaker) && !m_voiceGroup.contains(ear.id);
    return ear.hearsAll || (IsInAudience(ear.id) && !isForGroup);
}

bool Room::IsInAudience(int id) const {
    return !m_audience || m_audience->contains(id) || Seats::IsModerator(id);
}

void Room::TellOfMicrophone(int seat, const QString& message, const Peer* except) {
    for (Peer* peer : Peers()) {
        const int id = IdOf(*peer);
        if (peer->account && peer != except && (id == seat || IsInAudience(id)))
            peer->Send(message);
    }
}

void Room::OpenMicrophone(int seat, const Peer* opener) {
    MemberAt(seat)->user.IsMicOpen = true;
    emit microphoneSwitched(seat, true);
    TellOfMicrophone(seat, Message::CreateMessageMicOpen(seat), opener);
}

void Room::CloseMicrophone(int seat, const Peer* closer) {
    if (Member* member = MemberAt(seat); member && std::exchange(member->user.IsMicOpen, false)) {
        emit microphoneSwitched(seat, false);
        TellOfMicrophone(seat, Message::CreateMessageMicClose(seat), closer);
    }
}

void Room::LetSpeak(int seat, bool maySpeak) {
    if (Member* member = MemberAt(seat))
        member->mayTalk = maySpeak;
    TellOfMicrophone(seat, Message::Create(maySpeak ? MessageType::MicAllow : MessageType::MicDisallow, seat));
    if (!maySpeak)
        CloseMicrophone(seat);
}

void Room::TellOwnRight(const Member& member) {
    const int seat = member.user.IdInRoom;
    SendTo(seat, Message::Create(member.mayTalk ? MessageType::MicAllow : MessageType::MicDisallow, seat));
}

void Room::ResetSpeech() {
    m_audience.reset();
    for (Member& member : m_members) {
        member.mayTalk = CurrentPhase() != Phase::Game || Seats::IsModerator(member.user.IdInRoom);
        CloseMicrophone(member.user.IdInRoom);
    }
}

bool Room::ChangeVoiceGroup(const RoomMessage& request) {
    switch (request.type) {
        using enum MessageType;
    case AddToVoipGroup: m_voiceGroup.insert(request.Integer(0)); return true;
    case RemoveFromVoipGroup: m_voiceGroup.remove(request.Integer(0)); return true;
    case ClearVoipGroup: m_voiceGroup.clear(); return true;
    case EnableVoipGroup:
    case DisableVoipGroup: m_isVoiceGroupOn = request.type == EnableVoipGroup; return true;
    default: return false;
    }
}

} // namespace Dravelin::Local
