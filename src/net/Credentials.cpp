#include "net/Credentials.h"

#include "engine/platform/Platform.h"
#include "settings/Dal.h"
#include "settings/GameState.h"

namespace Dravelin {

QStringList LoginFields(const QString& username) {
    return {username, Dal::GetTokenDB(), Platform::Current().device->Identifier(),
            QString::number(GameState::instance->BuildVersion())};
}

} // namespace Dravelin
