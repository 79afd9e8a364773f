#pragma once

#include "engine/scene/Component.h"

namespace Dravelin {

/// Makes its button the microphone's switch. Whoever runs the voice binds the signal.
class PushButton : public Component {
    Q_OBJECT

public:
    bool Pushed = false;

signals:
    void microphoneToggled();

protected:
    void OnStarted() override;
};

} // namespace Dravelin
