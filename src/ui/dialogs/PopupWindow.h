#pragma once

#include "engine/scene/Component.h"

namespace Dravelin {

/// Marks its element as a window that covers what lies behind it, so that the home video can rest meanwhile.
class PopupWindow : public Component {
    Q_OBJECT
};

} // namespace Dravelin
