#pragma once

#include "realtime/store/SqliteRealtimeLocalStore.h"

namespace Dravelin::PrivateChat {

/// The user's messages on disk, and besides how far each peer has read them, and which have reached the peer's device.
class ChatLocalStore : public Realtime::SqliteRealtimeLocalStore {
public:
    ChatLocalStore(const QString& databasePath, qint64 owner);

    /// Makes the folder, too, for its owner alone.
    Task<> InitializeAsync() override;

    Task<bool> ContainsMessageAsync(qint64 messageId);
    /// A mark never moves back.
    Task<> SavePeerReadAsync(Realtime::ReadReceiptReceived receipt);
    Task<qint64> LoadPeerReadAsync(qint64 conversationId);
    Task<> SaveDeliveredAsync(qint64 conversationId, qint64 messageId);
    /// The latest messages of the conversation that have reached the peer's device.
    Task<QSet<qint64>> LoadDeliveredAsync(qint64 conversationId);

private:
    const QString m_path;
};

} // namespace Dravelin::PrivateChat
