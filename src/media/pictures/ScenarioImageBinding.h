#pragma once

#include "media/pictures/MappedImageBinding.h"

namespace Dravelin {

/// Shows a scenario's picture: that of a newer one by the image id which the catalogue gives it, any other by its own
/// id.
class ScenarioImageBinding : public MappedImageBinding {
    Q_OBJECT
    Q_PROPERTY(int scenario MEMBER m_scenario WRITE SetScenario)
    /// It is a classic one, even if the catalogue has a newer one of the same id.
    Q_PROPERTY(bool classic MEMBER m_isClassic WRITE SetClassic)

public:
    void BindLegacy(int index) { Assign(m_identity, {index, false}); }
    void BindImageId(int imageId) { Assign(m_identity, {imageId, true}); }

protected:
    void OnCreated() override;
    std::optional<QString> LookUp(const AssetCatalogRegistry& registry) const override;
    QString UnmappedMessage() const override;
    void ReportUnmapped() override;

private:
    struct Identity {
        int id = -1;
        bool usesImageId = false;
        bool operator==(const Identity&) const = default;
    };

    void SetScenario(int scenario);
    void SetClassic(bool classic);
    void BindScenario();

    int m_scenario = -1;
    bool m_isClassic = false;
    bool m_isComplete = false;
    Identity m_identity;
};

} // namespace Dravelin
