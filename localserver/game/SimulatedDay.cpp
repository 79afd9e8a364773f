#include "localserver/game/SimulatedGame.h"
#include "localserver/rooms/Room.h"
#include "protocol/rooms/ServerTables.h"

namespace Dravelin::Local {
namespace {

constexpr double GreetingSeconds = 2.5;
/// Of simulated players: long enough for their recorded lines.
constexpr double IntroductionSeconds = 3.5;
constexpr double SimulatedTurnSeconds = 4;
constexpr double BallotSeconds = 4;
constexpr double TieSeconds = 6;
constexpr double RoleNoticeSeconds = 5;
constexpr qsizetype MostAccused = 3;
constexpr qsizetype LastDayPlayers = 3;
/// From this day on the most votes are enough, so that every game ends.
constexpr int FirstDayOfPlurality = 4;

/// The states of the speaker's tokens.
enum TalkTokens { NoTokens = -1, WithChallenge = 1, WithoutChallenge = 2 };

} // namespace

Routine SimulatedGame::PlayIntroduction() {
    m_announcer.Play(Announcer::Music::Silence);
    co_await Announce("بازی شروع شد. روز معارفه است.", Line::Introduction);
    for (Player* player : m_cast.Living())
        co_await Speak(player, Speech::Introduction);
}

Routine SimulatedGame::PlayDay() {
    m_challengers.clear();
    Players speakers = m_cast.Living();
    std::ranges::rotate(speakers, speakers.begin() + m_announcer.Day() % speakers.size());
    if (speakers.size() <= LastDayPlayers) {
        m_announcer.Enter(Section::LastDay);
        co_await Announce("روز آخر بازی است.", Line::LastDay);
    }
    for (Player* speaker : speakers) {
        co_await PlayTurn(speaker);
        if (m_cast.Winner() || m_steering.IsPhaseOver())
            co_return;
    }
    co_await PlayVote();
    for (Player* player : m_cast.All())
        player->suspicion /= 2;
}

Routine SimulatedGame::PlayTurn(Player* speaker) {
    co_await Speak(speaker, Speech::Turn);
    const Turn turn = std::exchange(m_turn, {});
    const std::optional<Type> gun = std::exchange(speaker->dayShot, {});
    if (turn.shot && gun) {
        const bool isReal = gun == Type::FireRoozReal;
        speaker->works.append({*gun, turn.shot->seat, isReal});
        if (isReal)
            SetAlive(*turn.shot, false);
        co_await Announce(QString(isReal ? "%1 به %2 شلیک کرد!" : "%1 به %2 شلیک کرد، اما تیر مشقی بود.")
                              .arg(speaker->name, turn.shot->name));
    }
    if (turn.challenger && !m_cast.Winner())
        co_await Speak(turn.challenger, Speech::Challenge);
}

Routine SimulatedGame::Speak(Player* speaker, Speech speech) {
    m_turn = {.takesChallenges = speech == Speech::Turn};
    if (!speaker->isAlive || (speaker->isPerson && !IsPresent(*speaker)) || m_steering.IsPhaseOver())
        co_return;
    // Simulated players follow each other too fast for a moderator to decide about each.
    if (speaker->isPerson)
        m_steering.OpenWindow();
    if (m_steering.IsSkipping())
        co_return;
    if (speech == Speech::Defence)
        emit m_room.done({GameDeed::Kind::Defence, speaker->seat});
    m_announcer.GiveFloor(speaker->seat);
    if (speaker->isPerson)
        co_await ListenToPerson(speaker, speech);
    else
        co_await ListenToSimulated(speaker, speech);
    m_turn.takesChallenges = false;
    m_announcer.Retract(Type::WantChalenge);
    m_announcer.GiveFloor(Seats::None);
}

Routine SimulatedGame::ListenToPerson(Player* speaker, Speech speech) {
    const int seat = speaker->seat;
    const bool isArmed = speech == Speech::Turn && speaker->dayShot;
    m_announcer.Post(seat, Type::DayChalenge, int(m_turn.takesChallenges ? WithChallenge : WithoutChallenge));
    if (isArmed)
        m_announcer.Post(seat, Type::TakeAction, ToWireJson(QList{ActionList{.action = *speaker->dayShot}}));

    const auto isOver = [this] { return m_turn.isOver; };
    co_await Wait(GreetingSeconds, isOver);
    AskForChallengeSimulated();
    ReactAtRandom(m_room, m_cast, speaker->seat);
    co_await WaitByClock(SecondsFor(speech, m_room.Plan().clocks), isOver);

    m_announcer.Retract(Type::DayChalenge);
    m_announcer.Retract(Type::TakeAction);
    m_announcer.Tell(seat, Type::DayChalenge, int(NoTokens));
    if (isArmed)
        m_announcer.Tell(seat, Type::ClearActionPanelDay);
    m_steering.OpenWindow();
}

Routine SimulatedGame::ListenToSimulated(Player* speaker, Speech speech) {
    const Remark remark = RemarkOf(*speaker, speech, m_cast);
    if (remark.subject)
        Judge(*remark.subject, remark.accuses);
    if (remark.accuses && speech == Speech::Turn && speaker->dayShot)
        m_turn.shot = remark.subject;
    emit m_room.said(speaker->seat, remark.Spoken());

    const double seconds = speech == Speech::Introduction ? IntroductionSeconds : SimulatedTurnSeconds;
    const auto isOver = [this] { return m_turn.isOver; };
    m_announcer.Say("«" + remark.Written() + "»", seconds);
    co_await WaitByClock(seconds, [&] { return isOver() || m_steering.SecondsLeft() <= seconds / 2; });
    ReactAtRandom(m_room, m_cast, speaker->seat);
    if (m_cast.Chance(0.12))
        AskForChallengeSimulated();
    co_await KeepWaiting(isOver);

    if (!m_turn.askers.isEmpty()) {
        GrantChallenge(**std::ranges::max_element(m_turn.askers, {}, &Player::isPerson));
        co_await Wait(1);
    }
}

Routine SimulatedGame::PlayVote() {
    Players accused = m_cast.Living();
    m_cast.Shuffle(accused);
    std::ranges::sort(accused, std::greater(), &Player::suspicion);
    accused = accused.mid(0, MostAccused);

    m_announcer.Enter(Section::Vote);
    m_announcer.Play(Announcer::Music::Vote);
    co_await Announce("رأی‌گیری درباره‌ی مشکوک‌ترین‌ها آغاز می‌شود.",
                      Line::Vote);
    co_await VoteOn(&accused, false);
    if (!accused.isEmpty()) {
        co_await Announce("نوبت دفاع است.", Line::Defence);
        for (Player* player : accused)
            co_await Speak(player, Speech::Defence);
        co_await Announce("رأی‌گیری برای خروج آغاز می‌شود.", Line::Vote);
        co_await VoteOn(&accused, true);
    }
    if (accused.size() > 1)
        co_await BreakTie(&accused);

    m_announcer.Play(Announcer::Music::Silence);
    if (accused.isEmpty())
        co_await Announce("کسی رأی کافی نیاورد.", Line::NobodyVotedOut);
    else
        co_await Dismiss(accused.first());
}

Routine SimulatedGame::VoteOn(Players* accused, bool isFinal) {
    const int living = int(m_cast.Living().size());
    const bool isPlurality = m_announcer.Day() >= FirstDayOfPlurality || living <= LastDayPlayers;
    const int needed = isPlurality ? 1 : isFinal ? Tables::MinVoteForDead(living) : Tables::MinVoteForDefence(living);

    QMap<const Player*, int> votes;
    int most = 0;
    for (Player* player : *accused) {
        m_ballot = Ballot{.isFinal = isFinal, .needed = needed};
        co_await CollectHands(player);
        votes[player] = int(std::exchange(m_ballot, {})->hands.size());
        most = std::max(most, votes[player]);
    }
    co_await Wait(1);
    m_announcer.Retract(Type::VoteCount);
    m_announcer.Tell(Everybody, Type::ShowVoteCount, false, "[]");

    if (m_steering.IsSkipping())
        accused->clear();
    const int enough = isPlurality ? most : isFinal ? std::max(most, needed) : needed;
    accused->removeIf([&](const Player* player) { return votes[player] < enough; });
}

Routine SimulatedGame::CollectHands(Player* accused) {
    const Players voters = m_cast.Living([&](const Player& voter) { return &voter != accused; });
    m_announcer.GiveFloor(accused->seat);
    m_announcer.Say(QString("چه کسی به %1 رأی می‌دهد؟").arg(accused->name), BallotSeconds);
    m_announcer.Post(Everybody, Type::VoteCount, accused->seat, 0, m_ballot->isFinal, false);
    for (const Player* player : m_cast.Living(&Player::isPerson))
        m_announcer.Post(player->seat, Type::ShowButtonVote);
    m_steering.StartClock(BallotSeconds);
    for (qsizetype index = 0; index < voters.size(); ++index) {
        const double left = BallotSeconds * double(voters.size() - 1 - index) / double(voters.size());
        co_await KeepWaiting([&] { return m_steering.SecondsLeft() <= left; });
        const Player& voter = *voters[index];
        if (!voter.isPerson && !m_steering.IsSkipping() && m_steering.MayVote(voter.seat) &&
            m_cast.WouldVote(voter, *accused, m_ballot->isFinal ? 0.4 : 0.2))
            RaiseHand(voter);
    }
    m_announcer.Retract(Type::ShowButtonVote);
    m_announcer.Tell(Everybody, Type::ClearActionPanel);
    m_announcer.GiveFloor(Seats::None);
}

Routine SimulatedGame::BreakTie(Players* tied) {
    m_cast.Shuffle(*tied);
    tied->resize(2);
    m_arbitersChoice = nullptr;
    m_arbiter =
        m_cast.Living([&](const Player& player) { return IsPresent(player) && !tied->contains(&player); }).value(0);
    if (m_arbiter) {
        m_announcer.Tell(m_arbiter->seat, Type::VoteNotComplete, tied->first()->seat, tied->last()->seat);
        co_await WaitByClock(TieSeconds, [this] { return !m_arbiter; });
        m_arbiter = nullptr;
    }
    *tied = {tied->contains(m_arbitersChoice) ? m_arbitersChoice : tied->first()};
}

Routine SimulatedGame::Dismiss(Player* player) {
    co_await Announce(QString("با رأی شهر، %1 از بازی بیرون می‌رود.").arg(player->name),
                      Line::VotedOut);
    m_announcer.Say("کلام آخر", GreetingSeconds, Line::LastWord);
    co_await Speak(player, Speech::LastWord);
    SetAlive(*player, false);
    m_announcer.Tell(Everybody, Type::EfshaRole, player->seat, player->role);
    co_await Wait(RoleNoticeSeconds);
}

void SimulatedGame::OnDayCommand(Player& player, MessageGameType type, const QStringList& Params) {
    const auto livingAt = [&](int index) {
        Player* named = m_cast.At(ParseInteger(Params.value(index)).value_or(Seats::None));
        return named && named->isAlive ? named : nullptr;
    };
    Player* target = livingAt(type == Type::Chalenge ? 1 : 0);
    const bool hasFloor = m_announcer.Floor() == player.seat && !m_ballot;

    if (type == Type::WantChalenge) {
        AskForChallenge(player);
    } else if (type == Type::Report) {
        m_announcer.Confide(player.seat, "گزارش", "گزارش شما به راوی رسید.", GreetingSeconds);
    } else if (type == Type::Skip) {
        m_turn.isOver |= hasFloor;
    } else if (!target) {
        return;
    } else if (type == Type::Vote && m_ballot && target->seat == m_announcer.Floor() && target != &player &&
               m_steering.MayVote(player.seat)) {
        m_announcer.Retract(Type::ShowButtonVote, player.seat);
        RaiseHand(player);
    } else if (type == Type::VoteIs && m_arbiter == &player) {
        m_arbitersChoice = target;
        m_arbiter = nullptr;
    } else if (hasFloor && (type == Type::Hate || type == Type::Support)) {
        Judge(*target, type == Type::Hate);
    } else if (hasFloor && type == Type::Chalenge && m_turn.askers.contains(target)) {
        GrantChallenge(*target);
    } else if (hasFloor && type == player.dayShot && m_steering.MayUseAbilities(player.seat)) {
        m_turn.shot = target;
        m_turn.isOver = true;
    }
}

void SimulatedGame::Judge(Player& target, bool accuses) {
    // The table listens to people more than to its own kind.
    const int weight = m_cast.At(m_announcer.Floor())->isPerson ? 3 : 1;
    if (!m_turn.judged.contains(target.seat))
        target.suspicion += accuses ? weight : -weight;
    m_turn.judged.insert(target.seat);
    emit m_room.done({accuses ? GameDeed::Kind::Hate : GameDeed::Kind::Support, m_announcer.Floor(), target.seat});
    m_announcer.Tell(Everybody, accuses ? Type::Hate : Type::Support, target.seat);
}

void SimulatedGame::AskForChallenge(Player& asker) {
    if (!m_turn.takesChallenges || asker.seat == m_announcer.Floor() || m_challengers.contains(asker.seat) ||
        m_turn.askers.contains(&asker))
        return;
    m_turn.askers.append(&asker);
    m_announcer.Post(Everybody, Type::WantChalenge, m_announcer.Floor(), asker.seat);
}

void SimulatedGame::AskForChallengeSimulated() {
    if (const Players simulated = m_cast.Living(std::not_fn(&Player::isPerson)); !simulated.isEmpty())
        AskForChallenge(*m_cast.AnyOf(simulated));
}

void SimulatedGame::GrantChallenge(Player& asker) {
    m_turn.challenger = &asker;
    m_turn.takesChallenges = false;
    m_turn.askers.clear();
    m_challengers.insert(asker.seat);
    emit m_room.done({GameDeed::Kind::Challenge, m_announcer.Floor(), asker.seat});
    m_announcer.Retract(Type::WantChalenge);
    m_announcer.Tell(Everybody, Type::Chalenge, m_announcer.Floor(), asker.seat);
}

void SimulatedGame::RaiseHand(const Player& voter) {
    if (m_ballot->hands.contains(voter.seat))
        return;
    m_ballot->hands.insert(voter.seat);
    emit m_room.done(
        {m_ballot->isFinal ? GameDeed::Kind::ExitVote : GameDeed::Kind::DefenceVote, voter.seat, m_announcer.Floor()});
    const int count = int(m_ballot->hands.size());
    m_announcer.Tell(Everybody, Type::HandUp, voter.seat);
    m_announcer.Post(Everybody, Type::VoteCount, m_announcer.Floor(), count, m_ballot->isFinal,
                     count >= m_ballot->needed);
}

} // namespace Dravelin::Local
