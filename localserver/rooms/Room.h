#pragma once

#include "core/Time.h"
#include "localserver/rooms/MessageServer.h"
#include "localserver/rooms/RoomGame.h"
#include "protocol/records/TalkTime.h"
#include "protocol/rooms/RoomDefenation.h"
#include "protocol/rooms/RoomUser.h"

#include <QPointer>
#include <QSet>

#include <list>

namespace Dravelin::Local {

class Crowd;

/// What a room is made from. The room fills in the record's id, address, identity and counts, and its seat count and
/// display name when they are left out.
struct RoomPlan {
    RoomDefenation record;
    /// Empty for a public room.
    QString password;
    TalkTime clocks;
    int minViewerAccess = 0;
    bool randomSeats = false;
    /// Viewers see no chat.
    bool hidesMessages = false;
    /// It talks by the older voice.
    bool hasOlderVoice = false;
    /// "friendly", "public" or "official". A competition keeps its scenario, and is played by a full table.
    QString competitionKind = QStringLiteral("friendly");

    bool IsCompetition() const { return competitionKind != u"friendly"; }
};

/// One local room, on a port of its own. GameServers owns it. Its work lies by subject in Room.cpp (who sits where),
/// RoomRequests.cpp (chat and moderation), RoomSpeech.cpp (who may speak, and to whom) and RoomPlay.cpp (the game).
class Room : public MessageServer {
    Q_OBJECT

public:
    /// How long a seat in the lobby is kept for a member whose link is gone. In a game it is kept to the end.
    static constexpr double KeptSeatSeconds = 30;
    static constexpr double LoadingSeconds = 1.5;
    /// In place of an id: the players, the moderators and the viewers.
    static constexpr int Everybody = -1;

    /// Somebody who listens: a seat, a viewer, or an administrator without a place.
    struct Ear {
        int id = Seats::None;
        /// Also what others may not hear.
        bool hearsAll = false;

        bool operator==(const Ear&) const = default;
    };

    struct Member {
        RoomUser user;
        /// Null for a simulated member.
        Account* account = nullptr;
        /// Null for a simulated member, and while the link is gone.
        QPointer<Peer> peer;
        bool mayWrite = true;
        /// Has the right to speak, though the room may suspend it.
        bool mayTalk = true;
        /// The game began while the link was gone.
        bool missedStart = false;
        Timer seatKept;

        bool IsSimulated() const { return !account; }
        bool IsAway() const { return account && !peer; }
    };

    Room(GameServers& servers, int id, RoomPlan plan);
    ~Room() override;

    GameServers& Servers() const { return m_servers; }
    RoomDefenation Record() const;
    const RoomPlan& Plan() const { return m_plan; }
    void SetClocks(const TalkTime& clocks) { m_plan.clocks = clocks; }
    /// Tell `GameServers::RoomsChanged` of what the room list shows.
    RoomPlan& EditPlan() { return m_plan; }
    /// Where the older voice listens and speaks for seat 0.
    void SetVoicePorts(int receiver, int sender) {
        m_plan.record.UdpReciverPort = receiver;
        m_plan.record.UdpSenderPort = sender;
    }
    Phase CurrentPhase() const { return m_plan.record.phase; }
    bool IsListed() const;
    /// Its creator's, or any staff member's.
    bool IsOwnedBy(const Account& account) const;
    /// Whether a person made it.
    bool HasOwner() const;

    const std::list<Member>& Members() const { return m_members; }
    /// Null when there is none.
    Member* MemberAt(int seat);
    Member* MemberNamed(const QString& username);
    /// The peer's seat or viewer id; -1 for one who only looks in.
    int IdOf(const Peer& peer);
    /// The player seats that are taken, ascending.
    QList<int> PlayerSeats() const;
    /// The seats whose link is gone.
    QList<int> AwaySeats() const;
    int FreeSeatCount() const { return m_plan.record.MaxUser - int(PlayerSeats().size()); }
    int ViewerCount() const { return int(m_viewers.size()); }
    int TotalViewerCount() const { return m_nextViewerId - Seats::FirstViewer; }

    /// Seats a simulated member, on its IdInRoom or else the first free seat. Returns the seat, or -1 when there is
    /// none.
    int SeatSimulated(RoomUser user);
    /// The same with a member that the room makes up.
    int SeatSimulated();
    /// Puts a member on a seat; whoever sat there gets the member's old one.
    void Move(Member& member, int seat);
    /// The member stands up.
    void Unseat(const QString& username);
    /// The member is thrown out.
    void Remove(const QString& username);
    /// From now on simulated members come, chat, react and go.
    void InviteCrowd();
    /// Passes talk on. In a private room those who only look in, and so have given no password, do not hear it.
    void PassOn(const QString& message, const Peer* except = nullptr, bool toViewers = true);
    /// The same with a line of the chat, which a room may hide from its viewers.
    void PassOnLine(int id, const QString& line);
    /// Whether the moderators' switch of that message is on.
    bool IsSet(MessageType lock) const { return m_switches.value(lock); }

