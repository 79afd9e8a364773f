#pragma once

#include "services/hub/AccountContext.h"
#include "settings/GameState.h"

namespace Dravelin::Assistant {

/// The account that the chat window belongs to.
struct UlmarChatAccount : AccountContext {
    explicit UlmarChatAccount(const AccountContext& account)
        : AccountContext(account), Username(CachedAccount().Username) {}

    static std::optional<UlmarChatAccount> ReadCurrent() { return ReadFor<UlmarChatAccount>(EndpointId::Main); }

    QString Username;
};

} // namespace Dravelin::Assistant
