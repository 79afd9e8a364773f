#pragma once

#include <QString>

#include <optional>

namespace Dravelin::NewScenariosClient {

namespace ScenarioPresentationNames {
/// The title of an ability, whose name may begin with the scenario's own, as in "zive.trade".
std::optional<QString> TryGetAbilityName(int scenarioId, const QString& ability);
/// For what was done in a game; one that is not known was at least a success.
QString AbilityName(int scenarioId, const QString& ability);
} // namespace ScenarioPresentationNames

namespace ScenarioHistoryPresentation {
/// Whether the works of a past game are those of a newer scenario. Only that tells, since both kinds have a scenario 8.
bool IsNewArchive(int scenarioId, const QString& works);
} // namespace ScenarioHistoryPresentation

} // namespace Dravelin::NewScenariosClient
