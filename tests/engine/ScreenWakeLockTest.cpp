#include "engine/platform/ScreenWakeLock.h"
#include "tests/support/SceneTest.h"

#include <QDBusConnection>
#include <QDBusServer>
#include <QGuiApplication>

namespace Dravelin {
namespace {

/// The desktop's end of a direct connection. Its cookies count from 1.
class ScreenSaver : public QObject {
    Q_OBJECT
    Q_CLASSINFO("D-Bus Interface", "org.freedesktop.ScreenSaver")

public:
    uint given = 0;
    QSet<uint> held;

public slots:
    uint Inhibit(const QString&, const QString&) { return *held.insert(++given); }
    void UnInhibit(uint cookie) { held.remove(cookie); }
};

TEST_F(SceneTest, TheScreenStaysAwakeOnlyWhileTheGameIsActive) {
    ScreenSaver saver;
    QDBusServer desktop("unix:tmpdir=/tmp");
    bool isReady = false;
    QObject::connect(&desktop, &QDBusServer::newConnection, &saver, [&](QDBusConnection game) {
        isReady = game.registerObject("/org/freedesktop/ScreenSaver", &saver, QDBusConnection::ExportAllSlots);
    });
    ASSERT_TRUE(QDBusConnection::connectToPeer(desktop.address(), "desktop").isConnected());
    const auto disconnect = qScopeGuard([] { QDBusConnection::disconnectFromPeer("desktop"); });
    ASSERT_TRUE(WaitFor([&] { return isReady; }));

    const ScreenWakeLock lock("desktop");
    // The first inhibition is given up before its cookie has arrived.
    for (const auto state :
         {Qt::ApplicationActive, Qt::ApplicationInactive, Qt::ApplicationActive, Qt::ApplicationActive})
        emit qGuiApp->applicationStateChanged(state);
    // Without a bus between them the two calls may change places.
    EXPECT_TRUE(WaitFor([&] { return saver.given == 2 && saver.held.size() == 1; }));
    emit qGuiApp->applicationStateChanged(Qt::ApplicationHidden);
    EXPECT_TRUE(WaitFor([&] { return saver.held.isEmpty(); }));
    EXPECT_EQ(saver.given, 2);
}

} // namespace
} // namespace Dravelin

#include "ScreenWakeLockTest.moc"
