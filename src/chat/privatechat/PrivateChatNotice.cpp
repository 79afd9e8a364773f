#include "chat/privatechat/PrivateChatNotice.h"

#include "chat/privatechat/PrivateChatDriver.h"
#include "settings/Dal.h"
#include "ui/floating/AiAgentController.h"

#include <numbers>

namespace Dravelin::PrivateChat {

QML_COMPONENT(PrivateChatNotice)

namespace {

constexpr double BlinkSeconds = 1.5;
constexpr double PulseSeconds = 1.8;

} // namespace

void PrivateChatNotice::OnShown() {
    const PrivateChatDriver* driver = PrivateChatDriver::Active;
    if (!driver)
        return;
    connect(driver, &PrivateChatDriver::freshMessage, this, [this] {
        // Whoever has switched this off still sees the mark of what is unread.
        if (m_sinceMessage >= PulseSeconds && Dal::GetEnableMessageNotification())
            m_sinceMessage = 0;
    });
    // The next account is not told of the last one's messages.
    connect(driver, &PrivateChatDriver::sessionEnded, this,
            [this] { m_sinceMessage = std::max(m_sinceMessage, BlinkSeconds); });
}

void PrivateChatNotice::OnFrame() {
    const PrivateChatDriver* driver = PrivateChatDriver::Active;
    const bool hasUnread = driver && driver->hasUnread;
    if (m_sinceMessage >= PulseSeconds && hasUnread == m_hasUnread)
        return;
    m_hasUnread = hasUnread;
    m_sinceMessage += Time::UnscaledDelta();
    const bool isBlinking = m_sinceMessage < BlinkSeconds;
    const bool isRed = isBlinking ? int(4 * m_sinceMessage) % 2 == 0 : hasUnread;
    const double beat = std::fmod(m_sinceMessage, 0.6) / 0.6;
    const bool isPulsing = m_sinceMessage < PulseSeconds;
    Show(isRed ? 1 : 0, isPulsing ? 1 + 0.1 * std::sin(std::numbers::pi * beat) : 1);
}

void PrivateChatNotice::Show(qreal red, qreal scale) {
    if (agent && (red != redness || scale != m_shownScale))
        agent->SetNotificationVisual(red, scale);
    m_shownScale = scale;
    Publish(redness, red);
}

} // namespace Dravelin::PrivateChat
