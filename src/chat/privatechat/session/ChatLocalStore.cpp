#include "chat/privatechat/session/ChatLocalStore.h"

#include <QDir>
#include <QFile>
#include <QFileInfo>

namespace Dravelin::PrivateChat {

using namespace Realtime;

namespace {

constexpr auto OwnerOnly = QFile::ReadOwner | QFile::WriteOwner;

void SavePeerRead(Database& database, const ReadReceiptReceived& receipt) {
    database.Execute("INSERT INTO DerazChatPeerRead (ConversationId, Sequence) VALUES (?, ?)"
                     " ON CONFLICT (ConversationId) DO UPDATE SET Sequence = MAX(Sequence, excluded.Sequence)",
                     receipt.ConversationId, receipt.UpToSequence);
}

} // namespace

ChatLocalStore::ChatLocalStore(const QString& databasePath, qint64 owner)
    : SqliteRealtimeLocalStore({.DatabasePath = databasePath, .UserId = owner, .SavePeerRead = SavePeerRead}),
      m_path(databasePath) {}

Task<> ChatLocalStore::InitializeAsync() {
    const QString folder = QFileInfo(m_path).path();
    QDir().mkpath(folder);
    QFile::setPermissions(folder, OwnerOnly | QFile::ExeOwner);
    if (QFile file(m_path); !file.exists() && file.open(QFile::WriteOnly))
        file.setPermissions(OwnerOnly);
    // The calls queue up behind each other.
    Task<> schema = SqliteRealtimeLocalStore::InitializeAsync();
    return [](Task<> first, Task<> second) -> Task<> {
        co_await first;
        co_await second;
    }(std::move(schema), RunExclusiveAsync([](Database& database) {
               database.Execute("CREATE TABLE IF NOT EXISTS DerazChatPeerRead"
                                " (ConversationId INTEGER PRIMARY KEY, Sequence INTEGER NOT NULL)");
               database.Execute("CREATE TABLE IF NOT EXISTS DerazChatDelivered"
                                " (MessageId INTEGER PRIMARY KEY, ConversationId INTEGER NOT NULL)");
           }));
}

Task<bool> ChatLocalStore::ContainsMessageAsync(qint64 messageId) {
    return RunExclusiveAsync([=](Database& database) {
        return Query(database, "SELECT 1 FROM Messages WHERE MessageId = ?", messageId).Next();
    });
}

Task<> ChatLocalStore::SavePeerReadAsync(ReadReceiptReceived receipt) {
    return RunExclusiveAsync([receipt](Database& database) { SavePeerRead(database, receipt); });
}

Task<qint64> ChatLocalStore::LoadPeerReadAsync(qint64 conversationId) {
    return RunExclusiveAsync([=](Database& database) {
        qint64 sequence = 0;
        if (Query row(database, "SELECT Sequence FROM DerazChatPeerRead WHERE ConversationId = ?", conversationId);
            row.Next())
            row.Read(sequence);
        return sequence;
    });
}

Task<> ChatLocalStore::SaveDeliveredAsync(qint64 conversationId, qint64 messageId) {
    return RunExclusiveAsync([=](Database& database) {
        database.Execute("INSERT OR IGNORE INTO DerazChatDelivered (MessageId, ConversationId) VALUES (?, ?)",
                         messageId, conversationId);
    });
}

Task<QSet<qint64>> ChatLocalStore::LoadDeliveredAsync(qint64 conversationId) {
    return RunExclusiveAsync([=](Database& database) {
        QSet<qint64> messages;
        for (Query rows(database,
                        "SELECT MessageId FROM DerazChatDelivered WHERE ConversationId = ?"
                        " ORDER BY MessageId DESC LIMIT 1000",
                        conversationId);
             rows.Next();) {
            qint64 id = 0;
            rows.Read(id);
            messages.insert(id);
        }
        return messages;
    });
}

} // namespace Dravelin::PrivateChat
