#include "competitions/judging/RoomCompetition.h"

#include "competitions/judging/CompetitionJson.h"
#include "competitions/judging/LocalCompetitionResult.h"
#include "net/NetworkManager.h"

namespace Dravelin::Competitions {

void RoomCompetition::Follow(bool areStarted) {
    if (RoomConnection* room = NetworkManager::instance->roomConnection; !m_binding || !IsBoundTo(room))
        Bind(room);
    if (areStarted && m_isCompetition && !m_isReadingStage && IsInRoom() && m_nextStage.Pass())
        Forget(ReadStage());
}

bool RoomCompetition::IsBoundTo(const RoomConnection* room) const {
    return m_room == room && m_epoch == (room ? room->InteractionConnectionEpoch.load() : 0);
}

void RoomCompetition::Bind(RoomConnection* room) {
    m_room = room;
    m_epoch = room ? room->InteractionConnectionEpoch.load() : 0;
    m_game = room ? room->roomDetail.roomIdentity : QUuid();
    m_client.Clear();
    m_binding = m_bindings.Begin(m_account.Ended());
    m_competition = {};
    m_isCompetition = true;
    m_isPaid = false;
    m_isReadingStage = m_isReadingResult = false;
    m_nextStage = Throttle(2);
}

bool RoomCompetition::IsInRoom() const {
    return m_room && m_room->isAuthenticated && !m_game.isNull() &&
           (m_room->isJoinned || Seats::IsViewer(m_room->MyViewerId));
}

Task<Json> RoomCompetition::Ask(const QString& operation, const Json& body) const {
    // The player has just left.
    if (!m_room)
        throw std::runtime_error("NotConnected");
    return m_client.Send(*m_room, operation, body, m_account);
}

Task<> RoomCompetition::ReadStage() {
    const Scope binding = m_binding.value();
    m_isReadingStage = true;
    const auto end = binding.AtEnd([this] { m_isReadingStage = false; });
    try {
        Observe(co_await binding(Ask("competition-state")));
    } catch (const ServiceFailure& refusal) {
        if (refusal.Error.Message == "PermissionDenied")
            m_isCompetition = false;
    } catch (const std::exception&) {
        // It is asked again soon.
    }
}

void RoomCompetition::Receive(const RoomConnection& room, const QString& packet) {
    if (!m_binding || !IsBoundTo(&room))
        return;
    try {
        const auto reply = LobbyWire::Decode<LobbyReply>(packet);
        if (reply.Version == 1 && !m_client.Receive(room, reply) && reply.Operation == "competition-stage" &&
            reply.Code == "Ok")
            Observe(reply.Data);
    } catch (const JsonError&) {
        // A room that sends this is asked again soon.
    }
}

void RoomCompetition::Observe(const Json& data) {
    const auto stage = CompetitionJson::Answers.ReadPart<StageRecord>(data);
    if (stage.Game != m_game)
        return;
    Require(m_competition.isNull() || stage.Competition == m_competition, "The room plays another competition.");
    m_competition = stage.Competition;
    if (stage.ResultReady && !m_isReadingResult && !ResultOf(m_game))
        Forget(ReadResult());
    const QUuid round = QUuid::fromString(stage.Round);
    if (stage.State == Stage::Judging && stage.NarrationEnded && !round.isNull())
        emit roundOpened({m_competition, m_game, round}, m_binding->Token());
    else if (Stage::IsJudged(stage.State))
        emit judged(m_game);
    if (stage.State == Stage::Settled && !std::exchange(m_isPaid, true))
        emit prizesPaid();
}

Task<> RoomCompetition::ReadResult() {
    const Scope binding = m_binding.value();
    m_isReadingResult = true;
    const auto end = binding.AtEnd([this] { m_isReadingResult = false; });
    try {
        const QUuid game = m_game;
        LocalCompetitionResult result(co_await binding(Ask("local-result", {{"page", 0}})), m_account.UserId, game);
        for (int page = 1; page < result.PageCount(); ++page)
            result.Add(co_await binding(Ask("local-result", {{"page", page}})));
        if (!result.IsComplete())
            co_return;
        if (m_results.size() >= MostResults)
            m_results.removeFirst();
        m_results.append(result.Value());
        emit resultArrived(game);
    } catch (const std::exception&) {
        // The room says again that it is ready.
    }
}

std::optional<Results::LocalResult> RoomCompetition::ResultOf(QUuid game) const {
    const auto found =
        std::ranges::find(m_results, game, [](const Results::LocalResult& result) { return result.Board.Game.Id; });
    return found == m_results.end() ? std::nullopt : std::optional(*found);
}

void RoomCompetition::TellFinal(QUuid competition, QUuid game) {
    if (competition != m_competition || game != m_game || !IsInRoom())
        return;
    Forget([](Task<Json> told) -> Task<> {
        try {
            co_await told;
        } catch (const std::exception&) {
            // It was only a hint.
        }
    }(Ask("judging-changed")));
}

} // namespace Dravelin::Competitions
