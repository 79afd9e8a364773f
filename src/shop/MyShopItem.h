#pragma once

#include "engine/scene/Component.h"

namespace Dravelin {

/// The offer that once turned gems into keys.
class MyShopItem : public Component {
    Q_OBJECT
    SETTING_AS(int, gemRequirment, GemRequirment, 0)
    SETTING_AS(int, keyValue, KeyValue, 0)

public:
    Q_INVOKABLE void ConvertGemtoKey();
};

} // namespace Dravelin