    bool MaySpeak(int seat);
    /// Whether anything said on that seat reaches the ear now. The one rule for whoever passes speech on.
    bool IsHeard(int speaker, const Ear& ear);
    /// Gives or takes the right to speak. In the lobby and on the results everybody begins with it, in a game only the
    /// moderators.
    void LetSpeak(int seat, bool maySpeak);
    /// Those who are told are the members and viewers who may hear that seat now. A closed microphone stays closed.
    void OpenMicrophone(int seat, const Peer* opener = nullptr);
    void CloseMicrophone(int seat, const Peer* closer = nullptr);
    /// From now on only these seats and the moderators hear what is said, and learn whose microphone is open; without a
    /// value everybody does. It ends with the game.
    void Confine(std::optional<QSet<int>> audience) { m_audience = std::move(audience); }

    /// Announces the scenario's game and starts it after LoadingSeconds. False outside the lobby phase, or without a
    /// game.
    bool StartGame();
    /// The same with another game.
    bool StartGame(const RoomGameFactory& makeGame);
    void FinishGame();
    RoomGame* Game() const { return m_game.get(); }
    /// A room message to one seat or viewer id; nothing for a simulated or absent one.
    void SendTo(int id, const QString& message);
    /// An in-game command to one id, or to everybody in the room.
    void Tell(int id, const QString& command);
    void TellAll(const QString& command);
    /// A player likes, or dislikes, what is being said in the game.
    void Judge(int seat, bool likes);

signals:
    /// Somebody has sat down, moved, stood up, lost the link or come back, or a viewer has come or gone. Whoever it is
    /// has been told all that the room tells.
    void membersChanged();
    void phaseChanged();
    /// A simulated member says this aloud.
    void said(int seat, const QString& words);
    /// The game has told this to one id, or to `Everybody`.
    void told(int id, const QString& command);
    void microphoneSwitched(int seat, bool isOpen);
    void done(const Dravelin::Local::GameDeed& deed);
    /// The game is won. Sides are 0 the city, 1 the deraz, 2 the independents; `sides` has every player's, by seat.
    /// What is changed now is saved with the winnings.
    void decided(int winner, const QMap<int, int>& sides);

private:
    void OnSignedIn(Peer& peer) override;
    void OnRequest(Peer& peer, const RoomMessage& request) override;
    void OnClosed(Peer& peer) override;
    QList<ClientProfile> MemberProfiles() const override;

    Member* FindMember(const std::function<bool(const Member&)>& matches);
    Member* MemberOf(const Peer& peer);
    int FreeSeat() const;
    QString MemberList() const;
    /// Why the account may not come in; empty when it may.
    QString Refusal(const Account& account, int roomId, const QString& password) const;
    void Join(Peer& peer, const RoomMessage& request);
    void Return(Peer& peer, Member& member);
    void Watch(Peer& peer, const RoomMessage& request);
    void Leave(Peer& peer);
    void StopWatching(const Peer& peer);
    void Add(Member member);
    void Erase(const Member& member, const QString& farewell);
    void AnnounceViewers();
    void KeepSeat(Member& member);
    void CloseIfDeserted();

    bool HandleTalk(Peer& peer, const RoomMessage& request);
    bool MayModerate(const Peer& peer);
    bool ChangeVoiceGroup(const RoomMessage& request);
    void ResetSpeech();
    bool IsInAudience(int id) const;
    void TellOwnRight(const Member& member);
    void TellOfMicrophone(int seat, const QString& message, const Peer* except = nullptr);
    /// False when it cannot be done.
    bool Moderate(Peer& peer, const RoomMessage& request);
    bool ModerateMember(Peer& peer, const RoomMessage& request);
    bool ChangeSeats(const RoomMessage& request);
    bool ChangeScenario(int scenario);
    bool BanAccount(const Peer& asker, const RoomMessage& request);

    void BeginGame();
    void ReopenLobby();
    void AnnounceStart(Peer& peer);
    void ReceiveCommand(Peer& peer, QStringView command);

    RoomPlan m_plan;
    std::list<Member> m_members;
    QHash<const Peer*, int> m_viewers;
    int m_nextViewerId = Seats::FirstViewer;
    QStringList m_banned;
    /// Those that were ever set.
    QMap<MessageType, bool> m_switches;
    bool m_changedScenario = false;
    QSet<int> m_voiceGroup;
    bool m_isVoiceGroupOn = false;
    std::optional<QSet<int>> m_audience;
    std::unique_ptr<Crowd> m_crowd;

    std::unique_ptr<RoomGame> m_game;
    /// In the lobby after a game; the room has no second one.
    std::unique_ptr<RoomGame> m_finishedGame;
    QMap<int, int> m_roles;
    Timer m_loading;
};

} // namespace Dravelin::Local
