#pragma once

#include "localserver/accounts/Account.h"
#include "localserver/accounts/StateFile.h"

#include <deque>

namespace Dravelin::Local {

/// All accounts of the local servers, which outlive a restart. `Services` owns it, and every service uses it on that
/// thread. An account stays at its address for as long as the store lives.
class AccountStore {
public:
    /// The account that is there from the start, for whoever tries the game.
    static constexpr auto ReadyUsername = "player";
    static constexpr auto ReadyPassword = "dravelin";
    static constexpr auto ReadyMobile = "9120000000";
    /// An administrator's, with the same password.
    static constexpr auto AdministratorUsername = "manager";

    explicit AccountStore(StateFile& state);
    AccountStore(const AccountStore&) = delete;

    std::deque<Account>& All() { return m_accounts; }
    Account& Ready() { return m_accounts.front(); }
    /// The administrator's account, made when first asked for.
    Account& Administrator();

    /// None when there is no such account. Names match in any case.
    Account* ById(int id);
    Account* ByUsername(const QString& username);
    Account* ByDisplayName(const QString& displayName);
    Account* ByMobile(const QString& mobile);
    Account* ByToken(const QString& token);
    /// The account of that name, if the token is one of its own.
    Account* Authenticate(const QString& username, const QString& token);

    /// An adult's account with the gems, keys and items that everybody starts with. Not saved yet.
    Account& Create(const QString& username, const QString& password, const QString& displayName, bool isMan = true);
    /// Signs the account in on one more device.
    QString IssueToken(Account& account);

    /// Saves the accounts with all other state: call it once, after the last change that belongs together.
    void Save() const { m_state.Save(); }

private:
    Account* Find(const std::function<bool(const Account&)>& matches);
    void CreateReadyAccount();

    StateFile& m_state;
    std::deque<Account> m_accounts;
};

} // namespace Dravelin::Local
