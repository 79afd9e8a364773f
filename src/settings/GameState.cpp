#include "settings/GameState.h"

#include "core/Setting.h"
#include "protocol/ClientAccessPolicy.h"

namespace Dravelin {

QML_COMPONENT(GameState)

GameState::GameState()
    : ApplicationVersion(Setting<ClientSettings>().version), Version(ApplicationVersion.toFloat()),
      LanguageIndex(Setting<ClientSettings>().language), Store(Setting<ClientSettings>().store),
      website(Setting<ClientSettings>().website), encrypt(Setting<ClientSettings>().cipher) {}

int GameState::BuildVersion() const {
    return ClientAccessPolicy::BuildVersion(ApplicationVersion);
}

std::shared_ptr<LoginData> GameState::AccountIfStill(int id, const QString& token) const {
    return CashUserData && CashUserData->ID == id && CashUserData->Token == token ? CashUserData : nullptr;
}

} // namespace Dravelin
