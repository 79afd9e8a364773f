#include "localserver/scenarios/game/SimulatedScenario.h"

#include "localserver/scenarios/settings/RoomSettings.h"
#include "protocol/rooms/ServerTables.h"

namespace Dravelin::Local {
namespace {

using namespace NewScenariosClient;
using namespace std::literals;

/// Of simulated players: long enough for their recorded lines.
constexpr double SimulatedSeconds = 3.5;
constexpr double BallotSeconds = 5;
constexpr double DangSeconds = 10;
constexpr double ProposalSeconds = 30;
constexpr double NoticeSeconds = 4;
constexpr qsizetype MostAccused = 2;

constexpr auto Skip = "day.skip";
constexpr auto RequestChallenge = "day.challenge.request";
constexpr auto GiveChallenge = "day.challenge.grant";
constexpr auto JoinDefence = "day.guest.volunteer";
constexpr auto Report = "day.report.open";
constexpr auto Dang = "day.dang";

struct ProposalPart {
    const char* ability;
    const char* header;
    /// Of the draft.
    const char* member;
};
constexpr ProposalPart ProposalParts[] = {
    {"zive.proposal-first", "مدافع اول", "First"},
    {"zive.proposal-second", "مدافع دوم", "Second"},
    {"zive.proposal-origin", "آغازکننده رأی", "Origin"},
    {"zive.proposal-direction", "جهت رأی‌گیری", "Clockwise"},
};

} // namespace

Routine SimulatedScenario::PlayDay() {
    m_challengers.clear();
    OfferDayAbilities();
    if (m_table.Day >= 3)
        co_await PlayChaos();
    else
        co_await HearAll(Speech::Turn);
    if (m_cast.Winner() || m_steering.IsPhaseOver())
        co_return;
    co_await PlayDang();
    if (m_scenario == GameMode::Zive && !m_steering.IsPhaseOver())
        co_await PlayProposals();
    if (!m_steering.IsPhaseOver())
        co_await PlayVote();
}

void SimulatedScenario::OfferDayAbilities() {
    for (Player* player : m_cast.Living()) {
        const QList<int> others = SeatsOf(m_cast.Living([&](const Player& other) { return &other != player; }));
        if (player->role != RoleBook::PlainCitizen) {
            Offer shot = AbilityBook::OfferOf(m_scenario, Ability::DayShot);
            shot.AllowedTargets = others;
            m_views.Ask(player->seat, shot, [this, player, shot](const Decision& decision) {
                Record(*player, shot, decision);
                Shoot(*player, *m_cast.At(*decision.Target));
            });
        }
        if (!RoomSettings::Of(m_room).Rule("rules.playerReports"))
            continue;
        m_views.Ask(player->seat,
                    {.AbilityId = Report,
                     .Header = "گزارش بازیکن",
                     .Text = "روی بازیکنی رها کنید که گزارش می‌کنید.",
                     .Trigger = OfferTrigger::Drop,
                     .ImageLayers = {28},
                     .Mode = OfferMode::Player,
                     .AllowedTargets = others,
                     .Lifetime = "day"},
                    [this, player](const Decision& decision) {
                        m_views.DetailsOf(player->seat)["Report"] = {{"Target", *decision.Target}};
                        m_views.Send(player->seat,
                                     {.Notice = InteractionNotice{.Category = "report",
                                                                  .Header = "گزارش بازیکن",
                                                                  .Body = "گزارش شما به راوی رسید.",
                                                                  .DurationMs = int(NoticeSeconds * 1000)}});
                    });
    }
}

void SimulatedScenario::Shoot(Player& shooter, Player& target) {
    const bool isReal = target.IsDeraz();
    const QString text =
        QString(isReal ? "%1 به %2 شلیک کرد!" : "%1 به %2 شلیک کرد، اما تیر مشقی بود.").arg(shooter.name, target.name);
    m_table.Details["Gun"] = {{"Actor", shooter.seat}, {"Target", target.seat}, {"Real", isReal}};
    m_views.Note(Everybody, "action", "شلیک", text);
    const InteractionPresentationMessage news{
        .Body = text, .Header = "شلیک", .Position = 1, .DurationMs = int(NoticeSeconds * 1000)};
    m_views.Send(Everybody, {.Presentation = news, .OneShot = InteractionOneShot()});
    if (isReal)
        SetAlive(target, false);
}

Routine SimulatedScenario::HearAll(Speech speech) {
    Players speakers = m_cast.Living();
    std::ranges::rotate(speakers, speakers.begin() + m_table.Day % speakers.size());
    m_table.Ui->OrderId = QString("order-%1").arg(m_table.Day);
    m_table.Ui->OrderedSeats = SeatsOf(speakers);
    for (Player* speaker : speakers) {
        co_await Speak(speaker, speech);
        if (m_turn.challenger)
            co_await Speak(m_turn.challenger, Speech::Challenge);
        if (m_cast.Winner())
            co_return;
    }
}

Routine SimulatedScenario::Speak(Player* speaker, Speech speech) {
    m_turn = {.speaker = speaker, .takesChallenges = speech == Speech::Turn};
    if (!speaker->isAlive || (speaker->isPerson && !IsPresent(*speaker)) || m_steering.IsPhaseOver())
        co_return;
    if (speech == Speech::Defence)
        emit m_room.done({GameDeed::Kind::Defence, speaker->seat});
    m_table.Turn = speaker->seat;
    m_table.Step = "Speech";
    if (speech == Speech::Challenge) {
        m_table.Ui->ChallengeSpeaker = speaker->seat;
    } else {
        m_table.Ui->ChallengeSpeaker.reset();
        m_table.Ui->ChallengeRecipient.reset();
    }
    m_speakers.Give({speaker->seat}, false);
    m_views.OpenWindow();
    OfferTurn(*speaker);
    if (speech == Speech::Defence)
        InviteGuests(*speaker);

    const auto isOver = [this] { return m_turn.isOver || !m_turn.speaker->isAlive; };
    const Line line = speech == Speech::Challenge ? Line::Challenge : Line::Turn;
    InteractionPresentationMessage call{
        .Body = QString("نوبت صحبت با %1").arg(speaker->name),
        .DurationMs = int(SimulatedSeconds * 1000),
        .Voices = {QString::number(int(line)), QString::number(int(SeatLine(*speaker)))}};
    double seconds = SecondsFor(speech, m_room.Plan().clocks);
    if (!speaker->isPerson) {
        const Remark remark = RemarkOf(*speaker, speech, m_cast);
        if (remark.subject)
            Judge(*remark.subject, remark.accuses, 1);
        emit m_room.said(speaker->seat, remark.Spoken());
        call.Body = "«" + remark.Written() + "»";
        call.Voices.clear();
        seconds = SimulatedSeconds;
    } else if (const Players simulated = m_cast.Living(std::not_fn(&Player::isPerson));
               m_turn.takesChallenges && !simulated.isEmpty()) {
        AskForChallenge(*m_cast.AnyOf(simulated));
    }
    ReactAtRandom(m_room, m_cast, speaker->seat);
    co_await Wait(seconds, isOver, {.Presentation = call});
    if (const QList<int> askers = m_table.Ui->ChallengeRequesters; !speaker->isPerson && !askers.isEmpty())
        GrantChallenge(*m_cast.At(askers.first()));

    m_turn.speaker = nullptr;
    m_turn.takesChallenges = false;
    m_table.Ui->ChallengeRequesters.clear();
    m_table.Step.clear();
    m_table.Turn = Seats::None;
    m_speakers.Give({}, false);
}

void SimulatedScenario::EndTurn() {
    m_turn.isOver = true;
    m_views.Send(Everybody, {.Event = Event{.Kind = "PresentationReset", .Day = m_table.Day}});
}

void SimulatedScenario::OfferTurn(const Player& speaker) {
    m_views.Ask(speaker.seat, {.AbilityId = Skip, .Header = "رد کردن نوبت", .Mode = OfferMode::Action},
                [this](const Decision&) { m_turn.isOver = true; });
    if (!m_turn.takesChallenges)
        return;
    for (Player* listener : m_cast.Living([&](const Player& player) { return &player != &speaker; })) {
        if (m_challengers.contains(listener))
            continue;
        m_views.Ask(listener->seat, {.AbilityId = RequestChallenge, .Header = "چالش", .Mode = OfferMode::Action},
                    [this, listener](const Decision&) { AskForChallenge(*listener); });
    }
}

void SimulatedScenario::InviteGuests(const Player& defender) {
    if (!RoomSettings::Of(m_room).Rule("rules.defenceGuests"))
        return;
    for (Player* listener : m_cast.Living([&](const Player& player) { return &player != &defender; })) {
        m_views.Ask(listener->seat,
                    {.AbilityId = JoinDefence,
                     .Header = "صحبت در دفاعیه",
                     .Mode = OfferMode::Player,
                     .AllowedTargets = {defender.seat}},
                    [this, listener](const Decision&) {
                        m_table.Volunteers.append(listener->seat);
                        m_turn.challenger = m_turn.challenger ? m_turn.challenger : listener;
                        m_views.Send();
                    });
    }
}

void SimulatedScenario::AskForChallenge(Player& asker) {
    QList<int>& askers = m_table.Ui->ChallengeRequesters;
    if (!m_turn.takesChallenges || m_challengers.contains(&asker))
        return;
    askers.append(asker.seat);
    m_views.Ask(m_turn.speaker->seat,
                {.AbilityId = GiveChallenge,
                 .Header = "چالش",
                 .Text = "چالش را به چه کسی می‌دهید؟",
                 .Trigger = OfferTrigger::Drop,
                 .ImageLayers = {29},
                 .Mode = OfferMode::Player,
                 .AllowedTargets = askers},
                [this](const Decision& decision) { GrantChallenge(*m_cast.At(*decision.Target)); });
    m_views.Send(Everybody, {.Event = Event{.Kind = "ChallengeRequested", .Day = m_table.Day, .Actor = asker.seat}});
}

void SimulatedScenario::GrantChallenge(Player& asker) {
    m_turn.challenger = &asker;
    m_challengers.append(&asker);
    emit m_room.done({GameDeed::Kind::Challenge, m_turn.speaker->seat, asker.seat});
    m_turn.takesChallenges = false;
    m_views.Withdraw(RequestChallenge);
    m_table.Ui->ChallengeRecipient = asker.seat;
    m_views.Send(Everybody, {.Event = Event{.Kind = "ChallengeGranted", .Day = m_table.Day, .Target = asker.seat}});
}

void SimulatedScenario::Judge(Player& target, bool accuses, int weight) {
    target.suspicion += accuses ? weight : -weight;
    emit m_room.done({accuses ? GameDeed::Kind::Hate : GameDeed::Kind::Support, m_turn.speaker->seat, target.seat});
}

Routine SimulatedScenario::PlayChaos() {
    Enter(1, LastDay, "Day", Music::Silence);
    const Players living = m_cast.Living();
    const QList<int> seats = SeatsOf(living);
    m_speakers.Give({seats.begin(), seats.end()}, false);
    for (const Player* player : living)
        m_views.Ask(player->seat, {.AbilityId = Skip, .Header = "رد کردن نوبت", .Mode = OfferMode::Action},
                    [](const Decision&) {});
    const auto haveAllSkipped = [this, living] {
        return std::ranges::none_of(
            living, [this](const Player* player) { return IsPresent(*player) && m_views.IsAsked(player->seat); });
    };
    co_await Narrate("روز آخر بازی است. همه با هم صحبت می‌کنند.", {});
    co_await Wait(m_room.Plan().clocks.timeChaous / 1000.0, haveAllSkipped);
}

Routine SimulatedScenario::PlayDang() {
    Enter(1, Talk, "Vote", Music::Vote);
    m_table.Ui->DangRoundId = QString("dang-%1").arg(m_table.Day);
    m_table.Ui->DangActive = true;
    const auto choose = [this](const Player& voter, int seat) {
        m_table.Ui->DangChoices[voter.seat] = seat;
        emit m_room.done({GameDeed::Kind::DangVote, voter.seat, seat});
        const auto choices = m_table.Ui->DangChoices.values();
        m_table.Ui->Votes[seat] = int(choices.count(seat));
    };
    for (Player* voter : m_cast.Living()) {
        if (Player* suspect = voter->isPerson ? nullptr : m_cast.SuspectOf(*voter))
            choose(*voter, suspect->seat);
        m_views.Ask(voter->seat,
                    {.AbilityId = Dang,
                     .Header = "رأی دنگ",
                     .Text = "به چه کسی بیشتر مشکوکید؟",
                     .ImageLayers = {26},
                     .Mode = OfferMode::Player,
                     .AllowedTargets = SeatsOf(m_cast.Living([&](const Player& other) { return &other != voter; }))},
                    [this, voter, choose](const Decision& decision) {
                        choose(*voter, *decision.Target);
                        m_views.Send();
                    });
    }
    const InteractionPresentationMessage call{.Body = "دور دنگ آغاز شد.",
                                              .DurationMs = int(NoticeSeconds * 1000),
                                              .Voices = {QString::number(int(Line::Dang))}};
    const auto haveAllChosen = [this] {
        return m_steering.SecondsLeft() < DangSeconds - NoticeSeconds &&
               m_table.Ui->DangChoices.size() >=
                   m_cast.Living([this](const Player& player) { return !player.isPerson || IsPresent(player); }).size();
    };
    co_await Wait(DangSeconds, haveAllChosen, {.Presentation = call});

    const QMap<int, int> votes = m_table.Ui->Votes;
    m_accused = m_cast.Living([&](const Player& player) { return votes.contains(player.seat); });
    std::ranges::sort(m_accused, std::greater(),
                      [&](const Player* player) { return std::pair(votes[player->seat], -player->seat); });
    m_accused = m_accused.mid(0, MostAccused);
    m_table.Ui->DangActive = false;
}

Routine SimulatedScenario::PlayProposals() {
    Enter(1, Talk, "Day", Music::Silence);
    const Players people = m_cast.Living(&Player::isPerson);
    for (Player* player : people) {
        m_views.DetailsOf(player->seat)["Draft"] = Json::object();
        OfferProposal(*player);
    }
    const InteractionPresentationMessage call{.Body = "پیشنهاد رأی‌گیری روی میز است.",
                                              .DurationMs = int(NoticeSeconds * 1000),
                                              .Voices = {QString::number(int(Line::Proposals))}};
    const auto isDone = [this, people] {
        return std::ranges::none_of(
            people, [this](const Player* player) { return IsPresent(*player) && m_views.IsAsked(player->seat); });
    };
    co_await Wait(ProposalSeconds, isDone, {.Presentation = call});

    m_table.Details.erase("Midday");
    for (const Player* player : people) {
        Json& details = m_views.DetailsOf(player->seat);
        const Json draft = details["Draft"];
        details.erase("Draft");
        if (draft.size() < std::size(ProposalParts) || m_table.Details.contains("Midday"))
            continue;
        m_accused = {m_cast.At(draft["First"]), m_cast.At(draft["Second"])};
        m_table.Details["Midday"] = {
            {"Defenders", SeatsOf(m_accused)}, {"Origin", draft["Origin"]}, {"Clockwise", draft["Clockwise"]}};
    }
}

void SimulatedScenario::OfferProposal(Player& player) {
    const Json& draft = m_views.DetailsOf(player.seat)["Draft"];
    for (const auto& [ability, header, member] : ProposalParts) {
        const bool isDirection = member == "Clockwise"sv;
        const bool isTooEarly = member == "Origin"sv && !(draft.contains("First") && draft.contains("Second"));
        if (draft.contains(member) || isTooEarly)
            continue;
        Offer offer{
            .AbilityId = ability, .Header = header, .Mode = isDirection ? OfferMode::Choice : OfferMode::Player};
        if (isDirection)
            offer.Options = {{"clockwise", "ساعتگرد"}, {"counterclockwise", "پادساعتگرد"}};
        else
            offer.AllowedTargets = SeatsOf(m_cast.Living([&](const Player& other) {
                return member == "Origin"sv ||
                       (draft.value("First", -1) != other.seat && draft.value("Second", -1) != other.seat);
            }));
        m_views.Ask(player.seat, offer, [this, &player, member](const Decision& decision) {
            Json& part = m_views.DetailsOf(player.seat)["Draft"][member];
            if (decision.Target)
                part = *decision.Target;
            else
                part = decision.Choice == u"clockwise";
            OfferProposal(player);
        });
    }
}

Routine SimulatedScenario::PlayVote() {
    Enter(1, Talk, "Defence", Music::Silence);
    m_table.Defenders = SeatsOf(m_accused);
    QMap<int, VoteOutcome> outcome;
    for (const int seat : std::as_const(m_table.Defenders))
        outcome[seat] = VoteOutcome::Defence;
    m_table.Ui->VoteStatus = outcome;
    co_await Narrate("نوبت دفاعیه است.", {Line::Defence});
    for (Player* player : QList(m_accused)) {
        co_await Speak(player, Speech::Defence);
        m_table.Volunteers.clear();
        if (m_turn.challenger)
            co_await Speak(m_turn.challenger, Speech::Challenge);
    }

    Enter(1, Talk, "Vote", Music::Vote);
    m_table.Ui->BallotId = QString("ballot-%1").arg(m_table.Day);
    m_table.Ui->VoteStatus = outcome;
    m_table.Ui->VoteDisplayActive = true;
    m_table.Ui->BallotCandidates = m_table.Defenders;
    const int needed = Tables::MinVoteForDead(int(m_cast.Living().size()));
    m_table.Ui->Threshold = needed;
    co_await Narrate("رأی‌گیری برای خروج آغاز شد.", {Line::Vote});
    for (Player* player : QList(m_accused)) {
        if (player->isAlive)
            co_await VoteOn(player);
    }
    Player* out = nullptr;
    const QMap<int, int> votes = m_table.Ui->Votes;
    for (Player* player : QList(m_accused)) {
        if (player->isAlive && votes.value(player->seat) >= std::max(needed, out ? votes[out->seat] + 1 : 0))
            out = player;
    }
    m_table.Defenders.clear();
    if (out)
        co_await Dismiss(out);
    else
        co_await Narrate("کسی رأی کافی نیاورد.", {});
}

Routine SimulatedScenario::VoteOn(Player* accused) {
    m_views.OpenWindow();
    m_table.Turn = accused->seat;
    m_table.Ui->VoteTarget = accused->seat;
    m_table.Ui->CurrentVoters.clear();
    m_table.Ui->Votes[accused->seat] = 0;
    m_table.Ui->VotersByTarget[accused->seat] = {};
    const Players voters = m_cast.Living([&](const Player& player) { return &player != accused; });
    for (Player* voter : voters) {
        Offer vote = AbilityBook::OfferOf(m_scenario, Ability::ExitVote);
        vote.AllowedTargets = {accused->seat};
        m_views.Ask(voter->seat, vote, [this, voter, accused](const Decision&) { Vote(*voter, *accused); });
    }
    const auto castVotes = [this, accused, voters, next = qsizetype(0)]() mutable {
        const auto due = qsizetype(double(voters.size()) * (1 - m_steering.SecondsLeft() / BallotSeconds));
        for (; next < std::min(due, voters.size()); ++next) {
            if (!voters[next]->isPerson && m_cast.WouldVote(*voters[next], *accused, 0.4))
                Vote(*voters[next], *accused);
        }
        return false;
    };
    co_await Wait(BallotSeconds, castVotes);
    m_table.Turn = Seats::None;
    m_table.Ui->VoteTarget.reset();
}

void SimulatedScenario::Vote(Player& voter, const Player& accused) {
    m_table.Ui->CurrentVoters.append(voter.seat);
    emit m_room.done({GameDeed::Kind::ExitVote, voter.seat, accused.seat});
    m_table.Ui->VotersByTarget[accused.seat].append(voter.seat);
    const int count = ++m_table.Ui->Votes[accused.seat];
    m_views.Send(Everybody, {.Event = Event{.Kind = "VoteCast",
                                            .Day = m_table.Day,
                                            .Phase = m_table.Phase,
                                            .Actor = voter.seat,
                                            .Target = accused.seat,
                                            .Value = count}});
}

Routine SimulatedScenario::Dismiss(Player* player) {
    m_table.Ui->VoteStatus[player->seat] = VoteOutcome::Exit;
    co_await Narrate(QString("با رأی شهر، %1 از بازی بیرون می‌رود.").arg(player->name),
                     {Line::Died, SeatLine(*player)});
    co_await Speak(player, Speech::LastWord);
    m_table.RevealedSides[player->seat] = SideOf(*player);
    SetAlive(*player, false);
    co_await Wait(NoticeSeconds);
}

} // namespace Dravelin::Local
