#include "services/hub/AccountContext.h"

#include "api/GemTurn.h"
#include "api/LoginRequestPaths.h"
#include "core/Contract.h"
#include "services/hub/ServiceHub.h"
#include "services/legacy/MorvaneService.h"
#include "settings/GameState.h"

namespace Dravelin {

namespace {

/// The live session, when it belongs to the account that is signed in.
SessionPtr SignedInSession() {
    const SessionPtr session = CurrentAccountSession();
    const bool isSignedIn = session && AccountMark(session->UserId, session->Token).Find();
    return isSignedIn && ServiceHub::Instance->IsActive() && GameState::instance->IsActive() ? session : nullptr;
}

/// What a reward or a purchase may have changed of the account.
struct Profile {
    int ID = 0;
    int Gem = 0;
    int AccType = 0;
    std::optional<int> Avatar;
    bool LoginOk = false;
    RECORD(ID, Gem | AtLeast(0), AccType | AtLeast(0), Avatar, LoginOk)
};

Task<ApiResult<Profile>> ReadProfile(const UserBackend& main, const QString& username, int user, CancellationToken ct) {
    using LoginRequestPaths::Encode;
    const QString path =
        QString("services/getBaseData?username=%1&TokenDB=%2").arg(Encode(username), Encode(main.UserToken()));
    return main.Read(path, ct, [user](const QString& answer) {
        const auto profile = Contract().Read<Profile>(answer);
        Require(profile.LoginOk && profile.ID == user, "The profile is another account's.");
        return profile;
    });
}

Task<bool> Refresh(AccountContext context, CancellationToken ct) {
    // Another call may be changing the gems, and this would bring back those of before.
    const GemTurn turn = co_await NextGemTurn();
    const AccountMark account = context.Account();
    const auto known = [&] {
        const auto record = account.Find();
        return std::tuple(record->Gem, record->AccType, record->Avatar);
    };
    constexpr int attempts = 2;
    for (int attempt = 0; attempt < attempts && context.IsCurrent(); ++attempt) {
        const auto before = known();
        // The context may be on another role.
        const UserBackend main = AccountContext::ReadFor(EndpointId::Main).value().Backend();
        const ApiResult<Profile> fresh = co_await ReadProfile(main, account.Find()->Username, context.UserId, ct);
        if (!context.IsCurrent())
            break;
        if (fresh.IsFailure()) {
            // Whoever has asked may not ask again.
            MorvaneService::instance->RefreshBalance();
            break;
        }
        if (known() == before)
            co_return account.Change([&](LoginData& record) {
                record.Gem = fresh.Value().Gem;
                record.AccType = fresh.Value().AccType;
                record.Avatar = fresh.Value().Avatar.value_or(record.Avatar);
            });
    }
    co_return false;
}

} // namespace

std::optional<AccountContext> AccountContext::Read(EndpointId endpoint) {
    const SessionPtr session = SignedInSession();
    if (!session || !ServiceHub::Instance->IsAvailable(endpoint))
        return std::nullopt;
    AccountContext context;
    context.UserId = session->UserId;
    context.Token = session->Token;
    context.Session = session;
    context.m_transport = std::make_shared<ApiUserTransport>(ServiceHub::Instance->GetClient(endpoint));
    context.m_hub = ServiceHub::Instance;
    return context;
}

AssetDeliveryService* AccountContext::Assets() const {
    return m_hub ? m_hub->AssetDelivery() : nullptr;
}

bool AccountContext::IsCurrent() const {
    return Session == SignedInSession();
}

Task<bool> AccountContext::RefreshProfile(CancellationToken ct) const {
    return Refresh(*this, ct);
}

} // namespace Dravelin
