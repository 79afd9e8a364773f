#include "settings/GameState.h"

#include "core/Setting.h"
#include "protocol/ClientAccessPolicy.h"
#include "settings/Dal.h"

namespace Dravelin {

QML_COMPONENT(GameState)

GameState::GameState()
    : ApplicationVersion(Setting<ClientSettings>().version), Version(ApplicationVersion.toFloat()),
      LanguageIndex(Setting<ClientSettings>().language), Store(Setting<ClientSettings>().store),
      website(Setting<ClientSettings>().website), encrypt(Setting<ClientSettings>().cipher) {}

int GameState::BuildVersion() const {
    return ClientAccessPolicy::BuildVersion(ApplicationVersion);
}

std::shared_ptr<const LoginData> GameState::SignedInAccount() const {
    return CashUserData && CashUserData->LoginOk && !m_isSignedOut ? CashUserData : nullptr;
}

void GameState::SetAccount(LoginData data) {
    m_isSignedOut = false;
    CashUserData = std::make_shared<LoginData>(std::move(data));
    ChangeAccount([](LoginData&) {});
}

void GameState::ChangeAccount(const std::function<void(LoginData&)>& change) {
    change(*CashUserData);
    Dal::SetLoginData(*CashUserData);
    emit accountChanged();
}

} // namespace Dravelin
