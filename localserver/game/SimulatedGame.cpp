#include "localserver/game/SimulatedGame.h"

#include "localserver/game/Winnings.h"
#include "localserver/rooms/Room.h"
#include "protocol/rooms/RoleLists.h"

namespace Dravelin::Local {
namespace {

using RoleBook::Team;

constexpr int FewestPlayers = 4;
/// A smaller game is over after one vote.
constexpr int FewestForAGoodGame = 8;
/// The client gives ten seconds to pick a card, and shows it for ten more.
constexpr double RevealSeconds = 20;
constexpr double AnnouncementSeconds = 3;
/// Simulated players leave people alone until this day begins.
constexpr int EndOfGrace = 3;

} // namespace

std::unique_ptr<RoomGame> SimulatedGame::Make(Room& room, const SimulatedGames& rigging) {
    const auto count = [&] { return int(room.PlayerSeats().size()); };
    while (room.FreeSeatCount() > 0 &&
           (count() < FewestForAGoodGame || makeScenarioRoleList(count(), room.Record().SenarioIndex).isEmpty()))
        room.SeatSimulated();
    return count() >= FewestPlayers ? std::make_unique<SimulatedGame>(room, rigging) : nullptr;
}

SimulatedGame::SimulatedGame(Room& room, const SimulatedGames& rigging)
    : m_room(room), m_scenario(room.Record().SenarioIndex), m_wishedRoles(rigging.roles),
      m_cast(rigging.seed.value_or(QRandomGenerator::global()->generate())) {}

QMap<int, int> SimulatedGame::DealRoles() {
    const QList<int> seats = m_room.PlayerSeats();
    QList<int> deck = RoleBook::RolesFor(m_scenario, int(seats.size()));
    m_cast.Shuffle(deck);

    QMap<int, int> roles;
    for (const int seat : seats) {
        if (const QString& username = m_room.MemberAt(seat)->user.Username; m_wishedRoles.contains(username)) {
            roles[seat] = m_wishedRoles[username];
            if (!deck.removeOne(roles[seat]))
                deck.removeOne(RoleBook::PlainCitizen);
        }
    }
    for (const int seat : seats) {
        if (!roles.contains(seat))
            roles[seat] = deck.takeLast();
        const Room::Member& member = *m_room.MemberAt(seat);
        m_cast.Add(
            m_scenario,
            {.seat = seat, .name = member.user.DisplayName, .isPerson = !member.IsSimulated(), .role = roles[seat]});
    }
    return roles;
}

Routine SimulatedGame::Play() {
    m_announcer.BeginDay();
    m_announcer.Say("همه در حال دیدن نقش خود هستند…", RevealSeconds);
    co_await Wait(RevealSeconds);
    co_await PlayIntroduction();
    while (!m_cast.Winner()) {
        co_await PlayNight();
        m_cast.sparesPeople = m_announcer.Day() < EndOfGrace;
        if (!m_cast.Winner())
            co_await PlayDay();
    }
    co_await Finish(*m_cast.Winner());
}

Routine SimulatedGame::Wait(double seconds, std::function<bool()> isDone) {
    m_steering.StartClock(seconds, true);
    co_await KeepWaiting(std::move(isDone));
}

Routine SimulatedGame::WaitByClock(double seconds, std::function<bool()> isDone) {
    m_steering.StartClock(seconds);
    co_await KeepWaiting(std::move(isDone));
}

Routine SimulatedGame::KeepWaiting(std::function<bool()> isDone) {
    return m_steering.Wait(std::move(isDone), [this] {
        if (const bool isPaused = m_steering.IsPaused(); std::exchange(m_isPauseAnnounced, isPaused) != isPaused)
            m_announcer.Say(isPaused ? "گرداننده بازی را نگه داشت." : "بازی ادامه دارد.",
                            isPaused ? 0 : AnnouncementSeconds);
    });
}

Routine SimulatedGame::Announce(QString text, std::optional<Line> spoken) {
    m_announcer.Say(text, AnnouncementSeconds, spoken);
    co_await Wait(AnnouncementSeconds);
}

Routine SimulatedGame::Finish(Team winner) {
    m_steering.Enter(m_announcer.Day(), "End", "Finale");
    m_announcer.Play(Announcer::Music::Finale);
    for (const Player* player : m_cast.All())
        m_announcer.Post(Everybody, Type::ShowRole, true, player->seat, player->role);
    switch (winner) {
    case Team::City: co_await Announce("شهروندان برنده شدند!", Line::CityWon); break;
    case Team::Deraz: co_await Announce("گروه دراز برنده شد!", Line::DerazWon); break;
    case Team::Alone: co_await Announce("بازیکن مستقل برنده شد!", Line::LonerWon); break;
    }
    co_await Wait(AnnouncementSeconds);

    QMap<QString, QList<WorkDetail>> works;
    for (const Player* player : m_cast.All())
        works[QString::number(player->seat)] = player->works;
    m_announcer.Tell(Everybody, Type::Winner, RoleBook::WinnerId(m_scenario, winner));
    m_announcer.Tell(Everybody, Type::Works, ToWireJson(works));
    m_announcer.Tell(Everybody, Type::Award, ToWireJson(PayOut(m_room, m_cast, winner)));
    m_steering.Finish();
    m_room.FinishGame();
}

void SimulatedGame::OnCommand(int seat, MessageGameType type, const QStringList& Params) {
    Player* target = m_cast.At(ParseInteger(Params.value(0)).value_or(Seats::None));
    if (Seats::IsModerator(seat) || Seats::IsViewer(seat))
        return Moderate(type, target);
    Player* player = m_cast.At(seat);
    if (!player || !player->isAlive)
        return;
    if (target && m_unused.contains(seat) && m_steering.MayUseAbilities(seat))
        UsePower(*player, type, *target, ParseInteger(Params.value(1)).value_or(-1));
    else
        OnDayCommand(*player, type, Params);
}

void SimulatedGame::Moderate(MessageGameType type, Player* target) {
    if (type == Type::Skip) {
        m_turn.isOver = true;
    } else if (type == Type::PauseGame || type == Type::ResumeGame) {
        m_steering.SetPaused(type == Type::PauseGame);
    } else if (target && (type == Type::SetDyePlayer || type == Type::SetLivePlayer)) {
        SetAlive(*target, type == Type::SetLivePlayer);
    }
}

void SimulatedGame::OnReturned(int id) {
    // The team's cards may have been face up when the link broke.
    const Player* player = m_cast.At(id);
    if (player && player->IsDeraz()) {
        for (const Player* mate : m_cast.All(&Player::IsDeraz))
            m_announcer.Tell(id, Type::ShowRole, false, mate->seat, mate->role);
    }
    m_announcer.CatchUp(id, m_cast.DeadSeats());
    if (player)
        OfferPowers(*player);
}

void SimulatedGame::OnRemoved(int seat) {
    if (Player* player = m_cast.At(seat); player && player->isAlive)
        SetAlive(*player, false);
    m_unused.remove(seat);
    m_turn.isOver |= m_announcer.Floor() == seat;
}

void SimulatedGame::SetAlive(Player& player, bool isAlive) {
    player.isAlive = isAlive;
    m_announcer.Tell(Everybody, isAlive ? Type::SetLivePlayer : Type::Die, player.seat);
    if (isAlive)
        m_announcer.TellOfReactions();
    ShareRightToSpeak();
}

void SimulatedGame::ShareRightToSpeak() {
    const Section section = m_announcer.CurrentSection();
    const bool isTeamAwake = section == Section::DerazTeam;
    QSet<int> speakers;
    for (const Player* player : m_cast.Living()) {
        const bool hasFloor = player->seat == m_announcer.Floor();
        if (isTeamAwake ? player->IsDeraz() : hasFloor || section == Section::LastDay)
            speakers.insert(player->seat);
    }
    m_speakers.Give(speakers, isTeamAwake);
}

bool SimulatedGame::IsPresent(const Player& player) const {
    const Room::Member* member = m_room.MemberAt(player.seat);
    return member && member->peer;
}

} // namespace Dravelin::Local
