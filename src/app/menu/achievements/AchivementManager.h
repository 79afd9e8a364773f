#pragma once

#include "engine/scene/Component.h"
#include "protocol/records/Achievements.h"

namespace Dravelin {

/// The rewarded achievements with the signed-in player's state of each, which follows the cached account. The main
/// scene owns it.
class AchivementManager : public Component {
    Q_OBJECT
    SCENE_INSTANCE(AchivementManager, instance)

public:
    QList<AchivementModel> Achivements;

    /// Copies the cached account's progress into the definitions. A text that cannot be read changes nothing.
    void UpdateAchivementManager();
    /// Takes the backend's definitions in place of the present ones, with the cached account's progress.
    void Define(const QList<AchivementModel>& definitions);
    AchivementModel* Find(int id);

signals:
    void updated();

protected:
    void OnCreated() override;

private:
    void ResetProgress();
};

} // namespace Dravelin
