#include "localserver/scenarios/game/ScenarioViews.h"

#include "protocol/interaction/InteractionCodec.h"
#include "protocol/messages/MessageGame.h"

namespace Dravelin::Local {
namespace {

using namespace NewScenariosClient;

constexpr int JournalPageEntries = 8;
constexpr int ResultPages = 2;
constexpr auto ResultPageRequest = u"result.page";
constexpr auto JournalPageRequest = u"journal.page";
const QStringList ModeratorCommands{ControlCommand::Skip, ControlCommand::Pause, ControlCommand::Remove,
                                    ControlCommand::Restore};

bool Allows(const InteractionOffer& offer, const InteractionDecision& decision) {
    InteractionFormDraft draft(offer);
    if (decision.Target)
        draft.SetPlayer(FieldId::Target, *decision.Target);
    if (decision.Origin)
        draft.SetPlayer(FieldId::Origin, *decision.Origin);
    if (decision.Choice)
        draft.SetChoice(*decision.Choice);
    return draft.IsComplete() && draft.Decision() == decision;
}

int Milliseconds(double seconds) {
    return qRound(std::max(0.0, seconds) * 1000);
}

std::optional<qint64> PageOf(const InteractionReply& reply) {
    bool isNumber = false;
    const qint64 page = reply.Choice.value_or(QString()).toLongLong(&isNumber);
    return isNumber ? std::optional(page) : std::nullopt;
}

} // namespace

ScenarioViews::ScenarioViews(Room& room, Cast& cast, Steering& steering, std::function<void(const Reply&)> onControl)
    : m_room(room), m_cast(cast), m_steering(steering), m_onControl(std::move(onControl)),
      m_scenario(ScenarioBook::Of(room.Record().SenarioIndex)) {}

void ScenarioViews::Send(int id, const State& news) {
    if (id != Everybody)
        return SendState(id, news);
    for (Peer* peer : m_room.Peers()) {
        if (const int place = m_room.IdOf(*peer); place != Seats::None)
            SendState(place, news);
    }
}

void ScenarioViews::SendState(int id, State state) {
    state.GameInstanceId = m_steering.GameId();
    state.Sequence = state.Revision = ++m_sequence;
    state.Scenario = {.Id = m_scenario.ScenarioId,
                      .Key = m_scenario.Key,
                      .DisplayName = m_scenario.DisplayName,
                      .ImageId = m_scenario.ImageId,
                      .ConfigurationVersion = m_scenario.Version};
    state.PublicState = table;
    state.PublicState.RemainingMs = Milliseconds(m_steering.SecondsLeft());
    const Circumstances& now = m_shown[id] = CircumstancesOf(id);
    state.PublicState.Microphones = now.openMicrophones;
    // A client waits for the card of everybody named here.
    for (const Player* player : m_cast.All([this](const Player& player) { return m_room.MemberAt(player.seat); }))
        state.PublicState.Players.append({player->seat, !player->isAlive, now.awaySeats.contains(player->seat)});

    state.Private = PrivateStateOf(id);
    if (m_scenario.ScenarioId == GameMode::Zive)
        state.MicrophoneIndicators = IndicatorsFor(id);
    if (!state.Journal)
        state.Journal = JournalPage(id, {});
    if (state.Notice)
        state.Notice->Id = state.Sequence;
    if (state.Inquiry)
        state.Inquiry->Id = state.Sequence;
    if (state.OneShot)
        state.OneShot->Id = state.Sequence;
    if (m_result && !state.Result)
        state.Result = ResultPage(0);
    m_room.Tell(id, MessageGame::Create(MessageGameType::InteractionState,
                                        InteractionCodec::Encode(state, InteractionCodec::MaximumProjectionBytes)));
}

void ScenarioViews::SendChanges() {
    for (Peer* peer : m_room.Peers()) {
        const int id = m_room.IdOf(*peer);
        if (m_shown.contains(id) && m_shown[id] != CircumstancesOf(id))
            SendState(id, {});
    }
}

ScenarioViews::Circumstances ScenarioViews::CircumstancesOf(int id) {
    Circumstances now{.openMicrophones = SeatsHeardBy(id),
                      .awaySeats = m_room.AwaySeats(),
                      .mayVote = m_steering.MayVote(id),
                      .mayUseAbilities = m_steering.MayUseAbilities(id)};
    now.openMicrophones.removeIf([this](int seat) { return !m_room.MemberAt(seat)->user.IsMicOpen; });
    return now;
}

InteractionMicrophoneIndicators ScenarioViews::IndicatorsFor(int id) {
    InteractionMicrophoneIndicators indicators;
    for (const int seat : SeatsHeardBy(id)) {
        if (Seats::IsPlayer(seat))
            indicators.VisibleMask |= 1 << seat;
    }
    for (const int seat : m_shown[id].openMicrophones)
        indicators.OpenMask |= indicators.VisibleMask & 1 << seat;
    return indicators;
}

InteractionRecipientState ScenarioViews::PrivateStateOf(int id) {
    const bool isModerator = Seats::IsModerator(id);
    InteractionRecipientState own{.Moderator = isModerator,
                                  .MicrophoneAllowed = m_room.MaySpeak(id),
                                  .AudibleMicrophones = SeatsHeardBy(id),
                                  .HideSpeakerIdentities = table.Cycle == 2 && !isModerator};
    InteractionDomain& domain = own.Domain;
    domain.KnownRoles = RolesKnownTo(id);
    domain.Moderator = isModerator;
    // Those who propose a defence find their window here.
    if (isModerator || (m_scenario.ScenarioId == GameMode::Zive && Seats::IsPlayer(id)))
        domain.Controls = {
            .Id = m_steering.Window(), .Revision = 1, .Commands = isModerator ? ModeratorCommands : QStringList()};
    for (const Question& question : std::as_const(m_questions)) {
        if (question.seat != id || IsBarred(question))
            continue;
        Offer& offer = domain.Offers.emplace_back(question.offer);
        if (offer.Lifetime == u"window")
            offer.SelectionRemainingMs = offer.CollectionRemainingMs = Milliseconds(m_steering.SecondsLeft());
    }
    if (const Json details = m_details.value(id);
        details.is_object() && m_scenario.ScenarioId != GameMode::FirstNewer) {
        domain.Details = details;
    } else if (details.is_object()) {
        domain.Actions = details.value("Actions", Json());
        domain.InquiryResults = details.value("Inquiries", Json());
        domain.Report = details.value("Report", Json());
    }
    return own;
}

QMap<int, int> ScenarioViews::RolesKnownTo(int id) {
    const Player* self = m_cast.At(id);
    QMap<int, int> roles;
    for (const Player* player : m_cast.All()) {
        const bool areMates = self && self->IsDeraz() && player->IsDeraz();
        if (player == self || areMates || Seats::IsModerator(id) || table.Finished)
            roles[player->seat] = player->role;
    }
    return roles;
}

QList<int> ScenarioViews::SeatsHeardBy(int id) {
    QList<int> seats;
    for (int seat = 0; seat < Seats::FirstFurther; ++seat) {
        if (seat == id ? m_room.MaySpeak(id) : m_room.IsHeard(seat, {id}))
            seats.append(seat);
    }
    return seats;
}

void ScenarioViews::Note(int id, const QString& category, const QString& header, const QString& body) {
    m_journal.append({id,
                      {.Day = table.Day,
                       .Phase = table.Phase,
                       .Category = category,
                       .Header = header,
                       .Body = body,
                       .Private = id != Everybody}});
}

InteractionJournalPage ScenarioViews::JournalPage(int reader, std::optional<qint64> beforeId) const {
    InteractionJournalPage page{.AudienceKey = Seats::IsViewer(reader) ? "viewers" : QString("seat-%1").arg(reader)};
    // The numbers have no gaps that would tell of what others read.
    qint64 id = 0;
    for (const auto& [audience, entry] : m_journal) {
        if (audience != Everybody && audience != reader)
            continue;
        if (++id == beforeId)
            break;
        page.Entries.append(entry);
        page.Entries.last().Id = id;
    }
    page.Entries = page.Entries.last(std::min<qsizetype>(page.Entries.size(), JournalPageEntries));
    page.HasMore = !page.Entries.isEmpty() && page.Entries.first().Id > 1;
    if (page.HasMore)
        page.BeforeId = page.Entries.first().Id;
    return page;
}

InteractionGameResult ScenarioViews::ResultPage(int index) const {
    InteractionGameResult page = *m_result;
    const qsizetype length = (page.Works.size() + ResultPages - 1) / ResultPages;
    page.Works = page.Works.mid(index * length, length);
    page.PageIndex = index;
    page.PageCount = ResultPages;
    return page;
}

void ScenarioViews::Ask(int seat, Offer offer, std::function<void(const Decision&)> onAnswer) {
    if (const Room::Member* member = m_room.MemberAt(seat); !member || member->IsSimulated())
        return;
    offer.Id = offer.AbilityId;
    offer.Revision = ++m_askedSoFar;
    offer.WindowId = m_steering.Window();
    offer.MinimumSelections = offer.MaximumSelections = offer.Mode == OfferMode::Action ? 0 : 1;
    offer.RemainingUses = 1;
    Withdraw(offer.AbilityId, seat);
    m_questions.append({seat, offer, std::move(onAnswer)});
}

void ScenarioViews::Withdraw(const QString& ability, int seat) {
    m_questions.removeIf([&](const Question& question) {
        return question.offer.AbilityId == ability && (seat == Everybody || question.seat == seat);
    });
}

bool ScenarioViews::IsBarred(const Question& question) const {
    const QString& ability = question.offer.AbilityId;
    if (ability.endsWith(u"vote"))
        return !m_steering.MayVote(question.seat);
    // What everybody may do has no scenario in its name.
    return !ability.startsWith(u"day.") && !m_steering.MayUseAbilities(question.seat);
}

void ScenarioViews::OpenWindow() {
    m_steering.OpenWindow();
    WithdrawWindow();
}

void ScenarioViews::WithdrawWindow() {
    m_questions.removeIf([](const Question& question) { return question.offer.Lifetime == u"window"; });
}

bool ScenarioViews::IsAsked(int seat) const {
    return std::ranges::any_of(m_questions, [&](const Question& question) {
        return question.seat == seat && question.offer.Lifetime == u"window";
    });
}

void ScenarioViews::Bury(int seat) {
    m_questions.removeIf([&](const Question& question) { return question.seat == seat; });
    for (Question& question : m_questions) {
        qsizetype changes = question.offer.AllowedTargets.removeAll(seat);
        for (InteractionField& field : question.offer.FormFields)
            changes += field.AllowedTargets.removeAll(seat);
        if (changes)
            question.offer.Revision = ++m_askedSoFar;
    }
}

void ScenarioViews::OnReply(int id, const QString& encoded) {
    Reply reply;
    try {
        reply = InteractionCodec::Decode<Reply>(encoded, InteractionCodec::MaximumReplyBytes);
    } catch (const JsonError&) {
        return;
    }
    const bool isNew = !m_settled.contains(reply.CommandId);
    if (isNew)
        m_settled[reply.CommandId] = RefusalOf(id, reply);
    const QString refusal = m_settled[reply.CommandId];
    const InteractionReceipt receipt{reply.CommandId, refusal.isEmpty(), refusal.isEmpty() ? "Accepted" : refusal};
    m_room.Tell(id, MessageGame::Create(MessageGameType::InteractionReceipt,
                                        InteractionCodec::Encode(receipt, InteractionCodec::MaximumReplyBytes)));
    if (isNew && refusal.isEmpty())
        Act(id, reply);
}

ScenarioViews::Question* ScenarioViews::Find(int id, const Reply& reply) {
    const auto found = std::ranges::find_if(m_questions, [&](const Question& question) {
        return question.seat == id && question.offer.Id == reply.OfferId && !IsBarred(question) &&
               question.offer.Revision == reply.OfferRevision && question.offer.WindowId == reply.WindowId;
    });
    return found != m_questions.end() ? &*found : nullptr;
}

QString ScenarioViews::RefusalOf(int id, const Reply& reply) {
    if (reply.GameInstanceId != m_steering.GameId())
        return "StaleOffer";
    const std::optional<qint64> page = PageOf(reply);
    if (reply.OfferId == JournalPageRequest)
        return !reply.Choice || page >= 1 ? "" : "InvalidJournalPage";
    if (reply.OfferId == ResultPageRequest)
        return m_result && page >= 0 && page < ResultPages ? "" : "InvalidResultPage";
    if (table.Finished)
        return "GameFinished";
    if (reply.OfferId.startsWith(u"control."))
        return RefusalOfControl(id, reply);
    if (m_steering.IsPaused())
        return "GamePaused";
    const Question* question = Find(id, reply);
    if (!question)
        return "StaleOffer";
    return Allows(question->offer, {reply.Target, reply.Origin, reply.Choice}) ? "" : "InvalidDecision";
}

QString ScenarioViews::RefusalOfControl(int id, const Reply& reply) const {
    if (!Seats::IsModerator(id) || reply.WindowId != m_steering.Window() || !ModeratorCommands.contains(reply.OfferId))
        return "StaleControl";
    const bool namesPlayer = reply.OfferId == ControlCommand::Remove || reply.OfferId == ControlCommand::Restore;
    return namesPlayer == (reply.Target && m_cast.At(*reply.Target)) ? "" : "InvalidControl";
}

void ScenarioViews::Act(int id, const Reply& reply) {
    if (reply.OfferId == JournalPageRequest) {
        Send(id, {.Journal = JournalPage(id, PageOf(reply)), .JournalPageOnly = true});
    } else if (reply.OfferId == ResultPageRequest) {
        Send(id, {.Result = ResultPage(int(*PageOf(reply)))});
    } else if (reply.OfferId.startsWith(u"control.")) {
        m_onControl(reply);
    } else {
        const auto onAnswer = Find(id, reply)->onAnswer;
        Withdraw(reply.OfferId, id);
        onAnswer({reply.Target, reply.Origin, reply.Choice});
        Send(id);
    }
}

} // namespace Dravelin::Local
