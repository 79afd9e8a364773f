#include "chat/assistant/UlmarChatHost.h"

#include "assistant/AssistantSettings.h"
#include "chat/assistant/UlmarChatAccount.h"
#include "chat/assistant/UlmarChatView.h"
#include "core/Setting.h"
#include "engine/platform/Platform.h"
#include "shell/pages/Page.h"
#include "ui/Toast.h"
#include "ui/floating/AiAgentController.h"
#include "ui/floating/FloatingChatWindow.h"

namespace Dravelin::Assistant {

QML_COMPONENT(UlmarChatHost)

namespace {

/// The shares of the screen that the window takes until the player resizes it.
constexpr qreal Width = 0.88;
constexpr qreal Height = 0.78;

} // namespace

bool UlmarChatHost::IsAvailable() {
    return !Setting<AssistantSettings>().addresses.isEmpty();
}

void UlmarChatHost::OnCreated() {
    if (IsAvailable())
        Platform::Current().pictures->RemoveOldShares();
}

void UlmarChatHost::Open() {
    if (isShown(window->Element()))
        return;
    const auto account = UlmarChatAccount::ReadCurrent();
    if (!account || account->Username.trimmed().isEmpty())
        return Toast::Show("ابتدا وارد حساب کاربری شوید.");
    if (m_session.Session() != account->Session) {
        window->Discard();
        m_session.Watch(account->Session, [this] {
            // A scene that closes ends the session too, when its pages are gone.
            if (window)
                window->Discard();
        });
    }
    if (agent)
        agent->SetOpen(false);
    try {
        auto* view = componentOf<UlmarChatView>(MakeWindow());
        window->Open();
        view->Connect(account->Username, account->Token);
    } catch (const std::exception& error) {
        Log::Warning("UlmarChatHost", "Open failed: " + ErrorTypeName(error));
        window->Close();
        Toast::Show("بازکردن Ulmar انجام نشد؛ دوباره تلاش کنید.");
    }
}

QQuickItem* UlmarChatHost::MakeWindow() {
    auto* made = window->Make().value<QQuickItem*>();
    auto* frame = componentOf<FloatingChatWindow>(made);
    if (!frame)
        throw std::runtime_error("The assistant's window is broken.");
    if (!frame->SafeArea())
        frame->Configure(made->parentItem(), "ulmar", Width, Height);
    return made;
}

} // namespace Dravelin::Assistant
