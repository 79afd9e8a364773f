#pragma once

#include "talk/controller/SharedVoiceSpeakerOutput.h"
#include "voice/devices/SharedVoiceOutputPump.h"
#include "voice/playback/SharedVoicePlayback.h"

#include <map>

namespace Dravelin::ClientVoice {

/// The other members, as far as the player is to hear them.
class SharedVoiceSpeakers {
public:
    /// Plays what comes over this session, in place of the last.
    void Begin(const SharedVoiceTransport& transport, const SharedVoiceSession& session, SharedVoiceRoute route);
    void End();

    /// Once a frame: follows who is in the room, and who has a card to speak from.
    void FollowMembers();
    /// Nobody is heard as long as there is a reason for it.
    void SetSilence(const QString& reason);
    void Enqueue(const SharedVoiceReceivedFrame& frame);
    /// Forgets what that seat has said so far.
    void ResetSpeaker(int seat);

    bool HasFailed() const;
    /// None without a session, or when each speaker has an output of its own.
    SharedVoiceOutputPump* Output() const { return m_output.get(); }

private:
    std::unique_ptr<SharedVoicePlayback> m_playback;
    /// Empty while the table is heard.
    QString m_silence = "not begun";
    QList<int> m_bound;
    /// Destroyed before the playback, which it calls.
    std::unique_ptr<SharedVoiceOutputPump> m_output;
    /// By seat. They call the playback too, and are destroyed before it.
    std::map<int, std::unique_ptr<SharedVoiceSpeakerOutput>> m_ownOutputs;
};

} // namespace Dravelin::ClientVoice
