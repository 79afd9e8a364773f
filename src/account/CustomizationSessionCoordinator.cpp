/*
 * Holds the current session and its owned items, and takes them from NotLoaded through Loading to
 * Ready or Failed. A first load and a change both go through BeginLoading and FinishLoading, so
 * callers of EnsureReadyAsync can wait for either on `m_load`. A refresh leaves the state at Ready
 * and replaces the items only if no later reading has begun. After a wait, the tasks ask whether
 * their session has ended before they touch a member.
 */
#include "account/CustomizationSessionCoordinator.h"

#include "account/Appearance.h"
#include "account/CustomizationService.h"
#include "account/ShopCatalogPolicy.h"
#include "api/GemTurn.h"

namespace Dravelin {

using enum CustomizationLoadState;

namespace {

ApiError NotReady() {
    return {ApiErrorKind::Busy, "Ownership is not ready."};
}

// Only emojis may be switched off; in the other groups the item can only be put on. An avatar such
// as 2945 is refused, because the server assigns it and the player cannot choose it.
bool MayBeSwitched(int group, int item, bool active) {
    return ShopCatalogPolicy::IsSupportedGroup(group) && item >= 0 && !ShopCatalogPolicy::IsOwnershipOnly(group) &&
           (active || group == CustomizationGroup::Emoji) &&
           (group != CustomizationGroup::Avatar || !SelfProfileAppearanceResolver::IsManuallyAssignedAvatar(item));
}

/// The session ended after the request had gone out.
ShopChangeResult Abandoned() {
    ShopChangeResult result{SessionChangedError(), SessionChangedError()};
    result.OperationError->OperationMayHaveCompleted = true;
    return result;
}

} // namespace

CustomizationSessionCoordinator::CustomizationSessionCoordinator(
    std::shared_ptr<ICustomizationItemsTransport> transport, std::function<QString()> username)
    : m_transport(std::move(transport)), m_username(std::move(username)) {
    if (!m_transport)
        throw std::invalid_argument("transport");
}

// The session ends with the coordinator, so a task that finds its session alive after a wait may go on using `this`.
CustomizationSessionCoordinator::~CustomizationSessionCoordinator() {
    Dispose();
}

SessionPtr CustomizationSessionCoordinator::BeginSession(const QString& realm, int userId, const QString& token) {
    // A loop, because an end callback runs inside EndSession and may itself begin a session.
    // Disposal is tested afterwards for the same reason.
    while (m_session)
        EndSession();
    if (m_isDisposed)
        throw std::logic_error("CustomizationSessionCoordinator is disposed.");
    const std::scoped_lock lock(m_sessionMutex);
    m_session = std::make_shared<CustomizationSession>(realm, userId, token);
    m_state = NotLoaded;
    return m_session;
}

void CustomizationSessionCoordinator::EndSession() {
    SessionPtr ended;
    {
        // The lock covers only the swap. The callbacks run by Cancel below may call Session, which
        // takes the same mutex and would otherwise block for ever.
        const std::scoped_lock lock(m_sessionMutex);
        ended.swap(m_session);
    }
    RevokeItems();
    m_load.TrySet(SessionChangedError());
    m_state = SignedOut;
    m_lastError.reset();
    m_isChanging = false;
    // Cancel comes last because a callback may begin a new session, whose state any later line
    // here would overwrite.
    if (ended)
        ended->m_ended.Cancel();
}

void CustomizationSessionCoordinator::Dispose() {
    // Set before the session ends, so that an end callback which tries to begin another session
    // gets the exception.
    m_isDisposed = true;
    EndSession();
}

SessionPtr CustomizationSessionCoordinator::Session() const {
    const std::scoped_lock lock(m_sessionMutex);
    return m_session;
}

Task<ApiResult<bool>> CustomizationSessionCoordinator::EnsureReadyAsync(SessionPtr session) {
    if (!IsCurrent(session))
        co_return SessionChangedError();
    if (m_state == Ready)
        co_return ApiResult<bool>::Ok(true);
    if (m_state != Loading) {
        // State and completion are renewed before the load starts, so a second caller finds
        // Loading and joins instead of starting its own load.
        BeginLoading();
        Forget(LoadAsync(session));
    }
    // Waits on a copy, since a later BeginLoading replaces `m_load`.
    const ApiResult<bool> outcome = co_await Completion(m_load);
    co_return session->IsEnded() ? SessionChangedError() : outcome;
}

Task<ApiResult<bool>> CustomizationSessionCoordinator::RefreshAsync(SessionPtr session) {
    // Outside Ready there are no old items to keep, so the call becomes a load or joins the
    // running one. A session that is not current gets its error there as well.
    if (!IsCurrent(session) || m_state != Ready)
        co_return co_await EnsureReadyAsync(session);
    const quint64 reading = ++m_reading;
    const CustomizationService service({m_transport, session->Token}, session);
    const ApiResult<std::shared_ptr<OwnedItems>> loaded = co_await service.LoadOwnedItemsAsync();
    if (session->IsEnded())
        co_return SessionChangedError();
    if (loaded.IsFailure())
        co_return ApiError(loaded.Error());
    // If two refreshes take readings 5 and 6, only the answer to 6 is stored; the caller of 5
    // still gets a success. A change moves the number on too, so items read before it cannot
    // replace those read after it.
    if (reading == m_reading) {
        RevokeItems();
        m_items = loaded.Value();
    }
    co_return ApiResult<bool>::Ok(true);
}

ApiResult<MemoryOwnershipView> CustomizationSessionCoordinator::Read(const SessionPtr& session) const {
    if (!IsCurrent(session))
        return SessionChangedError();
    // After a failed load the caller gets that load's error. In the states NotLoaded and Loading
    // there is none, and the answer is NotReady.
    if (m_state != Ready)
        return m_lastError.value_or(NotReady());
    return ApiResult<MemoryOwnershipView>::Ok(MemoryOwnershipView(m_items));
}

Task<ShopChangeResult> CustomizationSessionCoordinator::BuyOrActivateAsync(SessionPtr session, int group, int item,
                                                                           CancellationToken token) {
    // While the items are unknown the change is refused either way; what is sold is then refused as busy.
    const bool isPurchase = m_items ? !m_items->Find(group, item) : ShopCatalogPolicy::IsPublic(group, item);
    return ChangeAsync(session, {group, item, true, isPurchase}, token);
}

Task<ShopChangeResult> CustomizationSessionCoordinator::SetOwnedActiveAsync(SessionPtr session, int group, int item,
                                                                            bool active, CancellationToken token) {
    return ChangeAsync(session, {group, item, active, false}, token);
}

Task<ShopChangeResult> CustomizationSessionCoordinator::ChangeAsync(SessionPtr session, Change change,
                                                                    CancellationToken token) {
    // A refusal is also told as the refresh error when the session has changed or the items are
    // not ready. An invalid or cancelled change in the state Ready leaves that field empty,
    // because the owned items still stand.
    if (const std::optional<ApiError> refusal = Refusal(session, change, token))
        co_return {refusal, refusal->Kind == ApiErrorKind::SessionChanged || m_state != Ready ? refusal : std::nullopt};

    // Nothing is awaited between the check and these two steps, so a second change already finds
    // Loading and is refused as busy.
    m_isChanging = true;
    BeginLoading();
    // With an avatar, too, the gems are read that the account then shows.
    const bool tellsGems = change.isPurchase || change.group == CustomizationGroup::Avatar;
    // The turn is a local, so it is held over the change and both readings until the task ends.
    const GemTurn turn = tellsGems ? co_await NextGemTurn() : nullptr;
    // The request has not gone out yet, so the error does not say that the change may have been
    // made.
    if (session->IsEnded())
        co_return {SessionChangedError(), SessionChangedError()};
    const CustomizationService service({m_transport, session->Token}, session);
    const auto cancellation = CancellationSource::LinkedTo({token, session->Ended()});
    const ApiResult<bool> operation = co_await (
        change.isPurchase ? service.BuyAsync(m_username(), change.group, change.item, cancellation.Token())
                          : service.SetActiveAsync(change.group, change.item, change.active, cancellation.Token()));
    if (session->IsEnded())
        co_return Abandoned();

    // The readings follow a failed operation too, as the server may have made the change all the
    // same. Both are awaited before the session is tested, because `service` is a local and must
    // outlive its tasks.
    auto readingProfile = service.ReadChangeStateAsync(change.group, change.item);
    const ApiResult<std::shared_ptr<OwnedItems>> items = co_await service.LoadOwnedItemsAsync();
    const ApiResult<ConfirmedProfile> profile = co_await readingProfile;
    if (session->IsEnded())
        co_return Abandoned();
    m_isChanging = false;
    FinishLoading(items);

    ShopChangeResult result{.RefreshError = m_lastError,
                            .SyncVersion = std::max(operation.UserSyncVersion(), profile.UserSyncVersion())};
    if (operation.IsFailure())
        result.OperationError = operation.Error();
    if (profile.IsSuccess()) {
        result.ConfirmedGem = profile.Value().Gem;
        result.ConfirmedAvatar = profile.Value().Avatar;
    }
    const MemoryCustomizationItem* now = m_items ? m_items->Find(change.group, change.item) : nullptr;
    const bool showsAsWanted = now && now->IsActive == change.active;
    // A failure that may have completed counts as committed when the fresh items show the item as
    // wanted; `OperationError` stays set even then. After a certain refusal no signal goes out,
    // even if the item is active. If the reading failed, `now` is null and only a successful
    // operation counts.
    if (operation.IsSuccess() || (operation.Error().OperationMayHaveCompleted && showsAsWanted))
        emit AppearanceCommitted(session, result.SyncVersion.value_or(0));
    co_return result;
}

std::optional<ApiError> CustomizationSessionCoordinator::Refusal(const SessionPtr& session, const Change& change,
                                                                 const CancellationToken& token) const {
    if (!IsCurrent(session))
        return SessionChangedError();
    if (token.stop_requested())
        return ApiError(ApiErrorKind::Cancelled, "Change cancelled before dispatch.");
    if (change.isPurchase ? !ShopCatalogPolicy::IsPublic(change.group, change.item)
                          : !MayBeSwitched(change.group, change.item, change.active))
        return ApiError(ApiErrorKind::InvalidRequest, "Unsupported shop item.");
    if (m_state == Ready)
        return std::nullopt;
    // Both answers are of the kind Busy and differ only in their message. A failed load ends here
    // as well, so changes stay refused until EnsureReadyAsync has succeeded.
    return m_isChanging || !change.isPurchase ? ApiError(ApiErrorKind::Busy, "Ownership is being reconciled.")
                                              : NotReady();
}

Task<> CustomizationSessionCoordinator::LoadAsync(SessionPtr session) {
    const CustomizationService service({m_transport, session->Token}, session);
    const ApiResult<std::shared_ptr<OwnedItems>> loaded = co_await service.LoadOwnedItemsAsync();
    // An answer for an ended session must not reach FinishLoading, where it would replace the
    // state of the session after it. No reading number is needed, since neither a change nor a
    // refresh starts its own reading while the state is Loading.
    if (!session->IsEnded())
        FinishLoading(loaded);
}

void CustomizationSessionCoordinator::BeginLoading() {
    RevokeItems();
    ++m_reading;
    m_state = Loading;
    m_lastError.reset();
    // The old completion may already carry an earlier outcome, which new waiters would take for
    // theirs.
    m_load = {};
}

void CustomizationSessionCoordinator::FinishLoading(ApiResult<std::shared_ptr<OwnedItems>> loaded) {
    // A failure gives a null pointer here, so `m_items` is set only in the state Ready.
    m_items = loaded.ValueOrDefault();
    m_state = loaded.IsSuccess() ? Ready : Failed;
    if (loaded.IsFailure())
        m_lastError = loaded.Error();
    // Settled last, so that whoever waited finds the items and the state in place. BeginLoading
    // has cleared `m_lastError`, so an error here comes from this load.
    m_load.TrySet(m_lastError ? *m_lastError : ApiResult<bool>::Ok(true));
}

void CustomizationSessionCoordinator::RevokeItems() {
    // The member is emptied before Revoke runs, so `m_items` does not point to revoked items even
    // during that call.
    if (m_items)
        std::exchange(m_items, nullptr)->Revoke();
}

} // namespace Dravelin
