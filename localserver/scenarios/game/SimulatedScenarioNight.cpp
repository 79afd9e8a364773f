#include "localserver/scenarios/game/SimulatedScenario.h"

#include "localserver/scenarios/settings/RoomSettings.h"

namespace Dravelin::Local {
namespace {

using namespace NewScenariosClient;
using RoleBook::Team;

/// Nobody is to tell from it whether there was anything to decide.
constexpr double ShortestWakeSeconds = 4;
constexpr double RescueChance = 0.3;
constexpr int InquiryMs = 5'000;
constexpr int NoticeMs = 5'000;

} // namespace

Routine SimulatedScenario::PlayNight() {
    m_views.EndDay();
    m_shot = nullptr;
    m_rescued.clear();
    Enter(2, Dusk, "Night", Music::Night);
    co_await Narrate("شب شد. همه بخوابند.", {Line::Dusk});
    co_await Wake(true);
    co_await Wake(false);
    co_await PlayDawn();
}

Routine SimulatedScenario::Wake(bool isDeraz) {
    if (m_steering.IsPhaseOver())
        co_return;
    const Players awake = m_cast.Living([&](const Player& player) { return player.IsDeraz() == isDeraz; });
    Enter(2, isDeraz ? DerazTeam : Citizens, isDeraz ? "Deraz" : "City", Music::Night);
    if (isDeraz) {
        const QList<int> seats = SeatsOf(awake);
        m_speakers.Give({seats.begin(), seats.end()}, true);
    }
    for (Player* player : awake)
        OfferNightAbilities(*player);
    if (const auto simulated = std::ranges::find_if(awake, std::not_fn(&Player::isPerson)); simulated != awake.end())
        ActSimulated(**simulated);

    const TalkTime& clocks = m_room.Plan().clocks;
    const Line line = isDeraz ? Line::DerazWake : Line::CitizensWake;
    const InteractionPresentationMessage call{.Body = isDeraz ? "گروه دراز بیدار شود." : "شهروندان بیدار شوند.",
                                              .DurationMs = int(ShortestWakeSeconds * 1000),
                                              .Voices = {QString::number(int(line))}};
    const double seconds = (isDeraz ? clocks.timeNightDeraz : clocks.timeNightCity) / 1000.0;
    const auto isDone = [this, awake, seconds] {
        return m_steering.SecondsLeft() <= seconds - ShortestWakeSeconds &&
               std::ranges::none_of(awake, [this](const Player* player) { return m_views.IsAsked(player->seat); });
    };
    co_await Wait(seconds, isDone, {.Presentation = call});
}

void SimulatedScenario::ActSimulated(const Player& player) {
    Player* target = player.IsDeraz()                        ? m_cast.SuspectOf(player)
                     : m_shot && m_cast.Chance(RescueChance) ? m_shot
                                                             : m_cast.AnyOf(m_cast.Living());
    if (!target)
        return;
    if (player.IsDeraz())
        m_shot = target;
    else
        m_rescued.append(target);
    Record(player, AbilityBook::OfferOf(m_scenario, player.IsDeraz() ? Ability::Shot : Ability::Rescue),
           {.Target = target->seat});
}

void SimulatedScenario::OfferNightAbilities(Player& player) {
    if (player.role == RoleBook::PlainCitizen)
        return;
    QList<int> others = SeatsOf(m_cast.Living([&](const Player& other) { return &other != &player; }));
    const auto ask = [&](Offer offer, std::function<void(const Decision&)> onAnswer = {}) {
        m_views.Ask(player.seat, offer, [this, &player, offer, onAnswer](const Decision& decision) {
            Record(player, offer, decision);
            if (onAnswer)
                onAnswer(decision);
        });
    };

    Offer first = AbilityBook::OfferOf(m_scenario, player.IsDeraz() ? Ability::Shot : Ability::Rescue);
    first.AllowedTargets = others;
    ask(first, [this, &player](const Decision& decision) {
        Player* target = m_cast.At(*decision.Target);
        if (player.IsDeraz())
            m_shot = target;
        else
            m_rescued.append(target);
    });

    ask(AbilityBook::OfferOf(m_scenario, Ability::Preparation));

    // A night has time for one question.
    if (m_table.Day % 2 == 1) {
        Offer choice = AbilityBook::OfferOf(m_scenario, Ability::Choice);
        choice.Options = {{"yes", "بله", 9}, {"no", "خیر", 19}, {"later", "شب بعد", 30}};
        return ask(choice);
    }
    if (m_views.DetailsOf(player.seat)["Inquiries"].size() >= size_t(RoomSettings::Of(m_room).Number("limits.inquiry")))
        return;
    Offer inquiry = AbilityBook::OfferOf(m_scenario, Ability::Inquiry);
    inquiry.FormFields = {
        {.Id = FieldId::Target, .Label = "بازیکن", .Required = true, .AllowedTargets = others},
        {.Id = FieldId::Origin, .Label = "بازیکن دوم", .AllowedTargets = others, .DifferentFromField = FieldId::Target},
        {.Id = FieldId::Choice,
         .Kind = FieldKind::Choice,
         .Label = "پاسخ را",
         .Required = true,
         .Options = {{"now", "اکنون بگو"}, {"dawn", "در دفتر بنویس"}}},
    };
    ask(inquiry, [this, &player](const Decision& decision) { AnswerInquiry(player, *m_cast.At(*decision.Target)); });
}

void SimulatedScenario::AnswerInquiry(const Player& asker, const Player& target) {
    const QString answer =
        QString(target.IsDeraz() ? "%1 از گروه دراز است!" : "%1 از گروه دراز نیست.").arg(target.name);
    // One scenario reads the verdict under a name of its own, another asks how it was found.
    m_views.DetailsOf(asker.seat)["Inquiries"].push_back({{"Target", target.seat},
                                                          {"Positive", target.IsDeraz()},
                                                          {"IsDeraz", target.IsDeraz()},
                                                          {"Method", "inquiry-blood"},
                                                          {"Night", m_table.Day}});
    m_views.Note(asker.seat, "inquiry", "پاسخ استعلام", answer);
    m_views.Send(asker.seat,
                 {.Notice = InteractionNotice{
                      .Category = "inquiry", .Header = "پاسخ استعلام", .Body = answer, .DurationMs = NoticeMs}});
}

Routine SimulatedScenario::PlayDawn() {
    const Players due = m_steering.TakeDue();
    ++m_table.Day;
    Enter(1, Talk, "Day", Music::Silence);
    co_await Narrate("روز شد. همه بیدار شوند.", {Line::Dawn});
    Players out = due;
    if (m_shot && !m_rescued.contains(m_shot) && !out.contains(m_shot))
        out.prepend(m_shot);
    if (out.isEmpty())
        co_await Narrate("دیشب کسی از بازی بیرون نرفت.", {Line::NobodyDied});
    for (Player* player : out) {
        SetAlive(*player, false);
        co_await Narrate(QString("دیشب %1 از بازی بیرون رفت.").arg(player->name), {Line::Died, SeatLine(*player)});
    }

    QMap<QString, int> counts{{"شهروند", 0}, {"دراز", 0}, {"مستقل", 0}};
    for (const Player* dead : m_cast.All(std::not_fn(&Player::isAlive)))
        ++counts[dead->team == Team::City ? "شهروند" : dead->IsDeraz() ? "دراز" : "مستقل"];
    QStringList lines;
    for (const auto& [side, count] : counts.asKeyValueRange())
        lines.append(QString("%1: %2").arg(side).arg(count));
    const QString body = lines.join('\n');
    m_views.Note(Everybody, "inquiry", "استعلام وضعیت", lines.join("، "));
    m_table.Ui->InquiryActive = true;
    const InteractionInquiry inquiry{.Kind = InquiryKind::Counts,
                                     .Header = "استعلام وضعیت",
                                     .Body = body,
                                     .DurationMs = InquiryMs,
                                     .Counts = counts};
    co_await Wait(InquiryMs / 1000.0, {}, {.Inquiry = inquiry});
    m_table.Ui->InquiryActive = false;
}

} // namespace Dravelin::Local
