#pragma once

#include "engine/scene/Component.h"

namespace Dravelin {

/// Hears Back and Escape. One press goes to one handler: the active one whose element is drawn in front of all others.
///
///     BackHandler { onBack: page.visible = false }
class BackHandler : public Component {
    Q_OBJECT

public:
    /// The one that would hear a press now, if any.
    static BackHandler* Front();
    /// Returns whether any handler was there to hear it.
    static bool Press();
    /// Moves the focus on as Tab does, but never to what lies behind the front handler's element. Returns whether there
    /// is such a handler.
    static bool MoveFocus(bool forward);

signals:
    void back();

protected:
    void OnShown() override;
    void OnHidden() override;
};

} // namespace Dravelin
