#pragma once

#include "account/SessionEndWatch.h"
#include "core/Task.h"
#include "engine/scene/Component.h"

namespace Dravelin {

class AssetDeliveryService;
class DeliveredEmojiView;

/// Plays the emoji that a player sends over that player's card, a few at a time. They end with the account session.
class RoomEmojiPlayer : public Component {
    Q_OBJECT
    /// Counts as 1 to 8. The oldest emoji makes room for a new one.
    SETTING(int, maximumConcurrent, 4)

public:
    /// Plays once, as large as `target`. Whatever goes wrong, the emoji is simply not seen.
    Q_INVOKABLE void Play(int id, QQuickItem* target);
    void Play(AssetDeliveryService* assets, SessionPtr owner, int id, QQuickItem* target);
    void Clear();

    int ActiveCount() const { return int(m_slots.size()); }

protected:
    void OnHidden() override { Clear(); }
    void OnDestroyed() override { Clear(); }

private:
    Task<> LoadAsync(QPointer<DeliveredEmojiView> view, AssetDeliveryService* assets, int id);
    void Release(QPointer<DeliveredEmojiView> view);

    /// Oldest first.
    QList<QPointer<DeliveredEmojiView>> m_slots;
    SessionEndWatch m_session;
};

} // namespace Dravelin
