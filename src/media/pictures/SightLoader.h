#pragma once

#include "core/Throttle.h"
#include "engine/scene/Component.h"
#include "media/pictures/ScrollClips.h"

namespace Dravelin {

/// Loads something only while the element that shows it is scrolled into sight, so that a long list holds what the rows
/// on screen need alone.
class SightLoader : public Component {
    Q_OBJECT

protected:
    virtual QQuickItem* Target() const = 0;
    /// There is something to load, and what shows it is ready.
    virtual bool CanLoad() const = 0;
    /// False when it must be tried again.
    virtual bool Load() = 0;
    virtual void Unload() = 0;

    /// For when there is something else to load.
    void CheckAfterLayout();
    /// Gives back what was loaded. In sight it is loaded anew.
    void Reset();

    void OnShown() override { CheckAfterLayout(); }
    void OnFrame() override;
    void OnHidden() override { Reset(); }

private:
    void Check();

    ScrollClips m_clips;
    /// A load was started since the element last came into sight.
    bool m_visible = false;
    Throttle m_nextCheck{0.1};
    RoutineHandle m_firstCheck;
};

} // namespace Dravelin
