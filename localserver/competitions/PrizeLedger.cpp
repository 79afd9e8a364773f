#include "localserver/competitions/PrizeLedger.h"

#include "localserver/competitions/CompetitionRooms.h"
#include "localserver/competitions/PrizeCards.h"
#include "localserver/rooms/GameServers.h"
#include "localserver/service/Services.h"

namespace Dravelin::Local {

namespace {

using Answer = CompetitionDesk::Answer;
using State = Preparation::State;

constexpr qsizetype CardsOnPage = 24;
/// Of the room's settings, which a competition cannot change.
constexpr int ContextVersion = 1;
constexpr int StateVersion = 1;

struct PreparationOrder {
    LobbyDefinition definition;
    int awardMode = 0;
    int tieBreakMode = 0;
    QList<Prize> prizes;

    RECORD(definition, awardMode | Within(0, 1), tieBreakMode | Within(0, 1), prizes | UpTo(16))
};

struct PreparationKey {
    QUuid preparationId;
    std::optional<QUuid> operationId;
    std::optional<QString> password;

    RECORD(preparationId, operationId, password)
};

struct EditOrder {
    int expectedStateVersion = 0;
    int contextVersion = 0;
    int prizeVersion = 0;
    std::optional<QUuid> quoteId;
    std::optional<QList<Prize>> prizes;

