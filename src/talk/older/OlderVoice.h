#pragma once

#include "engine/scene/Component.h"
#include "talk/older/SeatVoices.h"

#include <atomic>

namespace Dravelin {

class RoomConnection;
class ZVoipCapture;
class ZVoipConnection;

/// Carries the talk of a room that speaks the older voice: records, sends and plays it. The main scene holds the one
/// instance. Main thread only, but for AddvoipToPlayer.
class OlderVoice : public Component {
    Q_OBJECT
    SCENE_INSTANCE(OlderVoice, instance)

public:
    OlderVoice();
    ~OlderVoice() override;

    /// Or tells the player why not.
    void OpenMicrophone();
    void CloseMicrophone();

    /// There is a link to the older voice of the room.
    bool IsConnected() const { return m_link != nullptr; }
    /// The room speaks the older voice, but not on our link.
    bool IsDown() const;
    /// Makes another link if it is down, else answers false.
    bool ConnectAgain();

    /// Hears the room without a place in it, as far as its server lets anybody do that. It ends with the link.
    void SetListening(bool listens);
    bool IsListening() const { return m_place && m_place->seat == -1; }

    /// Plays a datagram, unless nothing is to be heard now.
    void AddvoipToPlayer(const QByteArray& voipFrames, int idInRoom);
    /// Plays a datagram of the room that an administrator listens in on. False when it was not played whole.
    bool ProcessAdminVoip(const QByteArray& voipFrames, int idInRoom, const AdminRoomListener& owner);
    void StopAdminPlayback(const AdminRoomListener& owner) { m_voices.StopAdminPlayback(owner); }

protected:
    void OnFrame() override;
    void OnPaused(bool /*paused*/) override { FollowRoom(); }
    void OnDestroyed() override;

private:
    /// What the link to the room's older voice belongs to.
    struct Place {
        QPointer<RoomConnection> room;
        qint64 epoch = 0;
        int seat = -1;
        bool operator==(const Place&) const = default;
    };

    std::optional<Place> FindPlace() const;
    void FollowRoom();
    void OpenLink(const Place& place);
    void FollowMembers();
    void FollowSilence();
    bool MaySpeak() const;
    void Record();

    bool m_listensWithoutSeat = false;
    /// Nothing is to be heard.
    std::atomic<bool> m_isDeaf = false;
    /// Why nobody is heard, for the log.
    QString m_silence;

    SeatVoices m_voices;
    std::optional<Place> m_place;
    std::unique_ptr<ZVoipConnection> m_link;
    /// The members whom the link hears, by seat.
    std::map<int, QString> m_members;
    std::unique_ptr<ZVoipCapture> m_capture;
};

} // namespace Dravelin
