#include "localserver/game/SimulatedGame.h"
#include "localserver/rooms/Room.h"

namespace Dravelin::Local {
namespace {

using RoleBook::Effect;
using RoleBook::Power;
using RoleBook::Team;

constexpr double ShortestWakeSeconds = 4;
/// For what the last call sends to arrive.
constexpr double LastCallSeconds = 1;
constexpr double AnswerSeconds = 4;
constexpr double InquirySeconds = 2;
constexpr double InquiryResultSeconds = 5;
/// What a simulated player's discovery does to the table's opinion.
constexpr int Unmasked = 4;

} // namespace

Routine SimulatedGame::PlayNight() {
    m_announcer.Enter(Section::Dusk);
    m_announcer.Play(Announcer::Music::Night);
    co_await Announce("شب می‌شود. همه بخوابند.", Line::Dusk);

    ShowTeam(true);
    co_await Wake(Section::DerazTeam, m_cast.Living(&Player::IsDeraz));
    ShowTeam(false);
    co_await Wake(Section::CitizenTeam, m_cast.Living(std::not_fn(&Player::IsDeraz)));
    NightDeeds::Outcome outcome = m_deeds.Settle();
    for (Player* player : m_steering.TakeDue()) {
        if (!outcome.killed.contains(player))
            outcome.killed.append(player);
    }
    co_await PlayDawn(outcome);
}

void SimulatedGame::ShowTeam(bool isShown) {
    const Players team = m_cast.Living(&Player::IsDeraz);
    for (const Player* player : team) {
        for (const Player* mate : team)
            m_announcer.Post(player->seat, Type::ShowRole, isShown, mate->seat, mate->role);
    }
    if (!isShown)
        m_announcer.Retract(Type::ShowRole);
}

Routine SimulatedGame::Wake(Section section, Players players) {
    if (m_steering.IsPhaseOver())
        co_return;
    const bool isDeraz = section == Section::DerazTeam;
    m_announcer.Enter(section);
    m_announcer.Say(isDeraz ? "گروه دراز بیدار شود." : "شهروندان بیدار شوند.", ShortestWakeSeconds,
                    isDeraz ? Line::DerazWake : Line::CitizensWake);
    if (const auto mate = std::ranges::find_if(players, std::not_fn(&Player::isPerson));
        isDeraz && mate != players.end())
        emit m_room.said((*mate)->seat, "امشب چه کسی را بزنیم؟");

    for (const Player* player : players)
        m_unused[player->seat] = player->powers;
    if (isDeraz && !players.isEmpty()) {
        const Player* shooter =
            *std::ranges::max_element(players, {}, [&](Player* player) { return IsPresent(*player); });
        m_unused[shooter->seat].prepend(RoleBook::TeamShot);
    }
    for (Player* player : players) {
        m_unused[player->seat].removeIf([&](const Power& power) {
            return m_cast.All([&](const Player& other) { return NightDeeds::MayTarget(*player, power, other); })
                .isEmpty();
        });
        if (player->isPerson)
            OfferPowers(*player);
        else
            UsePowersSimulated(*player);
    }

    const TalkTime& clocks = m_room.Plan().clocks;
    const auto hasActed = [this] { return std::ranges::all_of(m_unused, &QList<Power>::isEmpty); };
    co_await WaitByClock((isDeraz ? clocks.timeNightDeraz : clocks.timeNightCity) / 1000.0, hasActed);
    m_announcer.Tell(Everybody, Type::SendYourAction);
    co_await Wait(LastCallSeconds, hasActed);
    m_unused.clear();
    m_announcer.Tell(Everybody, Type::ClearActionPanel);
    co_await Wait(ShortestWakeSeconds);
}

void SimulatedGame::OfferPowers(const Player& player) {
    QList<ActionList> offers;
    for (const Power& power : m_unused.value(player.seat)) {
        ActionList offer{.action = power.action};
        for (const Player* other : m_cast.Living()) {
            if (!NightDeeds::MayTarget(player, power, *other))
                offer.limits.append({ActionLimit::LimitType::LimitByRoleID, QString::number(other->seat)});
        }
        offers.append(offer);
    }
    if (!offers.isEmpty())
        m_announcer.Tell(player.seat, Type::TakeAction, ToWireJson(offers));
}

void SimulatedGame::UsePower(Player& player, MessageGameType type, Player& target, int guessedRole) {
    QList<Power>& unused = m_unused[player.seat];
    const auto found = std::ranges::find(unused, type, &Power::action);
    if (found == unused.end() || !NightDeeds::MayTarget(player, *found, target))
        return;
    const Power power = unused.takeAt(found - unused.begin());
    m_deeds.Add({&player, power, &target, guessedRole});
    // The client empties its tray after a guess.
    if (power.effect == Effect::Guess)
        unused.clear();

    if (power.effect == Effect::Inquire && m_deeds.IsBlocked(player)) {
        m_announcer.Confide(player.seat, "پاسخ استعلام", "امشب توانایی شما را گرفته‌اند.",
                            AnswerSeconds);
    } else if (power.effect == Effect::Inquire) {
        const QString answer = target.IsDeraz() ? "%1 از گروه دراز است!" : "%1 از گروه دراز نیست.";
        m_announcer.Confide(player.seat, "پاسخ استعلام", answer.arg(target.name), AnswerSeconds);
        target.suspicion += !player.isPerson && target.IsDeraz() ? Unmasked : 0;
    } else if (power.action == Type::FireDeraz) {
        for (const Player* mate : m_cast.Living(&Player::IsDeraz))
            m_announcer.Tell(mate->seat, Type::LoopBackGameAction, "شلیک به " + target.name, target.seat, true);
    }
}

void SimulatedGame::UsePowersSimulated(Player& player) {
    for (const Power& power : QList(m_unused[player.seat])) {
        if (!m_steering.MayUseAbilities(player.seat))
            break;
        const bool isKind =
            power.effect == Effect::Rescue || power.effect == Effect::Arm || power.effect == Effect::Revive;
        const Players possible =
            m_cast.All([&](const Player& other) { return NightDeeds::MayTarget(player, power, other); });
        Player* target = isKind ? m_cast.AnyOf(possible) : m_cast.SuspectOf(player);
        if (target && (!power.onceOnly || m_cast.Chance(0.4)))
            UsePower(player, power.action, *target, m_cast.AnyOf(m_cast.All())->role);
    }
    m_unused.remove(player.seat);
}

Routine SimulatedGame::PlayDawn(NightDeeds::Outcome outcome) {
    m_announcer.BeginDay();
    m_announcer.Play(Announcer::Music::Silence);
    co_await Announce("روز می‌شود. همه بیدار شوند.", Line::Dawn);

    QStringList names;
    for (Player* player : outcome.killed) {
        SetAlive(*player, false);
        names.append(player->name);
    }
    if (names.isEmpty())
        co_await Announce("دیشب کسی از بازی بیرون نرفت.", Line::NobodyDied);
    else if (names.size() == 1)
        co_await Announce(QString("دیشب %1 از بازی بیرون رفت.").arg(names.first()), Line::SomebodyDied);
    else
        co_await Announce(QString("دیشب %1 از بازی بیرون رفتند.").arg(names.join(" و ")));

    for (Player* player : outcome.revived) {
        player->isAlive = true;
        m_announcer.Tell(Everybody, Type::ConstantinLivePlayer, player->seat);
        m_announcer.TellOfReactions();
        co_await Wait(InquiryResultSeconds);
    }

    if (m_announcer.Day() % 2 == 1 && !m_cast.Winner()) {
        const auto dead = [this](Team team) {
            return int(m_cast.All([&](const Player& player) { return !player.isAlive && player.team == team; }).size());
        };
        m_announcer.Tell(Everybody, Type::InquiryNeeded, m_announcer.Day(), qRound(InquirySeconds * 1000));
        co_await Wait(InquirySeconds);
        m_announcer.TellDeaths(dead(Team::City), dead(Team::Deraz), dead(Team::Alone), InquiryResultSeconds);
        co_await Wait(InquiryResultSeconds);
    }
}

} // namespace Dravelin::Local
