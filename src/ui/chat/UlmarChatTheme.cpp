#include "ui/chat/UlmarChatTheme.h"

#include "core/storage/Preferences.h"

namespace Dravelin {

QML_COMPONENT(UlmarChatTheme)

namespace {

const QString StoredMode = "UlmarChat.Appearance.Theme";

} // namespace

void UlmarChatTheme::OnCreated() {
    if (!rememberSelection)
        return;
    m_mode = Preferences::Device().Get<int>(StoredMode).value_or(m_mode) == Dark ? Dark : Light;
    emit modeChanged();
}

void UlmarChatTheme::SetMode(UlmarChatThemeMode mode) {
    m_mode = mode;
    if (rememberSelection) {
        Preferences::Device().Set<int>(StoredMode, mode, Preferences::Plain);
        Preferences::Device().Save();
    }
    emit modeChanged();
}

} // namespace Dravelin
