#pragma once

#include "engine/scene/Component.h"

#include <array>

namespace Dravelin {

/// The base of a controller with one toggle for each classic scenario. A ScenarioGrid fills them in.
class ScenarioToggles : public Component {
    Q_OBJECT
    ELEMENT(tglTofangdar)
    ELEMENT(tglMozakere)
    ELEMENT(tglBazpors)
    ELEMENT(tglPedarKhande)
    ELEMENT(tglJack)
    ELEMENT(tglZudiac)
    ELEMENT(tglFact)
    ELEMENT(tglMasson)

protected:
    /// The ids whose toggles are on, ascending.
    QList<int> CheckedScenarios() const;
    void CheckScenarios(const QList<int>& ids);

private:
    std::array<QQuickItem*, 8> TogglesById() const;
};

} // namespace Dravelin
