#pragma once

#include "account/CustomizationSessionCoordinator.h"
#include "api/ApiClient.h"
#include "core/Setting.h"
#include "tests/support/local/LocalServersTest.h"

namespace Dravelin {

/// The local servers' ready account, with a session begun and nothing loaded.
class AccountTest : public LocalServersTest {
public:
    SessionPtr Begin(Local::Account& who) {
        return coordinator->BeginSession("test", who.profile.ID, servers->Accounts().IssueToken(who));
    }

    Local::Account& account = servers->Accounts().Ready();
    std::shared_ptr<ApiClient> api =
        std::make_shared<ApiClient>(Setting<ApiOptions>().endpoints[0], Setting<ApiOptions>(), [] { return ""; });
    std::shared_ptr<ICustomizationItemsTransport> transport =
        std::make_shared<ApiCustomizationItemsTransport>(api.get());
    std::unique_ptr<CustomizationSessionCoordinator> coordinator =
        std::make_unique<CustomizationSessionCoordinator>(transport, [this] { return account.profile.Username; });
    SessionPtr session = Begin(account);
};

} // namespace Dravelin
