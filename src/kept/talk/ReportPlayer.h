#pragma once

#include "engine/scene/Component.h"

namespace Dravelin {

/// Finds the saved records of the rooms' voice.
class ReportPlayer : public Component {
    Q_OBJECT

public:
    Q_INVOKABLE void LoadFiles();
};

} // namespace Dravelin
