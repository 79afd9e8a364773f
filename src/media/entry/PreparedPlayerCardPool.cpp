/*
 * Keeps a reserve of hidden player cards, so that a screen can take finished ones instead of
 * copying the template itself. PrepareAsync waits for the first filling, and from then on
 * InstantiateOrTake serves cards of the same template from the reserve. Taking a card, or
 * destroying an issued one, calls EnsureFill, which runs at most one filling routine at a time.
 */
#include "media/entry/PreparedPlayerCardPool.h"

#include "engine/scene/Stage.h"

namespace Dravelin {

namespace {

constexpr int MaxCards = 32;

QQuickItem* NewElement(const QString& name, QQuickItem* parent) {
    auto* element = new QQuickItem(parent);
    element->setObjectName(name);
    return element;
}

} // namespace

PreparedPlayerCardPool* PreparedPlayerCardPool::GetOrCreate(QQmlComponent* source, int count,
                                                            const QString& environment) {
    if (!source || count < 1 || count > MaxCards || environment.isEmpty())
        throw std::invalid_argument("Invalid player-card reserve configuration.");
    if (instance) {
        // The reserve is configured once; a later call has to repeat the same template, count and
        // environment to get it.
        if (instance->m_template != source || instance->m_capacity != count || instance->m_identity != environment)
            throw std::logic_error("Restart the application before changing the prepared player-card reserve.");
        return instance;
    }

    QQuickItem* holder = NewElement("Zentar Prepared Player Cards", Stage::Current().DesignArea());
    auto* pool = addComponent<PreparedPlayerCardPool>(holder);
    pool->m_template = source;
    pool->m_capacity = count;
    pool->m_identity = environment;
    // New cards are created under this hidden element and stay out of sight until Take moves them.
    pool->m_parking = NewElement("Unused cards", holder);
    hide(pool->m_parking);
    return pool;
}

QQuickItem* PreparedPlayerCardPool::InstantiateOrTake(QQmlComponent* source, QQuickItem* parent) {
    // Without a suitable reserve, the caller gets a plain copy that has no ticket and isn't
    // counted.
    const bool isPooled = instance && !instance->m_stopping && instance->m_isPrepared && instance->m_template == source;
    return isPooled && source && parent ? instance->Take(parent) : instantiate(source, parent);
}

Task<> PreparedPlayerCardPool::PrepareAsync(CancellationToken waiter) {
    ThrowIfCancelled(waiter);
    if (m_stopping)
        throw std::logic_error("PreparedPlayerCardPool is disposed.");
    if (m_isPrepared)
        co_return;
    // A preparation that is done although m_isPrepared is false has failed, so it is replaced to
    // let this call try again.
    if (m_firstPreparation.IsDone())
        m_firstPreparation = {};
    EnsureFill();
    // Fill doesn't get the waiter's token, so cancelling this wait leaves the filling running for
    // others.
    co_await WaitOrCancel(m_firstPreparation, waiter);
}

void PreparedPlayerCardPool::Retired(PreparedPlayerCardTicket* ticket) {
    // Once Stop has emptied the set, retiring tickets are not found and start no filling.
    if (m_issued.remove(ticket))
        EnsureFill();
}

QQuickItem* PreparedPlayerCardPool::CreateCard() {
    QQuickItem* card = instantiate(m_template, m_parking);
    if (!card)
        throw std::runtime_error("The player-card template cannot be copied.");
    addComponent<PreparedPlayerCardTicket>(card);
    ++m_createdCount;
    return card;
}

QQuickItem* PreparedPlayerCardPool::Take(QQuickItem* parent) {
    m_ready.removeAll(nullptr);
    // An empty reserve doesn't make the caller wait: the card is created on the spot.
    QQuickItem* card = m_ready.isEmpty() ? CreateCard() : m_ready.dequeue().get();
    auto* ticket = componentOf<PreparedPlayerCardTicket>(card);
    // Set only now, so a card destroyed while still parked doesn't report to the pool.
    ticket->Owner = this;
    m_issued.insert(ticket);
    ++m_takenCount;
    moveUnder(card, parent);
    EnsureFill();
    return card;
}

void PreparedPlayerCardPool::EnsureFill() {
    if (!m_stopping && !m_filling.IsRunning() && !IsFull())
        m_filling = StartRoutine(Fill());
}

Routine PreparedPlayerCardPool::Fill() {
    // At most one card is created per frame, which spreads the cost of the copies.
    co_await NextFrame();
    while (!IsFull()) {
        try {
            m_ready.enqueue(CreateCard());
        } catch (const std::exception& error) {
            // Reaches waiters of the first preparation; in a later refill that is already settled,
            // and the error is just logged.
            m_firstPreparation.TryFail(std::current_exception());
            Log::Error("AssetWarmup", "Player-card preparation failed: " + ErrorTypeName(error));
            co_return;
        }
        co_await NextFrame();
    }
    // Set before the waiters are released, as they may ask for a card at once.
    m_isPrepared = true;
    m_firstPreparation.TrySet();
}

void PreparedPlayerCardPool::Stop() {
    // Comes first, so that nothing that follows can start another filling.
    m_stopping = true;
    m_filling.Stop();
    m_firstPreparation.TryCancel();
    m_issued.clear();
    m_ready.clear();
}

void PreparedPlayerCardTicket::OnDestroyed() {
    if (Owner)
        Owner->Retired(this);
}

} // namespace Dravelin
