#pragma once

#include "engine/scene/Component.h"

namespace Dravelin {

/// Marks its element as a window that covers what lies behind it: no keys reach that, and the home video can rest.
class PopupWindow : public Component {
    Q_OBJECT

protected:
    void OnShown() override;
};

} // namespace Dravelin
