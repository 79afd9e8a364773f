#pragma once

#include "core/Task.h"
#include "engine/scene/Component.h"

#include <QQueue>
#include <QSet>

namespace Dravelin {

class PreparedPlayerCardTicket;

/// A reserve of player cards, made one a frame ahead of time so that entering a room does not stall, and refilled as
/// cards are destroyed. There is one, outside the scene, for as long as the stage is open.
class PreparedPlayerCardPool : public Component {
    Q_OBJECT
    SCENE_INSTANCE(PreparedPlayerCardPool, instance)

public:
    /// Throws unless `count` is 1 to 32, and when the pool was made with other arguments.
    static PreparedPlayerCardPool* GetOrCreate(QQmlComponent* source, int count, const QString& environment);
    /// A card of the reserve if it is prepared and of this template; otherwise a new one.
    static QQuickItem* InstantiateOrTake(QQmlComponent* source, QQuickItem* parent);

    /// Ends when the reserve is full for the first time. Cancelling ends only the wait.
    Task<> PrepareAsync(CancellationToken waiter = {});
    void Retired(PreparedPlayerCardTicket* ticket);

    bool IsPrepared() const { return m_isPrepared; }
    int CreatedCount() const { return m_createdCount; }
    int TakenCount() const { return m_takenCount; }
    int ReadyCount() const { return int(m_ready.size()); }
    int IssuedCount() const { return int(m_issued.size()); }

protected:
    void OnQuitting() override { Stop(); }
    void OnDestroyed() override { Stop(); }

private:
    bool IsFull() const { return ReadyCount() + IssuedCount() >= m_capacity; }
    QQuickItem* CreateCard();
    QQuickItem* Take(QQuickItem* parent);
    void EnsureFill();
    Routine Fill();
    void Stop();

    QPointer<QQmlComponent> m_template;
    QPointer<QQuickItem> m_parking;
    QString m_identity;
    int m_capacity = 0;
    QQueue<QPointer<QQuickItem>> m_ready;
    QSet<PreparedPlayerCardTicket*> m_issued;
    RoutineHandle m_filling;
    Completion<> m_firstPreparation;
    bool m_stopping = false;
    bool m_isPrepared = false;
    int m_createdCount = 0;
    int m_takenCount = 0;
};

/// On every card of the pool: tells it when a card that it handed out is destroyed.
class PreparedPlayerCardTicket : public Component {
    Q_OBJECT

public:
    QPointer<PreparedPlayerCardPool> Owner;

protected:
    void OnDestroyed() override;
};

} // namespace Dravelin
