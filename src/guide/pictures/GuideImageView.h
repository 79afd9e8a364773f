#pragma once

#include "core/Scope.h"
#include "guide/pictures/GuideImages.h"
#include "media/pictures/SightLoader.h"

namespace Dravelin::Guide {

/// Shows a picture of the guide on its target while that is scrolled into sight, and the fallback otherwise.
class GuideImageView : public SightLoader {
    Q_OBJECT
    ELEMENT(target)
    SETTING(QImage, fallback, {})
    Q_PROPERTY(bool isLoaded READ IsLoaded NOTIFY published)

public:
    /// The record of a scenario, or of a role of it, as a list gives it.
    Q_INVOKABLE void Bind(const QVariantMap& record, int scenario, bool isRole);

    bool IsLoaded() const { return bool(m_lease); }

protected:
    QQuickItem* Target() const override { return target; }
    bool CanLoad() const override { return target && m_isBound; }
    bool Load() override;
    void Unload() override;
    void OnCreated() override { Unload(); }

private:
    Task<> LoadAsync();

    bool m_isBound = false;
    GuideImage m_image;
    int m_scenario = -1;
    bool m_isRole = false;
    LoadScope m_load{this};
    GuideImageLease m_lease;
};

} // namespace Dravelin::Guide
