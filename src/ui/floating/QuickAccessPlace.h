#pragma once

#include "engine/scene/Living.h"

#include <QQuickItem>

namespace Dravelin {

/// What a page keeps free for the quick-access button. The button stands there while the page is shown, unless the
/// player has dragged it away.
class QuickAccessPlace : public QQuickItem {
    Q_OBJECT
    Q_PROPERTY(bool isTaken READ IsTaken NOTIFY taken)

public:
    /// That of a shown page, if there is one.
    static const QQuickItem* Shown();
    /// Whether the button comes to these places.
    static void SetTaken(bool isTaken);
    static bool IsTaken() { return s_isTaken; }

signals:
    void taken();

private:
    static inline bool s_isTaken = false;
    Living<QuickAccessPlace> m_living{this};
};

} // namespace Dravelin
