#include "media/pictures/ScenarioImageBinding.h"

#include "scenarios/catalog/ScenarioCatalogState.h"

namespace Dravelin {

using NewScenariosClient::ScenarioCatalogState;

QML_COMPONENT(ScenarioImageBinding)

void ScenarioImageBinding::OnCreated() {
    connect(&ScenarioCatalogState::Combined(), &ScenarioCatalogState::Changed, this,
            &ScenarioImageBinding::BindScenario);
    m_isComplete = true;
    BindScenario();
}

void ScenarioImageBinding::SetScenario(int scenario) {
    m_scenario = scenario;
    BindScenario();
}

void ScenarioImageBinding::SetClassic(bool classic) {
    m_isClassic = classic;
    BindScenario();
}

void ScenarioImageBinding::BindScenario() {
    if (!m_isComplete)
        return;
    const ScenarioCatalogState& catalogue = ScenarioCatalogState::Combined();
    if (!m_isClassic && catalogue.IsNewScenario(m_scenario))
        BindImageId(catalogue.TryGetScenario(m_scenario)->ImageId);
    else if (!m_isClassic && m_scenario == GameMode::Zive)
        // Players meet it in their past games, too, where no server has announced it.
        BindImageId(m_scenario);
    else if (m_scenario >= 0)
        BindLegacy(m_scenario);
    else
        Clear();
}

std::optional<QString> ScenarioImageBinding::LookUp(const AssetCatalogRegistry& registry) const {
    return m_identity.usesImageId ? registry.TryGetScenarioImageKey(m_identity.id)
                                  : registry.TryGetLegacyScenarioImageKey(m_identity.id);
}

QString ScenarioImageBinding::UnmappedMessage() const {
    return QString("Unknown scenario image %1 %2")
        .arg(m_identity.usesImageId ? "ImageId" : "legacy index")
        .arg(m_identity.id);
}

void ScenarioImageBinding::ReportUnmapped() {
    // A newer one that no server has announced yet.
    if (!m_identity.usesImageId && m_identity.id > GameMode::Masson)
        return;
    static Throttle nextToast(3);
    Warn("ScenarioImage", nextToast, "خطا در بارگذاری تصویر سناریو؛ دوباره تلاش کنید.");
}

} // namespace Dravelin
