/*
 * Places the caller's import lines and child elements into a fixed QML scene at %1 and %2.
 * UIManager may name blockingLoader before it is declared, since QML ids hold across the whole
 * component.
 */
#include "tests/support/net/RoomTest.h"

namespace Dravelin {

QQuickItem* RoomTest::LoadNetworkScene(const QString& children, const QString& imports) {
    return Load(QString(R"(
        import Dravelin.Net
        import Dravelin.Settings
        import Dravelin.Shell
        import Dravelin.Ui
        %1
        Item {
            anchors.fill: parent
            GameState {}
            UIManager { panelLoader: blockingLoader }
            GameAudio {}
            NetworkManager {}
            ProfanityFilter {}
            %2
            BlockingLoader { id: blockingLoader; visible: false }
            ToastView {}
        })")
                    .arg(imports, children));
}

} // namespace Dravelin
