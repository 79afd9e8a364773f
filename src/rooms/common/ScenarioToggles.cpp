#include "rooms/common/ScenarioToggles.h"

namespace Dravelin {

QList<int> ScenarioToggles::CheckedScenarios() const {
    QList<int> ids;
    for (int id = 0; const QQuickItem* toggle : TogglesById()) {
        if (isChecked(toggle))
            ids.append(id);
        ++id;
    }
    return ids;
}

void ScenarioToggles::CheckScenarios(const QList<int>& ids) {
    for (int id = 0; QQuickItem * toggle : TogglesById())
        setChecked(toggle, ids.contains(id++));
}

std::array<QQuickItem*, 8> ScenarioToggles::TogglesById() const {
    return {tglTofangdar, tglMozakere, tglBazpors, tglPedarKhande, tglJack, tglZudiac, tglFact, tglMasson};
}

} // namespace Dravelin
