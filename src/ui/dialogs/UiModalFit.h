#pragma once

#include "engine/scene/Component.h"

namespace Dravelin {

/// Scales a panel down, never up, so that it fits inside this component's element with a margin.
class UiModalFit : public Component {
    Q_OBJECT
    ELEMENT_AS(panel, Panel)

protected:
    void OnShown() override { Fit(); }
    void OnLateFrame() override { Fit(); }

private:
    void Fit();
};

} // namespace Dravelin
