#pragma once

#include "engine/scene/Component.h"
#include "protocol/records/ServerModel.h"
#include "table/cards/SeatCards.h"
#include "talk/older/SeatVoices.h"

#include <atomic>

namespace Dravelin {

class RoomConnection;
class ZVoipCapture;
class ZVoipConnection;

/// The one voice component of the main scene. Both voice paths read their settings here, and keep here whether the
/// microphone is open. In a room that speaks the older voice it records, sends and plays; everywhere else it asks the
/// newer one first. Main thread only, but for AddvoipToPlayer.
class ZVoip : public Component, public SeatCards {
    Q_OBJECT
    SCENE_INSTANCE(ZVoip, instance)
    /// The peak of what was last recorded, on either path.
    SHOWN_VALUE(float, levelFrame, 0)
    /// The talk comes from the loudspeaker, on either path. It may change by itself, as when a headset is plugged in.
    SHOWN_VALUE(bool, isSpeckerOn, true)

public:
    // The game server that the player has chosen sets these.
    int OpusFrameCountSend = 5;
    int OpusBitrate = 12'000;
    bool GainProcess = false;
    bool AutoGain = false;
    int JitterBufferPrecent = 75;
    /// In samples: what is gathered of a speaker of the older path before it is played.
    int audioClipLength = 48'000;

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
    void ShowLevel(float level) { Publish(levelFrame, level); }

    /// It is night in the game on the board.
    bool isNight = false;
    /// A moderator who streams must not give the night's talk away, and does not hear it.
    bool IsNightTalkKeptOut() const;

    ZVoip();
    ~ZVoip() override;

    /// The microphone button. Leaving a room and the start of a game press it too.
    Q_INVOKABLE void DoService();
    /// Opens the older microphone. False, with a notice, when there is none or the server's settings do not serve.
    bool TryActivate();
    void Deactive();
    /// The speaker button.
    Q_INVOKABLE void ChangeSpeaker();

    /// Whoever has no card on the screen in use is not heard. On the results that has no meaning for the moderators,
    /// since only the players have cards there.
    static bool IsHeard(int seat);

    /// Plays a datagram of the older voice, unless nothing is to be heard now.
    void AddvoipToPlayer(const QByteArray& voipFrames, int idInRoom);
    /// Plays a datagram of the room that an administrator listens in on. False when it was not played whole.
    bool ProcessAdminVoip(const QByteArray& voipFrames, int idInRoom, const AdminRoomListener& owner);
    void StopAdminPlayback(const AdminRoomListener& owner) { m_voices.StopAdminPlayback(owner); }

    /// Hears the room without a place in it, as far as its server lets anybody do that. It ends with the link.
    void SetListening(bool listens);
    bool IsListening() const { return m_place && m_place->seat == -1; }
    /// There is a link to the older voice of the room.
    bool IsConnected() const { return m_link != nullptr; }
    /// The room speaks the older voice, but not on our link. The speaker button makes another.
    bool IsDown() const;

signals:
    /// On either path: a member's speech, as a datagram of the older voice, which the player is given to hear.
    void Heard(int seat, const QByteArray& datagram);

protected:
    void OnCreated() override;
    void OnFrame() override;
    void OnPaused(bool paused) override;
    void OnDestroyed() override;

private:
    /// What the link to the room's older voice belongs to.
    struct Place {
        QPointer<RoomConnection> room;
        qint64 epoch = 0;
        int seat = -1;
        bool operator==(const Place&) const = default;
    };

    void UseServer(const ServerModel& server);
    std::shared_ptr<SeatVoicePlayback> AudibleVoice(int seat) const { return m_isDeaf ? nullptr : m_voices.Of(seat); }
    std::optional<Place> FindPlace() const;
    void FollowRoom();
    void OpenLink(const Place& place);
    void FollowMembers();
    bool MaySpeak() const;
    void Record();
    void EndRecording();
    /// Tells the room too.
    void CloseOlderMicrophone();

    bool m_isPaused = false;
    bool m_listensWithoutSeat = false;
    /// Nothing is to be heard on the older voice.
    std::atomic<bool> m_isDeaf = false;

    SeatVoices m_voices;
    std::optional<Place> m_place;
    std::unique_ptr<ZVoipConnection> m_link;
    /// The members whom the link hears, by seat.
    std::map<int, QString> m_members;
    std::unique_ptr<ZVoipCapture> m_capture;
    bool m_hasPausedMusic = false;
};

} // namespace Dravelin
