#pragma once

#include "assets/AssetDeliveryService.h"
#include "engine/scene/Component.h"
#include "media/AssetSource.h"

namespace Dravelin {

/// Shows a bar while, and only while, the asset service is downloading what it needs to be ready.
class EntryDownloadProgressView : public Component {
    Q_OBJECT
    /// From 0 to 1.
    ELEMENT(downloadSlider)

public:
    void Configure(QQuickItem* slider);
    void SetSource(AssetSource value);

protected:
    void OnCreated() override { Present({}); }
    void OnShown() override { Follow(); }
    void OnFrame() override { Follow(); }
    void OnHidden() override { Present({}); }

private:
    void Follow();
    void Present(const AssetDeliveryProgress& progress);

    AssetSource m_source;
};

} // namespace Dravelin
