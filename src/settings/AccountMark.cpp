#include "settings/AccountMark.h"

#include "settings/GameState.h"

namespace Dravelin {

const LoginData& CachedAccount() {
    static const LoginData nobody;
    return GameState::instance && GameState::instance->CashUserData ? *GameState::instance->CashUserData : nobody;
}

AccountMark::AccountMark() : AccountMark(CachedAccount().ID, CachedAccount().Token) {}

std::shared_ptr<const LoginData> AccountMark::Find() const {
    const auto account = GameState::instance ? GameState::instance->SignedInAccount() : nullptr;
    return account && account->ID == m_id && account->Token == m_token ? account : nullptr;
}

bool AccountMark::Change(const std::function<void(LoginData&)>& change) const {
    if (!Find())
        return false;
    GameState::instance->ChangeAccount(change);
    return true;
}

bool AccountMark::Renew(LoginData fresh) const {
    if (!Find() || !fresh.LoginOk || fresh.ID != m_id)
        return false;
    fresh.Token = m_token;
    GameState::instance->SetAccount(std::move(fresh));
    return true;
}

} // namespace Dravelin
