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
    const bool isConfined = m_audience && !m_audience->contains(ear.id) && !Seats::IsModerator(ear.id);
    const bool isInGroup = m_isVoiceGroupOn && m_voiceGroup.contains(speaker) && !m_voiceGroup.contains(ear.id);
    return ear.hearsAll || (!isConfined && !isInGroup);
}

void Room::LetSpeak(int seat, bool maySpeak) {
    if (Member* member = MemberAt(seat)) {
        member->mayTalk = maySpeak;
        member->user.IsMicOpen &= maySpeak;
    }
    Broadcast(Message::Create(maySpeak ? MessageType::MicAllow : MessageType::MicDisallow, seat));
}

void Room::ResetSpeech() {
    m_audience.reset();
    for (Member& member : m_members) {
        member.mayTalk = CurrentPhase() != Phase::Game || Seats::IsModerator(member.user.IdInRoom);
        member.user.IsMicOpen = false;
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
