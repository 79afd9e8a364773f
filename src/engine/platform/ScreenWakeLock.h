#pragma once

#include <QObject>
#include <QVariant>

#include <memory>

class QDBusPendingCall;

namespace Dravelin {

/// Keeps the desktop from blanking or locking the screen while the game is the active application: a player may talk
/// and listen for minutes without touching anything. The program owns it. Without a session bus it does nothing.
class ScreenWakeLock : public QObject {
public:
    /// Talks over the D-Bus connection of that name; without one, over the session bus.
    explicit ScreenWakeLock(QString connectionName = {});
    ~ScreenWakeLock() override;

private:
    void Follow(Qt::ApplicationState state);
    QDBusPendingCall CallScreenSaver(const QString& method, const QVariantList& arguments) const;

    const QString m_connectionName;
    /// Its answer is the cookie that ends it again. The end of the process ends it too.
    std::unique_ptr<QDBusPendingCall> m_inhibition;
};

} // namespace Dravelin
