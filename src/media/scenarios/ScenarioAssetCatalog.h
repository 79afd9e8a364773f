#pragma once

#include "engine/sound/AudioClip.h"

#include <QHash>
#include <QImage>

namespace Dravelin::NewScenariosClient {

/// The newer scenarios' pictures and narrator lines that come with the client. Each is read when first asked for.
class ScenarioAssetCatalog {
public:
    /// None when the client was installed without them. It then cannot play the newer scenarios.
    static ScenarioAssetCatalog* Instance();

    explicit ScenarioAssetCatalog(QString folder) : m_folder(std::move(folder)) {}

    /// An unknown number gives the picture that stands for any ability.
    QImage GetAbilityImage(int id);
    /// An unknown number gives the placeholder.
    QImage GetScenarioImage(int imageId);
    /// Empty when the role has none. Only the pictures of the scenario that was last asked for are held.
    QImage TryGetRoleImage(int scenarioId, int roleId);
    /// A line in the voice of narrator 0, 1 or 2. Its name may come from a server. Empty when there is no such line.
    AudioClip TryGetVoice(int narrator, const QString& id) const;

private:
    QImage Picture(const QString& name) const { return QImage(QString("%1/scenarios/%2.png").arg(m_folder, name)); }

    QString m_folder;
    QHash<int, QImage> m_abilities;
    QHash<int, QImage> m_scenarios;
    QHash<int, QImage> m_roles;
    int m_rolesScenario = -1;
};

} // namespace Dravelin::NewScenariosClient
