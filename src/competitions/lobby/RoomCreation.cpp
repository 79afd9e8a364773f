#include "competitions/lobby/RoomCreation.h"

#include "api/GemTurn.h"
#include "competitions/lobby/PublicLobbyBridge.h"
#include "competitions/prizes/PublicLobbyPanel.h"
#include "net/NetworkManager.h"
#include "rooms/create/CreatRoomManager.h"
#include "rooms/create/RoomCreationBackgroundGuard.h"
#include "rooms/create/ScenarioCreationTimingUi.h"
#include "shell/LoaderHold.h"

namespace Dravelin::Competitions {

using namespace NewScenariosClient;

namespace {

constexpr int FewestPlayers = 4;
constexpr int UsualPlayers = 12;

struct Prepared {
    struct Price {
        qint64 totalRequiredDiamonds = 0;
        RECORD(totalRequiredDiamonds | Present() | Within(0, std::numeric_limits<int>::max()))
    };

    QUuid preparationId;
    Price quote;
    RECORD(preparationId | Present(), quote | Present())
};

/// The create page, while it can be seen.
CreatRoomManager* ShownPage() {
    CreatRoomManager* page = CreatRoomManager::instance;
    return page && page->IsActive() ? page : nullptr;
}

[[noreturn]] void Fail(const char* code) {
    throw std::runtime_error(code);
}

} // namespace

QList<int> RoomCreation::PlayerCounts(int most) {
    const CreationDefinition scenario = ScenarioCreationTimingUi::TryContext();
    QList<int> counts = scenario.error.isEmpty() && scenario.configured ? scenario.entry->PlayerCounts : QList<int>();
    counts.removeIf([most](int count) { return count < FewestPlayers || count > most; });
    std::ranges::sort(counts);
    if (!scenario.error.isEmpty())
        PublicLobbyBridge::ToastText(scenario.error);
    else if (counts.isEmpty())
        PublicLobbyBridge::Notify("ConfigurationRequired");
    return counts;
}

int RoomCreation::UsualCount(const QList<int>& counts) {
    return *std::ranges::min_element(counts, {}, [](int count) { return std::abs(count - UsualPlayers); });
}

LobbyDefinition RoomCreation::Definition(int playerCount) {
    CreatRoomManager* page = CreatRoomManager::instance;
    const RoomName* name = page ? page->ChosenName() : nullptr;
    if (!name)
        Fail("InvalidRoomIdentity");
    if (!RoomCreationBackgroundGuard::CanCreate(page))
        Fail("BackgroundNotOwned");
    CreationDefinition scenario = ScenarioCreationTimingUi::TryContext();
    const std::optional<TalkTime> clocks = ScenarioCreationTimingUi::TryBuildTimes(scenario);
    if (!clocks || !scenario.configured)
        Fail("ConfigurationRequired");

    LobbyDefinition room = page->Definition(*name);
    room.PlayerCount = playerCount;
    room.PasswordHash = Hash(room.IsPublic ? QString() : textOf(page->txtCreatRoomPassword));
    for (const auto& clock : ScenarioCreationTimingDraft::Clocks)
        room.TimingMs.insert(QString::fromUtf16(clock.key), *clocks.*clock.value);
    return room;
}

Json RoomCreation::Body(const PublicPrizeDraft& draft) {
    return {{"definition", ToJson(Definition(draft.Players))},
            {"awardMode", ToJson(draft.AwardMode)},
            {"tieBreakMode", ToJson(draft.TieBreakMode)},
            {"prizes", draft.Body(false)}};
}

void RoomCreation::Select(RoomKind kind) {
    if (m_isBusy || m_bridge.isKindLocked)
        return m_bridge.OpenAnyPending();
    const bool isOffered = kind == RoomKind::Friendly ||
                           (kind == RoomKind::Public ? m_bridge.isPublicEnabled : m_bridge.isOfficialEnabled);
    if (!isOffered)
        return PublicLobbyBridge::Notify("Unavailable");
    m_quote.reset();
    m_kind = kind;
    m_bridge.RefreshKind();
    if (CreatRoomManager* page = ShownPage())
        page->ChangeOccured();
    if (kind != RoomKind::Friendly)
        Configure();
}

void RoomCreation::Reset() {
    m_quote.reset();
    if (std::exchange(m_kind, RoomKind::Friendly) == RoomKind::Friendly)
        return;
    if (CreatRoomManager* page = ShownPage())
        page->ChangeOccured();
}

void RoomCreation::Configure() {
    if (m_kind == RoomKind::Official)
        return m_bridge.Official.Configure();
    if (m_bridge.Money.HasPending())
        return m_bridge.OpenPending();
    if (!m_bridge.isPublicEnabled || !CreatRoomManager::instance)
        return PublicLobbyBridge::Notify("Unavailable");
    const QList<int> counts = PlayerCounts(m_bridge.MaximumPlayers);
    if (counts.isEmpty())
        return;
    PublicPrizeDraft draft = m_draftOwner.Find() ? m_draft : PublicPrizeDraft();
    if (!counts.contains(draft.Players))
        draft.Players = UsualCount(counts);
    m_bridge.Window().OpenCreation(m_bridge, draft, counts);
}

Task<Json> RoomCreation::Quote(PublicPrizeDraft draft, CancellationToken unwanted) {
    if (m_isBusy || m_bridge.Money.HasPending())
        Fail("Busy");
    // They are kept, whatever becomes of the price.
    m_draft = draft;
    m_draftOwner = AccountMark();
    const CreatRoomManager* page = ShownPage();
    if (page && !(page->RequiredName() && page->Password())) {
        // They are chosen on the page below.
        m_bridge.Window().Close();
        Fail("InvalidRequest");
    }
    const Scope work = m_bridge.Work();
    m_isBusy = true;
    const auto end = work.AtEnd([this] { m_isBusy = false; });
    PreparedRoom room{.preparation = QUuid::createUuid(), .body = Body(draft)};
    const Json answer = co_await work(m_bridge.Client.Ask("prepare", room.body, {}, room.preparation, unwanted));
    const auto prepared = FromJson<Prepared>(answer, {});
    if (prepared.preparationId != room.preparation)
        Fail("InvalidResponse");
    room.gems = prepared.quote.totalRequiredDiamonds;
    m_quote = room;
    ShowPrice();
    co_return answer;
}

void RoomCreation::ShowPrice() const {
    CreatRoomManager* page = ShownPage();
    if (!page || m_kind == RoomKind::Friendly)
        return;
    // The room of an event costs nothing, or is refused.
    const bool isKnown = m_kind == RoomKind::Official || m_quote;
    setText(page->txtPriceTotal, isKnown ? QString::number(m_quote ? m_quote->gems : 0) : QString("—"));
}

void RoomCreation::DropQuote() {
    m_quote.reset();
    ShowPrice();
}

bool RoomCreation::MatchesQuote() const {
    try {
        return m_quote && Body(m_draft) == m_quote->body;
    } catch (const std::exception&) {
        return false;
    }
}

void RoomCreation::CompareWithPage() {
    if (m_quote && !m_isBusy && ShownPage() && m_nextComparison.Pass() && !MatchesQuote())
        DropQuote();
}

bool RoomCreation::Intercept() {
    if (m_bridge.Official.Pending())
        m_bridge.Official.CheckPending();
    else if (m_kind == RoomKind::Official)
        m_bridge.Official.Create();
    else if (m_kind == RoomKind::Public)
        Forget(Create());
    else
        return false;
    return true;
}

Task<> RoomCreation::Create() {
    if (m_isBusy)
        co_return;
    if (m_bridge.Money.HasPending())
        co_return m_bridge.OpenPending();
    if (!m_bridge.isPublicEnabled)
        co_return PublicLobbyBridge::Notify("Unavailable");
    const std::optional<QString> password = CreatRoomManager::instance->Password();
    if (!password)
        co_return;
    if (!m_quote)
        co_return Configure();
    const Scope work(&m_bridge, m_bridge.Account()->Ended());
    m_isBusy = true;
    const auto end = work.AtEnd([this] { m_isBusy = false; });
    const LoaderHold loader;
    const GemTurn turn = co_await work(NextGemTurn());
    if (m_kind != RoomKind::Public)
        co_return;
    if (!MatchesQuote()) {
        DropQuote();
        PublicLobbyBridge::Notify("ConfigurationChanged");
        co_return Configure();
    }

    const PendingMoney creation{
        .RequestId = QUuid::createUuid(), .PreparationId = m_quote->preparation, .Operation = PendingMoney::Create};
    try {
        m_bridge.Money.Remember(creation);
        CreatRoomManager::instance->AwaitRoom();
        // Whatever becomes of the answer.
        const auto refresh = work.AtEnd(PublicLobbyBridge::RefreshBalance);
        m_quote.reset();
        const Json body{{"preparationId", ToJson(creation.PreparationId)}, {"password", *password}};
        Settle(creation, co_await work(m_bridge.Client.Send(creation.Operation, body, {}, creation.RequestId)));
    } catch (const std::exception& failure) {
        // The link may be gone, but the player has not signed out.
        work.ThrowIfOver();
        Tell(PublicPrizeDraft::CodeOf(failure));
    }
    ShowPrice();
}

void RoomCreation::Settle(const PendingMoney& creation, const LobbyReply& reply) {
    static const QSet<QString> refusals{"InsufficientBalance", "QuoteStale", "QuoteExpired", "IntentExpired",
                                        "BaseCostUnsupported"};
    if (reply.Code == "Created") {
        PublicLobbyClient::Require(reply);
        m_bridge.Money.Forget(creation.RequestId);
        return Finish(m_bridge.isStartEnabled ? "اتاق رقابت عمومی ساخته شد."
                                              : "اتاق رقابت ساخته شد؛ شروع بازی روی این سرور هنوز فعال نیست.");
    }
    if (refusals.contains(reply.Code))
        m_bridge.Money.Forget(creation.RequestId);
    Tell(reply.Code);
}

void RoomCreation::Tell(const QString& code) const {
    // A notice would cover the button that asks for the outcome.
    if (m_bridge.Money.HasPending())
        m_bridge.OpenPending(PublicPrizeDraft::Error(code));
    else
        PublicLobbyBridge::Notify(code);
}

void RoomCreation::Finish(const QString& notice) const {
    emit NetworkManager::instance->lobbyEvents->roomCreated();
    PublicLobbyBridge::ToastText(notice);
}

} // namespace Dravelin::Competitions
