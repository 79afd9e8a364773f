#pragma once

#include "protocol/rooms/GameKinds.h"
#include "table/cards/LobbyItem.h"

namespace Dravelin {

/// Whether the player may speak now. It closes the microphone when the right is lost. The main scene holds the one
/// instance.
class MicrophoneRight : public Component {
    Q_OBJECT
    SCENE_INSTANCE(MicrophoneRight, instance)
    /// The microphone's button can be pressed.
    SHOWN_VALUE(bool, isFree, false)
    /// A LobbyItem::Microphone.
    SHOWN_VALUE(int, microphone, LobbyItem::Locked)
    /// The player has a seat in the room. Who only watches is never given the right to speak.
    SHOWN_VALUE(bool, hasSeat, false)
    /// The quota alone locks the microphone.
    SHOWN_VALUE(bool, waitsForQuota, false)

public:
    /// By the room's word alone, whatever the quota says.
    bool IsAllowed() const;
    /// For the game of a newer scenario, whose state gives and takes the right.
    void SetMicrophonePermission(bool allowed);
    /// The player may speak from now on. The microphone opens by itself, if that is what the player has chosen.
    void BeginTurn() { m_hasNewTurn = true; }
    /// The quota's own lock, beside the room's.
    void SetQuotaLock(bool isLocked);

    /// Whatever changes the right calls this at once, and each frame does.
    void Refresh();

protected:
    void OnCreated() override;
    void OnFrame() override { Refresh(); }
    void OnLateFrame() override;

private:
    void HearRoom(int id, bool isAllowed);
    void SetWord(std::optional<bool> word);

    /// What the room has said about this player in this phase.
    std::optional<bool> m_word;
    Phase m_phase = Phase::lobby;
    bool m_isQuotaLocked = false;
    /// The room has just given the right.
    bool m_hasNewTurn = false;
};

} // namespace Dravelin
