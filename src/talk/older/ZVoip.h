#pragma once

#include "engine/scene/Component.h"
#include "table/cards/SeatCards.h"

namespace Dravelin {

/// The one voice component of the main scene. Both voice paths read their settings here, and keep here whether the
/// microphone is open.
class ZVoip : public Component, public SeatCards {
    Q_OBJECT
    SCENE_INSTANCE(ZVoip, instance)

public:
    // The game server that the player has chosen sets these.
    int OpusFrameCountSend = 5;
    int OpusBitrate = 12'000;
    bool GainProcess = false;
    bool AutoGain = false;
    int JitterBufferPrecent = 75;
    /// In samples: what a card of the older path gathers before it plays.
    int audioClipLength = 48'000;

    int SampleRate = 48'000;
    int complexity = 10;
    /// Silent frames are left out.
    bool SmartSend = true;
    /// The peak from which on a frame counts as speech.
    float SamrtSendMinLevel = 0.01f;
    /// How long silence is still sent after speech, in seconds.
    float FadeOUtMiliSecond = 0.5f;
    float ManualGainLevel = 1;

    /// The microphone is open, on either path.
    bool Activated = false;
    /// The peak of the last recorded frame.
    float levelFrame = 0;
    bool isSpeckerOn = true;

    /// It is night in the game on the board.
    bool isNight = false;
    /// A moderator who streams must not give the night's talk away, and does not hear it.
    bool IsNightTalkKeptOut() const;
};

} // namespace Dravelin
