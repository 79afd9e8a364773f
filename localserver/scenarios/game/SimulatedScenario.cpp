#include "localserver/scenarios/game/SimulatedScenario.h"

#include "localserver/game/Winnings.h"
#include "protocol/messages/MessageGame.h"
#include "protocol/messages/WireJson.h"

namespace Dravelin::Local {
namespace {

using namespace NewScenariosClient;
using RoleBook::Team;

/// The client gives ten seconds to pick a card, and shows it for ten more.
constexpr double RevealSeconds = 20;
constexpr double NarrationSeconds = 3;
constexpr int LastDayNumber = 3;

const ScenarioBook::Scenario& BookOf(const Room& room) {
    return ScenarioBook::Of(room.Plan().record.SenarioIndex);
}

Team TeamOf(const QString& side) {
    return side == u"Deraz" ? Team::Deraz : side == u"Independent" ? Team::Alone : Team::City;
}

} // namespace

std::unique_ptr<RoomGame> SimulatedScenario::Make(Room& room, const SimulatedGames& rigging) {
    const QList<int>& counts = BookOf(room).PlayerCounts;
    while (room.FreeSeatCount() > 0 && room.PlayerSeats().size() < counts.first())
        room.SeatSimulated();
    return counts.contains(int(room.PlayerSeats().size())) ? std::make_unique<SimulatedScenario>(room, rigging)
                                                           : nullptr;
}

SimulatedScenario::SimulatedScenario(Room& room, const SimulatedGames& rigging)
    : m_room(room), m_scenario(room.Record().SenarioIndex), m_wishedRoles(rigging.roles),
      m_cast(rigging.seed.value_or(QRandomGenerator::global()->generate())) {
    QObject::connect(&m_steering, &Steering::timeChanged, &m_steering, [this] { m_views.Send(); });
}

QMap<int, int> SimulatedScenario::DealRoles() {
    const QList<InteractionRoleDescriptor>& known = *BookOf(m_room).Roles;
    const QList<int> seats = m_room.PlayerSeats();
    QList<int> deck;
    for (int index = 0; index < seats.size(); ++index)
        deck.append(index + 1 < known.size() ? known[index + 1].Id : RoleBook::PlainCitizen);
    m_cast.Shuffle(deck);
    for (qsizetype index = 0; index < seats.size(); ++index) {
        const auto wished = m_wishedRoles.constFind(m_room.MemberAt(seats[index])->user.Username);
        if (const qsizetype place = wished != m_wishedRoles.constEnd() ? deck.indexOf(*wished) : -1; place >= 0)
            deck.swapItemsAt(index, place);
    }

    QMap<int, int> roles;
    for (qsizetype index = 0; index < seats.size(); ++index) {
        const Room::Member& member = *m_room.MemberAt(seats[index]);
        const auto role = std::ranges::find(known, deck[index], &InteractionRoleDescriptor::Id);
        roles[seats[index]] = role->Id;
        m_cast.Add({.seat = seats[index],
                    .name = member.user.DisplayName,
                    .isPerson = !member.IsSimulated(),
                    .role = role->Id,
                    .team = TeamOf(role->Side)});
    }
    return roles;
}

Routine SimulatedScenario::Play() {
    m_table.Day = 1;
    m_table.Details = Json::object();
    Enter(1, Talk, "Day", Music::Reveal);
    co_await Wait(RevealSeconds);
    Enter(1, Talk, "Day", Music::Silence);
    co_await Narrate("بازی آغاز شد. روز معارفه است.", {Line::Beginning});
    co_await HearAll(Speech::Introduction);
    while (!m_cast.Winner() && m_table.Day < LastDayNumber) {
        co_await PlayNight();
        m_cast.sparesPeople = m_table.Day < LastDayNumber;
        if (!m_cast.Winner())
            co_await PlayDay();
    }
    Finish();
}

Routine SimulatedScenario::Wait(double seconds, std::function<bool()> isDone, State news) {
    m_steering.StartClock(seconds);
    m_views.Send(Everybody, news);
    co_await m_steering.Wait(std::move(isDone), [this] {
        if (const bool isPaused = m_steering.IsPaused(); std::exchange(m_table.Paused, isPaused) != isPaused)
            m_views.Send();
        m_views.SendChanges();
    });
}

Routine SimulatedScenario::Narrate(QString text, QList<Line> spoken) {
    m_views.Note(Everybody, "information", "راوی", text);
    InteractionPresentationMessage message{.Body = text, .DurationMs = int(NarrationSeconds * 1000)};
    for (const Line line : spoken)
        message.Voices.append(QString::number(int(line)));
    co_await Wait(NarrationSeconds, {}, {.Presentation = message});
}

void SimulatedScenario::Enter(int cycle, int section, const QString& phase, Music music) {
    m_steering.Enter(m_table.Day, cycle == 1 ? "Day" : "Night", phase);
    m_table.Cycle = cycle;
    m_table.Section = section;
    m_table.Phase = phase;
    m_table.Step.clear();
    m_table.Turn = Seats::None;
    m_table.SoundEffect = int(music);
    m_table.ReactionsAllowed = cycle == 1;
    m_table.Ui = InteractionDayUi();
    m_speakers.Give({}, false);
    m_views.WithdrawWindow();
}

void SimulatedScenario::Finish() {
    const Team winner = WinnerAtLast();
    Enter(1, Talk, "End", Music::Finale);
    m_table.Finished = true;
    m_views.EndDay();
    const auto [name, text, line] = winner == Team::City ? std::tuple("City", "شهروندان برنده شدند!", Line::CityWon)
                                    : winner == Team::Deraz
                                        ? std::tuple("Deraz", "گروه دراز برنده شد!", Line::DerazWon)
                                        : std::tuple("Independent", "بازیکن مستقل برنده شد!", Line::LonerWon);
    m_views.Note(Everybody, "information", "راوی", text);
    m_views.Finish({.Winner = name,
                    .WinnerId = int(winner),
                    .Winners = SeatsOf(m_cast.All([&](const Player& player) { return player.team == winner; })),
                    .Roles = FinalRoles(),
                    .Works = m_works});
    const InteractionPresentationMessage ending{
        .Body = text, .DurationMs = int(NarrationSeconds * 1000), .Voices = {QString::number(int(line))}};
    const InteractionPresentationMessage thanks{.Body = "خسته نباشید!", .DurationMs = int(NarrationSeconds * 1000)};
    m_steering.StartClock(0);
    m_steering.Finish();
    m_views.Send(Everybody, {.PresentationSequence = {{{0, ending}, {int(NarrationSeconds * 1000), thanks}}}});
    m_room.TellAll(MessageGame::Create(MessageGameType::Award, ToWireJson(PayOut(m_room, m_cast, winner))));
    m_room.FinishGame();
}

/// Who has the upper hand when the last day is over.
Team SimulatedScenario::WinnerAtLast() {
    if (const std::optional<Team> winner = m_cast.Winner())
        return *winner;
    if (!m_cast.Living([](const Player& player) { return player.team == Team::Alone; }).isEmpty())
        return Team::Alone;
    return 3 * m_cast.Living(&Player::IsDeraz).size() >= m_cast.Living().size() ? Team::Deraz : Team::City;
}

QList<InteractionFinalRole> SimulatedScenario::FinalRoles() {
    QList<InteractionFinalRole> roles;
    for (const Player* player : m_cast.All())
        roles.append({player->seat, player->role, SideOf(*player)});
    return roles;
}

QString SimulatedScenario::SideOf(const Player& player) {
    return player.team == Team::City ? "City" : player.team == Team::Deraz ? "Deraz" : "Independent";
}

QList<int> SimulatedScenario::SeatsOf(const Players& players) const {
    QList<int> seats;
    for (const Player* player : players)
        seats.append(player->seat);
    return seats;
}

void SimulatedScenario::OnCommand(int seat, MessageGameType type, const QStringList& Params) {
    if (type == MessageGameType::InteractionReply)
        return m_views.OnReply(seat, Params.value(0));
    // What the speaker thinks of others is still told by the older commands.
    Player* target = m_cast.At(ParseInteger(Params.value(0)).value_or(Seats::None));
    const bool accuses = type == MessageGameType::Hate;
    if (!target || !m_turn.speaker || m_turn.speaker->seat != seat || (!accuses && type != MessageGameType::Support))
        return;
    Judge(*target, accuses, 3);
    m_room.TellAll(MessageGame::Create(type, target->seat));
}

void SimulatedScenario::OnRemoved(int seat) {
    if (Player* player = m_cast.At(seat); player && player->isAlive)
        SetAlive(*player, false);
    m_turn.isOver |= m_turn.speaker && m_turn.speaker->seat == seat;
}

void SimulatedScenario::Command(const ScenarioViews::Reply& command) {
    if (command.OfferId == ControlCommand::Skip)
        m_steering.EndTurn();
    else if (command.OfferId == ControlCommand::Pause)
        m_steering.SetPaused(command.Choice == u"yes");
    else
        SetAlive(*m_cast.At(*command.Target), command.OfferId == ControlCommand::Restore);
}

void SimulatedScenario::SetAlive(Player& player, bool isAlive) {
    player.isAlive = isAlive;
    if (!isAlive)
        m_views.Bury(player.seat);
    m_views.Send();
}

bool SimulatedScenario::IsPresent(const Player& player) const {
    const Room::Member* member = m_room.MemberAt(player.seat);
    return member && member->peer;
}

void SimulatedScenario::Record(const Player& actor, const Offer& offer, const Decision& decision) {
    Json action{{"Ability", offer.AbilityId}, {"Actor", actor.seat}};
    if (decision.Target)
        action["Target"] = *decision.Target;
    if (decision.Origin)
        action["Other"] = *decision.Origin;
    m_views.DetailsOf(actor.seat)["Actions"].push_back(action);
    m_views.Note(actor.seat, "action", offer.Header, "انتخاب شما ثبت شد.");
    m_works.append({actor.seat, offer.AbilityId, decision.Target.value_or(actor.seat)});
    emit m_room.done({GameDeed::Kind::Ability, actor.seat, m_works.last().Target, offer.AbilityId});
}

} // namespace Dravelin::Local
