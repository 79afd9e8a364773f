#include "localserver/results/GameWitness.h"

#include "localserver/accounts/Account.h"
#include "localserver/rooms/Room.h"

namespace Dravelin::Local {
namespace {

/// Of the simulated members, above those of all accounts.
constexpr int FirstSimulatedId = 950'000;

void Follow(std::optional<double>& since, bool isSo, double& total) {
    if (since && !isSo)
        total += Time::Real() - *std::exchange(since, std::nullopt);
    else if (!since && isSo)
        since = Time::Real();
}

} // namespace

GameWitness::GameWitness(Room& room, Listener onDecided)
    : QObject(&room), m_room(room), m_onDecided(std::move(onDecided)) {
    connect(&room, &Room::phaseChanged, this, [this] {
        if (m_room.CurrentPhase() == Phase::Game)
            Begin();
    });
    connect(&room, &Room::membersChanged, this, &GameWitness::LookAround);
    connect(&room, &Room::microphoneSwitched, this, &GameWitness::Hear);
    connect(&room, &Room::done, this, [this](const GameDeed& deed) {
        if (m_story)
            m_story->deeds.append(deed);
    });
    connect(&room, &Room::decided, this, &GameWitness::End);
}

void GameWitness::Begin() {
    const RoomDefenation record = m_room.Record();
    m_story = GameStory{.game = record.roomIdentity,
                        .roomName = record.name,
                        .scenario = record.SenarioIndex,
                        .roomType = record.gameType,
                        .roomId = record.id};
    m_begun = Time::Real();
    m_watched.clear();
    for (const Room::Member& member : m_room.Members()) {
        const int seat = member.user.IdInRoom;
        if (!Seats::IsPlayer(seat) && !Seats::IsModerator(seat))
            continue;
        m_story->members[seat] = {.userId = member.account ? member.account->profile.ID : FirstSimulatedId + seat,
                                  .name = member.user.DisplayName,
                                  .avatar = member.user.AvatarIndex,
                                  .isPerson = !member.IsSimulated()};
        m_watched[seat] = {.username = member.user.Username};
    }
    LookAround();
}

void GameWitness::LookAround() {
    if (!m_story)
        return;
    m_story->mostViewers = std::max(m_story->mostViewers, m_room.ViewerCount());
    for (auto [seat, watched] : m_watched.asKeyValueRange()) {
        const Room::Member* member = m_room.MemberNamed(watched.username);
        const bool isPresent = member && !member->IsAway();
        m_story->members[seat].lostLinks += watched.present && !isPresent;
        Follow(watched.present, isPresent, m_story->members[seat].presentSeconds);
    }
}

void GameWitness::Hear(int seat, bool isOpen) {
    if (!m_story || !m_watched.contains(seat))
        return;
    Watched& watched = m_watched[seat];
    m_story->members[seat].microphoneOpenings += isOpen && !watched.speaking;
    Follow(watched.speaking, isOpen, m_story->members[seat].microphoneSeconds);
}

void GameWitness::End(int winner, const QMap<int, int>& sides) {
    if (!m_story)
        return;
    GameStory story = *std::exchange(m_story, std::nullopt);
    for (auto [seat, watched] : m_watched.asKeyValueRange()) {
        GameStory::Member& member = story.members[seat];
        member.side = sides.value(seat);
        Follow(watched.present, false, member.presentSeconds);
        Follow(watched.speaking, false, member.microphoneSeconds);
    }
    // The wall clock may have gone another way than the game's.
    story.ended = Time::UtcNow();
    story.started = story.ended.addMSecs(-qCeil(1000 * (Time::Real() - m_begun)));
    story.winner = winner;
    m_onDecided(story);
}

} // namespace Dravelin::Local
