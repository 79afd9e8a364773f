#include "media/appearance/RoomCardAppearance.h"

#include "account/Appearance.h"
#include "media/AssetSource.h"
#include "protocol/rooms/RoomUser.h"
#include "services/hub/ServiceHub.h"

namespace Dravelin {

QML_COMPONENT(RoomCardAppearance)

namespace {

void ShowFallback(DeliveredSpriteView* view, const QImage& fallback) {
    if (view)
        view->Configure(view->target, fallback);
}

} // namespace

std::optional<QString> RoomCardAppearance::Key(const QString& prefix, int id, bool allowManual) {
    if (id >= 0 || (allowManual && SelfProfileAppearanceResolver::IsManuallyAssignedAvatar(id)))
        return prefix + QString::number(id);
    return std::nullopt;
}

void RoomCardAppearance::Configure(DeliveredSpriteView* main, DeliveredSpriteView* frame, const QImage& avatarMiss,
                                   const QImage& frameMiss, const QImage& tombstoneMiss) {
    Clear();
    mainView = main;
    frameView = frame;
    avatarFallback = avatarMiss;
    frameFallback = frameMiss;
    tombstoneFallback = tombstoneMiss;
}

void RoomCardAppearance::BindUser(const RoomUser* user) {
    if (user)
        Bind(FindAssets(), CurrentAccountSession(), user->AvatarIndex, user->AvatarFrameIndex, user->TombstoneIndex);
    else
        Clear();
}

void RoomCardAppearance::Bind(AssetDeliveryService* service, SessionPtr owner, int avatar, int frame, int tombstone) {
    Clear();
    if (!service || !service->IsReady() || !owner || owner->IsEnded())
        return;
    m_assets = service;
    m_avatarId = avatar;
    m_frameId = frame;
    m_tombstoneId = tombstone;
    m_session.Watch(owner, [this] { Clear(); });
    RenderSoon();
}

void RoomCardAppearance::RefreshUser(const RoomUser* user) {
    const bool wasDead = m_dead;
    BindUser(user);
    SetDead(wasDead);
}

void RoomCardAppearance::SetDead(bool value) {
    if (!m_session.Session() || value == m_dead)
        return;
    m_dead = value;
    ShowFallback(mainView, m_dead ? tombstoneFallback : avatarFallback);
    RenderSoon();
}

void RoomCardAppearance::Clear() {
    m_session.Stop();
    m_assets = nullptr;
    m_dead = false;
    CancelRender();
}

void RoomCardAppearance::CancelRender() {
    m_render.Stop();
    ShowFallback(mainView, m_dead ? tombstoneFallback : avatarFallback);
    ShowFallback(frameView, frameFallback);
}

// Not at once: the views are shown after this component, and a card is often marked dead right after it is bound.
void RoomCardAppearance::RenderSoon() {
    if (IsActive() && !m_render.IsRunning())
        m_render = After(EndOfFrame(), [this] { Render(); });
}

void RoomCardAppearance::Render() {
    if (!m_session.IsLive() || !m_assets || !m_assets->IsReady())
        return;
    Forget(ShowAsync(mainView, m_dead ? Key("tombstone/", m_tombstoneId, false) : Key("avatar/", m_avatarId, true)));
    Forget(ShowAsync(frameView, Key("frame/", m_frameId, false)));
}

Task<> RoomCardAppearance::ShowAsync(QPointer<DeliveredSpriteView> view, std::optional<QString> key) {
    if (!view || !key || view->CurrentKey() == *key)
        co_return;
    try {
        co_await view->BindAsync(m_assets, *key, {}, [session = m_session.Session()] { return !session->IsEnded(); });
    } catch (const std::exception& error) {
        view->Clear();
        Log::Warning("RoomAppearance", QString("Image unavailable: %1 (%2).").arg(*key, ErrorTypeName(error)));
    }
}

} // namespace Dravelin
