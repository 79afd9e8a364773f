#include "net/Credentials.h"

#include "app/settings/Dal.h"
#include "app/settings/GameState.h"
#include "engine/Platform.h"

namespace Dravelin {

QStringList LoginFields(const QString& username) {
    return {username, Dal::GetTokenDB(), Platform::Current().device->Identifier(),
            QString::number(GameState::instance->BuildVersion())};
}

QString SignedInUsername() {
    const auto& account = GameState::instance->CashUserData;
    return account ? account->Username : Dal::GetUserName();
}

} // namespace Dravelin
