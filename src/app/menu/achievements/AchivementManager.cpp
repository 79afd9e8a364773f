#include "app/menu/achievements/AchivementManager.h"

#include "services/legacy/CallParts.h"
#include "settings/GameState.h"

namespace Dravelin {

QML_COMPONENT(AchivementManager)

void AchivementManager::OnCreated() {
    connect(GameState::instance, &GameState::accountChanged, this, &AchivementManager::UpdateAchivementManager);
}

void AchivementManager::UpdateAchivementManager() {
    std::optional<QList<AchivementModelServer>> states;
    try {
        states = Reply::Parse<QList<AchivementModelServer>>(CachedAccount().AchivementModelStr);
    } catch (const JsonError& error) {
        Log::Warning("Achievements", QString("The account's progress cannot be read: ") + error.what());
        return;
    }
    if (!states) {
        ResetProgress();
        states.emplace();
    }
    for (const AchivementModelServer& state : std::as_const(*states)) {
        if (AchivementModel* definition = Find(state.id)) {
            definition->curent = state.curent;
            definition->isUsed = state.isUsed;
        }
    }
    emit updated();
}

void AchivementManager::Define(const QList<AchivementModel>& definitions) {
    Achivements = definitions;
    ResetProgress();
    UpdateAchivementManager();
}

AchivementModel* AchivementManager::Find(int id) {
    const auto found = std::ranges::find(Achivements, id, &AchivementModel::id);
    return found == Achivements.end() ? nullptr : &*found;
}

void AchivementManager::ResetProgress() {
    for (AchivementModel& definition : Achivements) {
        definition.curent = 0;
        definition.isUsed = false;
    }
}

} // namespace Dravelin
