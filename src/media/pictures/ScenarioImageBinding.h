#pragma once

#include "media/pictures/MappedImageBinding.h"

namespace Dravelin {

/// Shows a scenario's picture, by the index of a classic scenario or by the image id of a newer one.
class ScenarioImageBinding : public MappedImageBinding {
    Q_OBJECT

public:
    Q_INVOKABLE void BindLegacy(int index) { Bind(index, false); }
    Q_INVOKABLE void BindImageId(int imageId) { Bind(imageId, true); }
    void Bind(int id, bool modern) { Assign(m_identity, {id, modern}); }

protected:
    std::optional<QString> LookUp(const AssetCatalogRegistry& registry) const override;
    QString UnmappedMessage() const override;
    void ReportUnmapped() override;

private:
    struct Identity {
        int id = -1;
        bool usesImageId = false;
        bool operator==(const Identity&) const = default;
    };

    Identity m_identity;
};

} // namespace Dravelin
