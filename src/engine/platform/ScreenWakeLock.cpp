#include "engine/platform/ScreenWakeLock.h"

#include <QDBusConnection>
#include <QDBusPendingReply>
#include <QGuiApplication>

namespace Dravelin {

ScreenWakeLock::ScreenWakeLock(QString connectionName) : m_connectionName(std::move(connectionName)) {
    connect(qGuiApp, &QGuiApplication::applicationStateChanged, this, &ScreenWakeLock::Follow);
    Follow(QGuiApplication::applicationState());
}

ScreenWakeLock::~ScreenWakeLock() = default;

void ScreenWakeLock::Follow(Qt::ApplicationState state) {
    const bool isActive = state == Qt::ApplicationActive;
    if (isActive && !m_inhibition) {
        m_inhibition = std::make_unique<QDBusPendingCall>(
            CallScreenSaver("Inhibit", {QCoreApplication::applicationName(), QString("در حال بازی")}));
    } else if (!isActive && m_inhibition) {
        auto* answer = new QDBusPendingCallWatcher(*std::exchange(m_inhibition, nullptr), this);
        connect(answer, &QDBusPendingCallWatcher::finished, this, [this, answer] {
            if (const QDBusPendingReply<uint> cookie = *answer; cookie.isValid())
                CallScreenSaver("UnInhibit", {cookie.value()});
            answer->deleteLater();
        });
    }
}

QDBusPendingCall ScreenWakeLock::CallScreenSaver(const QString& method, const QVariantList& arguments) const {
    const QString service = "org.freedesktop.ScreenSaver";
    QDBusMessage call = QDBusMessage::createMethodCall(service, "/org/freedesktop/ScreenSaver", service, method);
    call.setArguments(arguments);
    const auto bus = m_connectionName.isEmpty() ? QDBusConnection::sessionBus() : QDBusConnection(m_connectionName);
    return bus.asyncCall(call);
}

} // namespace Dravelin
