#include "chat/privatechat/PrivateChatHost.h"

#include "chat/privatechat/PrivateChatOptions.h"
#include "chat/privatechat/window/PrivateChatWindow.h"
#include "core/Setting.h"
#include "settings/GameState.h"
#include "shell/pages/Page.h"
#include "ui/Toast.h"
#include "ui/UiAccessRules.h"
#include "ui/floating/AiAgentController.h"
#include "ui/floating/FloatingChatWindow.h"

namespace Dravelin::PrivateChat {

QML_COMPONENT(PrivateChatHost)
QML_COMPONENT(ProfileChatEntry)

namespace {

/// The shares of the screen that the window takes until the player resizes it.
constexpr qreal Width = 0.88;
constexpr qreal Height = 0.78;

} // namespace

bool PrivateChatHost::IsAvailable() {
    return Setting<PrivateChatOptions>().IsAvailable();
}

void PrivateChatHost::OpenPeer(qint64 userId) {
    const PrivateChatDriver* driver = PrivateChatDriver::Active;
    if (userId <= 0 || !UiAccessRules::CheckPrivateChat() ||
        (driver && driver->Account() && driver->Account()->UserId == userId))
        return;
    if (Active)
        Active->OpenWindow(userId);
    else
        Toast::Show("پنجرهٔ پیام در دسترس نیست.");
}

void PrivateChatHost::Toggle() {
    if (isShown(window->Element()))
        Close();
    else
        Open();
}

void PrivateChatHost::Close() {
    window->Close();
}

void PrivateChatHost::OpenWindow(qint64 peer) {
    if (!UiAccessRules::CheckPrivateChat())
        return;
    PrivateChatDriver* driver = PrivateChatDriver::Active;
    if (!driver || !driver->Session()) {
        Toast::Show(driver ? driver->UnavailableMessage() : "راه‌انداز چت در دسترس نیست.");
        if (driver)
            driver->Refresh();
        return;
    }
    if (agent)
        agent->SetOpen(false);
    auto* made = window->Make().value<QQuickItem*>();
    auto* frame = componentOf<FloatingChatWindow>(made);
    auto* view = componentOf<PrivateChatWindow>(made);
    if (!frame || !view)
        return Toast::Show("بازکردن پیام‌ها انجام نشد.");
    if (!frame->SafeArea())
        frame->Configure(made->parentItem(), "private", Width, Height);
    if (peer > 0)
        view->OpenPeer(peer);
    window->Open();
}

void PrivateChatHost::OnFrame() {
    Publish(isAllowed, IsAvailable() && !UiAccessRules::PrivateChatBlocked());
    if (!isAllowed && isShown(window->Element()))
        Close();
}

void ProfileChatEntry::Bind(int userId) {
    m_target = userId;
    Refresh();
}

void ProfileChatEntry::Refresh() {
    Publish(isOffered, m_target > 0 && m_target != CachedAccount().ID && PrivateChatHost::Active &&
                           PrivateChatHost::Active->isAllowed);
}

} // namespace Dravelin::PrivateChat
