#include "media/scenarios/ScenarioAssetCatalog.h"

#include "core/Files.h"
#include "media/pictures/Placeholders.h"
#include "protocol/rooms/GameKinds.h"

#include <algorithm>

namespace Dravelin::NewScenariosClient {

namespace {

constexpr int Narrators = 3;
constexpr int LongestVoiceId = 24;

bool IsVoiceId(const QString& id) {
    const auto isDigit = [](QChar letter) { return letter >= '0' && letter <= '9'; };
    return !id.isEmpty() && id.size() <= LongestVoiceId && std::ranges::all_of(id, isDigit);
}

} // namespace

ScenarioAssetCatalog* ScenarioAssetCatalog::Instance() {
    static ScenarioAssetCatalog catalog(ArtFolder());
    return QFile::exists(catalog.m_folder + "/scenarios") ? &catalog : nullptr;
}

QImage ScenarioAssetCatalog::GetAbilityImage(int id) {
    if (id <= 0)
        id = 0;
    if (!m_abilities.contains(id)) {
        const QImage picture = Picture(QString("ability/%1").arg(id));
        if (picture.isNull() && id > 0)
            return GetAbilityImage(0);
        m_abilities.insert(id, picture);
    }
    return m_abilities[id];
}

QImage ScenarioAssetCatalog::GetScenarioImage(int imageId) {
    if (!m_scenarios.contains(imageId)) {
        const QImage picture = Picture(QString("scenario-image/%1").arg(imageId));
        if (picture.isNull())
            return Placeholders::Scenario();
        m_scenarios.insert(imageId, picture);
    }
    return m_scenarios[imageId];
}

QImage ScenarioAssetCatalog::TryGetRoleImage(int scenarioId, int roleId) {
    if (!GameMode::MayBeNewer(scenarioId))
        return {};
    if (std::exchange(m_rolesScenario, scenarioId) != scenarioId)
        m_roles.clear();
    if (!m_roles.contains(roleId)) {
        const QImage picture = Picture(QString("modern-role/%1/%2").arg(scenarioId).arg(roleId));
        if (picture.isNull())
            return {};
        m_roles.insert(roleId, picture);
    }
    return m_roles[roleId];
}

AudioClip ScenarioAssetCatalog::TryGetVoice(int narrator, const QString& id) const {
    if (narrator < 0 || narrator >= Narrators || !IsVoiceId(id))
        return {};
    return AudioClip::Open(QString("%1/sound/scenarios/%2/%3.ogg").arg(m_folder).arg(narrator).arg(id));
}

} // namespace Dravelin::NewScenariosClient
