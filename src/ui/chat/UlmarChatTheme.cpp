#include "ui/chat/UlmarChatTheme.h"

#include "core/storage/Preferences.h"

namespace Dravelin {

QML_COMPONENT(UlmarChatTheme)

namespace {

const QString StoredMode = "UlmarChat.Appearance.Theme";

} // namespace

void UlmarChatTheme::Recall() {
    if (!rememberSelection)
        return;
    m_mode = Preferences::Device().Get<int>(StoredMode).value_or(m_mode) == Dark ? Dark : Light;
    emit modeChanged();
}

void UlmarChatTheme::SetMode(UlmarChatThemeMode mode) {
    if (!rememberSelection) {
        m_mode = mode;
        return emit modeChanged();
    }
    Preferences::Device().Set<int>(StoredMode, mode, Preferences::Plain);
    Preferences::Device().Save();
    for (UlmarChatTheme* theme : Living<UlmarChatTheme>::All())
        theme->Recall();
}

} // namespace Dravelin
