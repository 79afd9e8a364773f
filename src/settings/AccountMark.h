#pragma once

#include "protocol/records/LoginData.h"

namespace Dravelin {

/// The cached account; an empty one before the first sign-in. A sign-out leaves it.
const LoginData& CachedAccount();

/// The account that is signed in, remembered before a wait to find and change it afterwards:
///
///     [owner = AccountMark()](int gems) { owner.Change([&](LoginData& account) { account.Gem = gems; }); }
///
/// Main thread only.
class AccountMark {
public:
    /// The cached account as it is now.
    AccountMark();
    AccountMark(int id, QString token) : m_id(id), m_token(std::move(token)) {}

    /// None once the account has signed out or another has signed in.
    std::shared_ptr<const LoginData> Find() const;

    /// Changes the cached record, stores it and emits `GameState::accountChanged`, by which every page that shows the
    /// account draws itself anew. False, and nothing changes, when the account is no longer signed in.
    bool Change(const std::function<void(LoginData&)>& change) const;
    /// Puts the whole record in the cached one's place, as the backend has sent it again, with the token it had. False
    /// also when the record is not a signed-in one of this account.
    bool Renew(LoginData fresh) const;

private:
    int m_id;
    QString m_token;
};

} // namespace Dravelin
