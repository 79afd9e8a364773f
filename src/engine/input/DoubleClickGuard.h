#pragma once

#include <QObject>
#include <QPointer>

class QQuickWindow;

namespace Dravelin {

/// Drops the second half of a double click whose first half opened or closed a page or dialog: it was not meant for
/// whatever has come to lie under the pointer. The window owns it.
class DoubleClickGuard : public QObject {
public:
    explicit DoubleClickGuard(QQuickWindow* window);

    bool eventFilter(QObject* watched, QEvent* event) override;

private:
    QQuickWindow* m_window;
    QPointer<QObject> m_frontAtPress;
    bool m_frontChanged = false;
};

} // namespace Dravelin
