#pragma once

#include "engine/scene/Living.h"
#include "media/AssetSource.h"
#include "media/pictures/DeliveredSpriteView.h"
#include "media/roles/RoleAssignment.h"

namespace Dravelin {

/// Shows the picture and name of a secret role. It asks every frame whether it still may, and otherwise shows nothing,
/// not even a fallback. A failed load is tried once more.
class AuthorizedRoleImageView : public Component {
    Q_OBJECT
    REFERENCE(Dravelin::DeliveredSpriteView, picture)
    ELEMENT(title)

public:
    void Configure(DeliveredSpriteView* image, QQuickItem* label);
    void SetSource(AssetSource value) { m_source = std::move(value); }
    void Bind(bool useModern, int scenarioId, int roleId, const QString& name, std::function<bool()> isCurrent);
    void Bind(RoleAssignment assignment);
    Q_INVOKABLE void Clear();

    bool HasAssignment() const { return m_assignment && m_assignment->Holds(); }
    std::exception_ptr LastError() const { return m_lastError; }

protected:
    void OnCreated() override { HidePixels(); }
    void OnShown() override { m_nextAttempt = 0; }
    void OnFrame() override;
    void OnHidden() override { StartOver(); }
    void OnDestroyed() override { Clear(); }

private:
    void StartOver();
    void HidePixels();
    void TryLoad();
    Task<> LoadAsync(AssetDeliveryService* service, QString key);
    void CountFailure(const std::exception& error);

    AssetSource m_source;
    std::optional<RoleAssignment> m_assignment;
    bool m_loading = false;
    bool m_stopped = false;
    int m_failures = 0;
    LoadScope m_load{this};
    double m_nextAttempt = 0;
    std::exception_ptr m_lastError;
};

/// Marks the views of the player's own role.
class SelfRoleImageView : public AuthorizedRoleImageView {
    Q_OBJECT

private:
    Living<SelfRoleImageView> m_living{this};
};

} // namespace Dravelin
