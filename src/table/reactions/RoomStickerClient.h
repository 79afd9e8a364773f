#pragma once

#include "engine/scene/Component.h"
#include "net/Neighbours.h"
#include "services/hub/ResultsClient.h"

namespace Dravelin {

struct RoomReactionPacket;

/// Sends the player's stickers to the room, one at a time, and shows everybody's on the cards of those who sent them.
/// What it knows holds for one connection to the room and one account, and is forgotten with either. Main thread only.
class RoomStickerClient : public Component, public StickerNeighbour {
    Q_OBJECT
    SCENE_INSTANCE(RoomStickerClient, active)

public:
    static constexpr double AnswerSeconds = 12;

    /// Hides `source`, which the sticker was chosen on, once the room has taken it. Tells the player why it has not.
    void Send(QQuickItem* source, int pack, const QString& member);
    bool IsSending() const { return !m_pending.isNull(); }

    void Receive(RoomConnection& source, qint64 sourceEpoch, const QString& encoded) override;

protected:
    void OnCreated() override;
    void OnFrame() override;
    void OnDestroyed() override;

private:
    bool IsBoundTo(const RoomConnection* room) const;
    void Rebind();
    void AskWhetherSupported();
    void Say(const RoomReactionPacket& packet);
    void ReceiveReceipt(const QString& code);
    void ReceiveEvent(const RoomReactionPacket& event);
    void EndSending();

    QPointer<RoomConnection> m_room;
    qint64 m_epoch = 0;
    std::optional<ResultsContext> m_account;
    /// The question whether the room takes stickers; null until it was asked.
    QUuid m_capability;
    bool m_isSupported = false;

    /// The sticker that waits for its receipt.
    QUuid m_pending;
    QPointer<QQuickItem> m_source;
    Timer m_answerLimit;

    /// Oldest first.
    QList<QUuid> m_seenEvents;
};

} // namespace Dravelin
