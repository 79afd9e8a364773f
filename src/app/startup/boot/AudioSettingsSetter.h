#pragma once

#include "engine/scene/Component.h"

namespace Dravelin {

/// The boot scene's controller: puts the sound output at 48 kHz before anything plays, and then loads the main scene.
/// An output that cannot be reset, or never reports back, only delays that.
class AudioSettingsSetter : public Component {
    Q_OBJECT
    SETTING(QString, targetSceneName, {})

public:
    QString TargetSceneName() const { return targetSceneName.trimmed().isEmpty() ? "mainScene" : targetSceneName; }

protected:
    void OnCreated() override;
    void OnFrame() override;

private:
    void Set48k();
    void CompleteStartup();

    bool completed = false;
    double resetDeadline = 0;
};

} // namespace Dravelin
