#pragma once

#include "engine/scene/Component.h"
#include "engine/scene/Living.h"

namespace Dravelin {

/// Marks an element that a page keeps free for the quick-access button. The button stands there while the page is
/// shown, unless the player has dragged it away.
class QuickAccessPlace : public Component {
    Q_OBJECT
    SHOWN_VALUE(bool, isTaken, s_isTaken)

public:
    /// That of a shown page, if there is one.
    static const QQuickItem* Shown();
    /// Whether the button comes to these places.
    static void SetTaken(bool isTaken);

private:
    static inline bool s_isTaken = false;
    Living<QuickAccessPlace> m_living{this};
};

} // namespace Dravelin
