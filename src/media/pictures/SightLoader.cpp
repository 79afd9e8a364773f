#include "media/pictures/SightLoader.h"

namespace Dravelin {

void SightLoader::Reset() {
    m_visible = false;
    Unload();
}

void SightLoader::OnFrame() {
    if (!m_firstCheck.IsRunning() && m_nextCheck.Pass())
        Check();
}

// A new row has neither its parent nor its place before the frame's layout: until then all rows seem to be in sight.
void SightLoader::CheckAfterLayout() {
    if (!IsActive() || m_firstCheck.IsRunning())
        return;
    m_firstCheck = After(EndOfFrame(), [this] {
        m_clips.Collect(Target());
        Check();
    });
}

void SightLoader::Check() {
    if (!CanLoad() || m_clips.IsInView(*Target()) == m_visible)
        return;
    if (m_visible)
        Reset();
    else
        m_visible = Load();
}

} // namespace Dravelin
