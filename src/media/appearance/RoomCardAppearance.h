#pragma once

#include "account/SessionEndWatch.h"
#include "media/pictures/DeliveredSpriteView.h"

namespace Dravelin {

struct RoomUser;

/// Shows a member's avatar, or the tombstone of a dead one, and the frame on a player card. The binding outlives
/// hiding and ends with the account session. What cannot be loaded shows its fallback, without a notice.
class RoomCardAppearance : public Component {
    Q_OBJECT
    REFERENCE(Dravelin::DeliveredSpriteView, mainView)
    REFERENCE(Dravelin::DeliveredSpriteView, frameView)
    SETTING(QImage, avatarFallback, {})
    SETTING(QImage, frameFallback, {})
    SETTING(QImage, tombstoneFallback, {})

public:
    /// None for a negative id, unless `allowManual` and it is one of the avatars that the server assigns.
    static std::optional<QString> Key(const QString& prefix, int id, bool allowManual);

    void Configure(DeliveredSpriteView* main, DeliveredSpriteView* frame, const QImage& avatarMiss,
                   const QImage& frameMiss, const QImage& tombstoneMiss);
    /// With the hub's asset service and session. No member clears the card.
    void BindUser(const RoomUser* user);
    void Bind(AssetDeliveryService* service, SessionPtr owner, int avatar, int frame, int tombstone);
    /// Binds anew, and keeps a dead player dead.
    void RefreshUser(const RoomUser* user);
    void SetDead(bool value);
    void Clear();

    bool IsDead() const { return m_dead; }

protected:
    void OnShown() override { RenderSoon(); }
    void OnHidden() override { CancelRender(); }
    void OnDestroyed() override { Clear(); }

private:
    void CancelRender();
    void RenderSoon();
    void Render();
    Task<> ShowAsync(QPointer<DeliveredSpriteView> view, std::optional<QString> key);

    QPointer<AssetDeliveryService> m_assets;
    SessionEndWatch m_session;
    int m_avatarId = -1;
    int m_frameId = -1;
    int m_tombstoneId = -1;
    bool m_dead = false;
    RoutineHandle m_render;
};

} // namespace Dravelin
