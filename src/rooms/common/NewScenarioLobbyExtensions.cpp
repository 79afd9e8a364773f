#include "rooms/common/NewScenarioLobbyExtensions.h"

#include "rooms/common/RoomRules.h"
#include "scenarios/catalog/ScenarioCatalogState.h"

namespace Dravelin::NewScenariosClient {

QML_COMPONENT(NewScenarioLobbyExtensions)

void NewScenarioLobbyExtensions::OnCreated() {
    connect(&ScenarioCatalogState::Combined(), &ScenarioCatalogState::Changed, this, [this] {
        if (IsActive())
            Refresh();
    });
}

QList<int> NewScenarioLobbyExtensions::Selected() const {
    QList<int> ids;
    for (const Cell& cell : m_cells.Records()) {
        if (cell.isOn)
            ids.append(cell.id);
    }
    std::ranges::sort(ids);
    return ids;
}

void NewScenarioLobbyExtensions::SetSelection(const QList<int>& ids) {
    m_chosen = ids;
    Draw();
}

void NewScenarioLobbyExtensions::Choose(int id, bool isOn) {
    if (!multiple)
        m_chosen.clear();
    m_chosen.removeAll(id);
    if (isOn)
        m_chosen.append(id);
    Draw();
    emit changed(id, isOn);
}

void NewScenarioLobbyExtensions::Refresh() {
    const int before = selection;
    Draw();
    if (selection != before && selection >= 0)
        emit changed(selection, true);
}

void NewScenarioLobbyExtensions::Draw() {
    const QList<int> offered = Offered();
    QList<int> on = m_chosen;
    if (!multiple && !offered.isEmpty() && !offered.contains(on.value(0, -1)))
        on = {std::ranges::min(offered)};
    QList<Cell> cells;
    for (const int id : offered)
        cells.append({id, RoomRules::ScenarioName(id), on.contains(id)});
    m_cells.Set(cells);
    Publish(selection, multiple || offered.isEmpty() ? -1 : on.first());
}

QList<int> NewScenarioLobbyExtensions::Offered() const {
    const ScenarioCatalogState& catalogue = ScenarioCatalogState::Combined();
    QList<int> ids;
    for (int id = 0; id <= GameMode::LastNewer; ++id) {
        if (GameMode::IsOlder(id) ? catalogue.TryGetPilotAvailability(id).value_or(true) : catalogue.IsNewScenario(id))
            ids.append(id);
    }
    if (catalogue.SupportsDisplayOrder())
        std::ranges::sort(ids, {}, [&](int id) { return std::pair(catalogue.DisplayIndex(id), id); });
    else if (descending)
        std::ranges::reverse(ids);
    return ids;
}

} // namespace Dravelin::NewScenariosClient
