#pragma once

#include "engine/scene/Component.h"
#include "protocol/records/ServerModel.h"
#include "table/cards/SeatCards.h"

#include <set>

namespace Dravelin {

/// The one voice component of the main scene: what the player and the pages have to do with the talk in a room,
/// whichever voice that speaks. Behind it stand the newer one (ClientVoice::SharedVoiceClientController), which is
/// asked first, and the older one (OlderVoice). Main thread only.
class ZVoip : public Component, public SeatCards {
    Q_OBJECT
    SCENE_INSTANCE(ZVoip, instance)
    /// The player wants to speak, and the microphone is not open yet: some take seconds.
    SHOWN_VALUE(bool, isOpening, false)
    /// The peak of what was last recorded.
    SHOWN_VALUE(float, levelFrame, 0)
    /// The talk comes from the loudspeaker. It may change by itself, as when a headset is plugged in.
    SHOWN_VALUE(bool, isSpeckerOn, true)
    /// Why the player hears nobody, and what helps. Empty while all is well.
    SHOWN_VALUE(QString, trouble, {})

public:
    // The game server that the player has chosen sets these.
    int OpusFrameCountSend = 5;
    int OpusBitrate = 12'000;
    bool GainProcess = false;
    bool AutoGain = false;
    int JitterBufferPrecent = 75;
    /// In samples: what is gathered of a speaker of the older voice before it is played.
    int audioClipLength = 48'000;

    int complexity = 10;
    /// Silent frames are left out.
    bool SmartSend = true;
    /// The peak from which on a frame counts as speech.
    float SamrtSendMinLevel = 0.01f;
    /// How long silence is still sent after speech, in seconds.
    float FadeOUtMiliSecond = 0.5f;
    float ManualGainLevel = 1;

    /// The microphone is open.
    bool Activated = false;
    /// The application is not paused.
    bool GameFocus = true;
    /// It is night in the game on the board.
    bool isNight = false;

    /// The microphone button.
    Q_INVOKABLE void DoService();
    /// Opens the microphone of the older voice. False, with a notice, when that cannot be.
    bool TryActivate();
    /// Closes the microphone, and keeps it from opening by itself.
    void Deactive();
    /// The speaker button.
    Q_INVOKABLE void ChangeSpeaker();

    /// Whoever has no card on the screen in use is not heard. On the results that has no meaning for the moderators,
    /// since only the players have cards there.
    static bool IsHeard(int seat);
    /// Why nobody at all is to be heard now; empty when there is no reason.
    const char* SilenceReason() const;

    /// Plays a datagram of the older voice, unless nothing is to be heard now. From any thread.
    void AddvoipToPlayer(const QByteArray& voipFrames, int idInRoom);

    // What either voice tells.

    /// The microphone was opened or closed. The room is told, and in a game the music makes way for the voice.
    void SetActivated(bool isOpen);
    /// The microphone does not open, or has closed by itself. The player and the log are told why.
    static void RefuseMicrophone(const QString& reason);
    void ShowLevel(float level) { Publish(levelFrame, level); }
    /// A member's speech has come, as a datagram of the older voice.
    void Hear(int seat, const QByteArray& datagram);
    /// From now on nobody is heard, for this reason. Without a reason the table is heard again.
    static void LogSilence(const QString& reason);

signals:
    /// The player is given this to hear.
    void heard(int seat, const QByteArray& datagram);

protected:
    void OnCreated() override;
    void OnFrame() override;
    void OnPaused(bool paused) override;

private:
    void UseServer(const ServerModel& server);

    bool m_hasPausedMusic = false;
    /// The seats that speak and are not heard.
    std::set<int> m_unheard;
};

} // namespace Dravelin