    RECORD(expectedStateVersion, contextVersion, prizeVersion, quoteId, prizes)
};

template <class T>
T BodyOf(const LobbyRequest& request) {
    return FromJson<T>(request.Body, Binding::Strict);
}

bool HasExpired(const Preparation& preparation) {
    return preparation.quoted.secsTo(Time::UtcNow()) >= PrizeLedger::QuoteSeconds;
}

Json StateOf(const Preparation& preparation) {
    return ToJson(preparation.state);
}

Json SnapshotOf(const Preparation& preparation, bool mayEdit) {
    Json prizes = Json::array();
    for (const Prize& prize : preparation.prizes) {
        prizes.push_back(ToJson(prize));
        if (const PrizeCards::Card* card = PrizeCards::Find(prize.cardId))
            prizes.back().update({{"imageCode", card->imageCode}, {"cardName", card->name}});
    }
    return {{"prizes", prizes},
            {"awardMode", preparation.awardMode},
            {"tieBreakMode", preparation.tieBreakMode},
            {"canEditPrizes", mayEdit},
            {"stateVersion", StateVersion},
            {"contextVersion", ContextVersion},
            {"prizeVersion", preparation.prizeVersion}};
}

const char* Conflict(const Preparation& preparation, const EditOrder& order) {
    if (order.expectedStateVersion != StateVersion)
        return "StateConflict";
    if (order.contextVersion != ContextVersion)
        return "ContextVersionConflict";
    return order.prizeVersion != preparation.prizeVersion ? "PrizeVersionConflict" : nullptr;
}

Answer ListCards(const LobbyRequest& request) {
    const int page = request.Body.at("page").get<int>();
    return {.data = {{"items", ToJson(PrizeCards::All().mid(CardsOnPage * std::max(page - 1, 0), CardsOnPage))}}};
}

} // namespace

PrizeLedger::PrizeLedger(Services& services) : m_services(services), m_games(services.Get<GameServers>()) {
    services.State().Keep("competitions", m_books);
    // The rooms have gone with the last run.
    for (Preparation& preparation : All()) {
        if (!preparation.contest)
            Refund(preparation);
    }
    connect(&m_games, &GameServers::roomClosed, this, [this](Room& room) {
        Preparation* preparation = Find(room.Plan().record.roomIdentity);
        if (!preparation || preparation->contest || preparation->state != State::RoomReady)
            return;
        BeginRefund(*preparation);
        m_services.State().Save();
    });
    ServeCreation();
    ServeRoom();
}

void PrizeLedger::ServeCreation() {
    auto& desk = m_services.Get<CompetitionDesk>();
    desk.Serve("cards", [](const Account&, const LobbyRequest& request) { return ListCards(request); });
    desk.Serve("prepare", std::bind_front(&PrizeLedger::Prepare, this));

    const auto serve = [&](const QString& operation, Step step, const QString& otherwise) {
        desk.Serve(operation, [=, this](Account& sender, const LobbyRequest& request) {
            Preparation* preparation = FindOwn(sender, BodyOf<PreparationKey>(request).preparationId);
            return preparation ? Once(step, sender, *preparation, request) : Answer{otherwise};
        });
    };
    serve("create", &PrizeLedger::Create, "QuoteExpired");
    serve("cancel-preparation", &PrizeLedger::Cancel, "PermissionDenied");

    desk.Serve("preparation", [this](const Account& sender, const LobbyRequest& request) -> Answer {
        const Preparation* preparation = FindOwn(sender, BodyOf<PreparationKey>(request).preparationId);
        if (!preparation)
            return {.data = {{"state", {{"currentState", ToJson(State::Abandoned)}}},
                             {"reservationRejected", false},
                             {"retired", true},
                             {"hasReservationAttempt", false}}};
        const bool isUnused = preparation->state == State::Quoted && !preparation->isRejected;
        return {.data = {{"state", {{"currentState", StateOf(*preparation)}}},
                         {"reservationRejected", preparation->isRejected},
                         {"retired", isUnused ? HasExpired(*preparation) : preparation->state != State::RoomReady},
                         {"hasReservationAttempt", preparation->isRejected || !preparation->room.isNull()}}};
    });
    desk.Serve("operation", [this](const Account& sender, const LobbyRequest& request) -> Answer {
        const auto key = BodyOf<PreparationKey>(request);
        const Preparation* preparation = FindOwn(sender, key.preparationId);
        const QList<Preparation::Operation> known =
            preparation ? preparation->operations : QList<Preparation::Operation>();
        const auto found = std::ranges::find(known, key.operationId, &Preparation::Operation::id);
        const bool isFound = found != known.end();
        return {.data = {{"found", isFound}, {"accepted", isFound && found->isAccepted}}};
    });
}

void PrizeLedger::ServeRoom() {
    auto& desk = m_services.Get<CompetitionDesk>();
    using RoomStep = std::function<Answer(Account&, Preparation&, const LobbyRequest&)>;
    const auto serve = [&](const QString& operation, RoomStep step) {
        desk.Serve(operation, [=, this](Account& asker, const LobbyRequest& request) {
            Preparation* preparation = Find(request.RoomId.value_or(QUuid()));
            return preparation ? step(asker, *preparation, request) : Answer{"PermissionDenied"};
        });
    };
    const auto serveToPayer = [&](const QString& operation, RoomStep step) {
        serve(operation, [=](Account& asker, Preparation& preparation, const LobbyRequest& request) {
            return preparation.payer == asker.profile.ID ? step(asker, preparation, request)
                                                         : Answer{"PermissionDenied"};
        });
    };
    serve("prizes", [this](const Account& asker, const Preparation& preparation, const LobbyRequest&) {
        return Answer{.data = SnapshotOf(preparation, MayEdit(asker, preparation))};
    });
    serve("preflight", [&desk](const Account&, const Preparation& preparation, const LobbyRequest&) {
        return Answer{.data = {{"startEnabled", desk.capabilities["startEnabled"]},
                               {"compositionReady", true},
                               {"fundingReady", preparation.pool == PriceOf(preparation.prizes)}}};
    });
    serveToPayer("edit-quote", [this](const Account&, Preparation& preparation, const LobbyRequest& request) {
        return QuoteEdit(preparation, request);
    });
    serveToPayer("edit-commit", std::bind_front(&PrizeLedger::Once, this, &PrizeLedger::CommitEdit));
}

Json PrizeLedger::InfoFor(const Account& asker, const QUuid& room) {
    const Preparation* preparation = Find(room);
    if (!preparation)
        return Json::object();
    return {{"canEdit", MayEdit(asker, *preparation)},  {"playerCount", preparation->definition.PlayerCount},
            {"preparationId", ToJson(preparation->id)}, {"competitionId", ToJson(preparation->competition)},
            {"contextVersion", ContextVersion},         {"prizeVersion", preparation->prizeVersion}};
}

bool PrizeLedger::MayEdit(const Account& asker, const Preparation& preparation) const {
    return preparation.payer == asker.profile.ID && IsOpenForChanges(preparation);
}

Answer PrizeLedger::Once(Step step, Account& sender, Preparation& preparation, const LobbyRequest& request) {
    const auto known = std::ranges::find(preparation.operations, request.RequestId, &Preparation::Operation::id);
    if (known != preparation.operations.end())
        return {known->code, known->data};
    const Answer answer = (this->*step)(sender, preparation, request);
    preparation.operations.append({request.RequestId, !answer.data.is_null(), answer.code, answer.data});
    m_services.State().Save();
    return answer;
}

Answer PrizeLedger::Prepare(const Account& sender, const LobbyRequest& request) {
    const auto order = BodyOf<PreparationOrder>(request);
    const auto known = std::ranges::find(All(), request.RequestId, &Preparation::id);
    if (known == All().end()) {
        for (const QString& obstacle : {CompetitionRooms::Obstacle(m_games, sender, order.definition),
                                        Obstacle(order.prizes, order.definition.PlayerCount)}) {
            if (!obstacle.isEmpty())
                return {obstacle};
        }
        All().append({.id = request.RequestId,
                      .payer = sender.profile.ID,
                      .quoted = Time::UtcNow(),
                      .definition = order.definition,
                      .awardMode = order.awardMode,
                      .tieBreakMode = order.tieBreakMode,
                      .prizes = order.prizes});
        m_services.State().Save();
    }
    const Preparation* preparation = FindOwn(sender, request.RequestId);
    if (!preparation)
        return {"PermissionDenied"};
    return {"Quoted",
            {{"preparationId", ToJson(preparation->id)},
             {"quote", {{"totalRequiredDiamonds", PriceOf(preparation->prizes)}}}}};
}

Answer PrizeLedger::Create(Account& sender, Preparation& preparation, const LobbyRequest& request) {
    if (preparation.state != State::Quoted || preparation.isRejected)
        return {"PreparationRetired"};
    const QString password = BodyOf<PreparationKey>(request).password.value_or(QString());
    const qint64 price = PriceOf(preparation.prizes);
    QString obstacle = HasExpired(preparation) ? "QuoteExpired" : "";
    if (obstacle.isEmpty())
        obstacle = CompetitionRooms::Obstacle(m_games, sender, preparation.definition, password);
    if (obstacle.isEmpty() && sender.profile.Gem < price)
        obstacle = "InsufficientBalance";
    if (!obstacle.isEmpty()) {
        preparation.isRejected = true;
        return {obstacle};
    }

    const Room& room = CompetitionRooms::Open(m_games, sender, preparation.definition, password, "public");
    preparation.room = room.Plan().record.roomIdentity;
    preparation.state = State::RoomReady;
    for (Prize& prize : preparation.prizes)
        prize.prizeItemId = QUuid::createUuid();
    Pay(preparation, preparation.payer, -price);
    return {"Created",
            {{"preparationId", ToJson(preparation.id)},
             {"roomId", ToJson(preparation.room)},
             {"currentState", StateOf(preparation)}}};
}

Answer PrizeLedger::Cancel(Account&, Preparation& preparation, const LobbyRequest&) {
    if (preparation.state == State::Quoted) {
        preparation.state = State::Abandoned;
    } else if (preparation.state == State::RoomReady) {
        if (!IsOpenForChanges(preparation))
            return {"StateConflict"};
        // With the room's end the refund begins.
        m_games.RemoveRoom(*m_games.FindRoom(preparation.room));
    }
    const bool isPending = preparation.state == State::RefundPending;
    return {isPending ? "CancelRequested" : "Ok", {{"currentState", StateOf(preparation)}}};
}

Answer PrizeLedger::QuoteEdit(Preparation& preparation, const LobbyRequest& request) {
    const auto order = BodyOf<EditOrder>(request);
    if (!IsOpenForChanges(preparation))
        return {"StateConflict"};
    if (const char* conflict = Conflict(preparation, order))
        return {conflict};
    const QList<Prize> prizes = order.prizes.value_or(QList<Prize>());
    if (const QString obstacle = Obstacle(prizes, preparation.definition.PlayerCount); !obstacle.isEmpty())
        return {obstacle};
    preparation.edit = {QUuid::createUuid(), prizes};
    const qint64 price = PriceOf(prizes);
    return {"Quoted",
            {{"quoteId", ToJson(preparation.edit->id)},
             {"totalRequiredDiamonds", price},
             {"deltaDiamonds", price - preparation.pool},
             {"newCommitment", price}}};
}

Answer PrizeLedger::CommitEdit(Account& sender, Preparation& preparation, const LobbyRequest& request) {
    const auto order = BodyOf<EditOrder>(request);
    if (!IsOpenForChanges(preparation))
        return {"StateConflict"};
    if (const char* conflict = Conflict(preparation, order))
        return {conflict};
    if (!preparation.edit || preparation.edit->id != order.quoteId)
        return {"QuoteStale"};
    const qint64 difference = PriceOf(preparation.edit->prizes) - preparation.pool;
    if (sender.profile.Gem < difference)
        return {"InsufficientBalance"};
    preparation.prizes = std::exchange(preparation.edit, std::nullopt)->prizes;
    for (Prize& prize : preparation.prizes)
        prize.prizeItemId = prize.prizeItemId.value_or(QUuid::createUuid());
    ++preparation.prizeVersion;
    Pay(preparation, preparation.payer, -difference);
    return {"Ok", {{"currentState", StateOf(preparation)}, {"prizeVersion", preparation.prizeVersion}}};
}

Preparation* PrizeLedger::FindOwn(const Account& sender, const QUuid& id) {
    const auto found = std::ranges::find(All(), id, &Preparation::id);
    return found != All().end() && found->payer == sender.profile.ID ? &*found : nullptr;
}

Preparation* PrizeLedger::Find(const QUuid& room) {
    const auto found = std::ranges::find(All(), room, &Preparation::room);
    return !room.isNull() && found != All().end() ? &*found : nullptr;
}

bool PrizeLedger::IsOpenForChanges(const Preparation& preparation) const {
    const Room* room = m_games.FindRoom(preparation.room);
    return preparation.state == State::RoomReady && !preparation.contest && room && !room->Game();
}

void PrizeLedger::Pay(Preparation& preparation, int userId, qint64 gems) {
    preparation.pool -= gems;
    // Made-up players have no account.
    if (Account* account = m_services.Accounts().ById(userId)) {
        account->profile.Gem = int(std::min<qint64>(account->profile.Gem + gems, std::numeric_limits<int>::max()));
        ++account->profile.SyncVersion;
    }
}

void PrizeLedger::BeginRefund(Preparation& preparation) {
    preparation.state = State::RefundPending;
    if (!m_games.isStrict)
        return Refund(preparation);
    m_refunds.Start(RefundSeconds, [this] {
        for (Preparation& waiting : All()) {
            if (waiting.state == State::RefundPending)
                Refund(waiting);
        }
        m_services.State().Save();
    });
}

void PrizeLedger::Refund(Preparation& preparation) {
    if (preparation.room.isNull() || preparation.state == State::Refunded)
        return;
    Pay(preparation, preparation.payer, preparation.pool);
    preparation.state = State::Refunded;
}

} // namespace Dravelin::Local
