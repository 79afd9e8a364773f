#include "realtime/store/SqliteRealtimeLocalStore.h"

#include "core/Log.h"
#include "realtime/store/StoreRows.h"

#include <QFile>

namespace Dravelin::Realtime {
namespace {

constexpr const char* Tables[] = {
    "CREATE TABLE IF NOT EXISTS LocalMetadata (Key TEXT NOT NULL PRIMARY KEY, Value TEXT NOT NULL)",
    "CREATE TABLE IF NOT EXISTS Conversations ("
    " ConversationId INTEGER NOT NULL PRIMARY KEY CHECK (ConversationId > 0),"
    " PeerUserId INTEGER NOT NULL DEFAULT 0,"
    " DisplayName TEXT NULL,"
    " DisplayNameRevision INTEGER NOT NULL DEFAULT 0,"
    " Type INTEGER NOT NULL DEFAULT 1,"
    " Status INTEGER NOT NULL DEFAULT 1,"
    " LastMessageSequence INTEGER NOT NULL DEFAULT 0 CHECK (LastMessageSequence >= 0),"
    " LastReadSequence INTEGER NOT NULL DEFAULT 0 CHECK (LastReadSequence >= 0),"
    " LastAppliedChangeId INTEGER NOT NULL DEFAULT 0 CHECK (LastAppliedChangeId >= 0),"
    " LastActivityUnixMs INTEGER NULL,"
    " CanSend INTEGER NOT NULL DEFAULT 1 CHECK (CanSend IN (0, 1)),"
    " CanRead INTEGER NOT NULL DEFAULT 1 CHECK (CanRead IN (0, 1)),"
    " RetentionMode INTEGER NOT NULL DEFAULT 1,"
    " RetentionDays INTEGER NULL,"
    " OldestAvailableSequence INTEGER NULL,"
    " PurgedThroughSequence INTEGER NOT NULL DEFAULT 0 CHECK (PurgedThroughSequence >= 0),"
    " PurgedBeforeUnixMs INTEGER NULL,"
    " RequiresHistoryReload INTEGER NOT NULL DEFAULT 0 CHECK (RequiresHistoryReload IN (0, 1)),"
    " IsArchived INTEGER NOT NULL DEFAULT 0 CHECK (IsArchived IN (0, 1)),"
    " ArchivedAtUnixMs INTEGER NULL,"
    " ArchivedThroughSequence INTEGER NOT NULL DEFAULT 0 CHECK (ArchivedThroughSequence >= 0),"
    " UpdatedAtUnixMs INTEGER NOT NULL)",
    "CREATE TABLE IF NOT EXISTS Messages ("
    " MessageId INTEGER NOT NULL PRIMARY KEY CHECK (MessageId > 0),"
    " ConversationId INTEGER NOT NULL CHECK (ConversationId > 0)"
    " REFERENCES Conversations (ConversationId) ON DELETE CASCADE,"
    " ConversationSequence INTEGER NOT NULL CHECK (ConversationSequence > 0),"
    " DeliveryId INTEGER NOT NULL DEFAULT 0,"
    " SenderUserId INTEGER NOT NULL,"
    " RecipientUserId INTEGER NOT NULL,"
    " ContentType INTEGER NOT NULL,"
    " Payload BLOB NOT NULL,"
    " ServerTimestampUnixMs INTEGER NOT NULL,"
    " Version INTEGER NOT NULL CHECK (Version > 0),"
    " EditedAtUnixMs INTEGER NULL,"
    " DeletedAtUnixMs INTEGER NULL,"
    " DeletedByUserId INTEGER NULL)",
    "CREATE TABLE IF NOT EXISTS PendingOutgoingMessages ("
    " ClientMessageId TEXT NOT NULL PRIMARY KEY,"
    " ConversationId INTEGER NOT NULL CHECK (ConversationId > 0),"
    " RecipientUserId INTEGER NOT NULL DEFAULT 0 CHECK (RecipientUserId >= 0),"
    " ContentType INTEGER NOT NULL,"
    " Payload BLOB NOT NULL,"
    " CreatedAtUnixMs INTEGER NOT NULL CHECK (CreatedAtUnixMs > 0),"
    " LastAttemptUnixMs INTEGER NULL,"
    " AttemptCount INTEGER NOT NULL DEFAULT 0 CHECK (AttemptCount >= 0),"
    " State INTEGER NOT NULL DEFAULT 0 CHECK (State IN (0, 1, 2, 3)),"
    " MessageId INTEGER NULL,"
    " ConversationSequence INTEGER NULL,"
    " AcceptedAtUnixMs INTEGER NULL,"
    " LastErrorCode TEXT NULL,"
    " Retryable INTEGER NOT NULL DEFAULT 1 CHECK (Retryable IN (0, 1)))",
};

/// What files of earlier layouts lack, and new ones get the same way.
struct LaterColumn {
    const char* table;
    QString name;
    const char* definition;
};
const LaterColumn LaterColumns[] = {
    {"Conversations", "UnreadCount", "INTEGER NULL"},
    {"Conversations", "UnreadRevision", "INTEGER NOT NULL DEFAULT 0"},
    {"Conversations", "DisplayName", "TEXT NULL"},
    {"Conversations", "DisplayNameRevision", "INTEGER NOT NULL DEFAULT 0"},
    {"Conversations", "IsArchived", "INTEGER NOT NULL DEFAULT 0"},
    {"Conversations", "PermissionsChangedAtUnixMs", "INTEGER NOT NULL DEFAULT 0"},
    {"Conversations", "PermissionRevision", "INTEGER NOT NULL DEFAULT 0"},
    {"Conversations", "ArchivedAtUnixMs", "INTEGER NULL"},
    {"Conversations", "ArchivedThroughSequence", "INTEGER NOT NULL DEFAULT 0"},
    {"PendingOutgoingMessages", "RecipientUserId", "INTEGER NOT NULL DEFAULT 0"},
};

constexpr const char* Repairs[] = {
    "UPDATE PendingOutgoingMessages SET RecipientUserId = COALESCE((SELECT PeerUserId FROM Conversations"
    " WHERE Conversations.ConversationId = PendingOutgoingMessages.ConversationId), 0) WHERE RecipientUserId = 0",
    "UPDATE Messages SET Payload = X'' WHERE DeletedAtUnixMs IS NOT NULL AND LENGTH(Payload) > 0",
    "CREATE UNIQUE INDEX IF NOT EXISTS UX_Messages_ConversationSequence"
    " ON Messages (ConversationId, ConversationSequence)",
    "CREATE INDEX IF NOT EXISTS IX_Messages_Conversation_SequenceDesc"
    " ON Messages (ConversationId, ConversationSequence DESC, MessageId DESC)",
    "CREATE INDEX IF NOT EXISTS IX_PendingOutgoing_Ready"
    " ON PendingOutgoingMessages (State, ConversationId, CreatedAtUnixMs)",
    "CREATE INDEX IF NOT EXISTS IX_Conversations_LastActivity"
    " ON Conversations (LastActivityUnixMs DESC, ConversationId DESC)",
    "CREATE INDEX IF NOT EXISTS IX_Conversations_VisibleLastActivity"
    " ON Conversations (IsArchived, LastActivityUnixMs DESC, ConversationId DESC)",
};

void EnsureColumn(Database& database, const LaterColumn& column) {
    const QByteArray listing = QByteArray("PRAGMA table_info(") + column.table + ")";
    for (Query columns(database, listing); columns.Next();) {
        int index = 0;
        QString name;
        columns.Read(index, name);
        if (name.compare(column.name, Qt::CaseInsensitive) == 0)
            return;
    }
    database.Execute(QString("ALTER TABLE %1 ADD COLUMN %2 %3")
                         .arg(column.table, column.name, column.definition)
                         .toUtf8()
                         .constData());
}

void CheckOwner(Database& database, qint64 userId) {
    if (userId < 1)
        return;
    if (const qint64 owner = StoreRows::GetMetadata(database, StoreRows::OwnerKey); owner >= 1 && owner != userId)
        throw DatabaseError("SQLite cache belongs to another user.");
    StoreRows::SetMetadata(database, StoreRows::OwnerKey, userId);
}

/// Damage may lie where nothing looks for a long time.
void CheckPages(Database& database) {
    QString verdict;
    if (Query row(database, "PRAGMA quick_check(1)"); row.Next())
        row.Read(verdict);
    if (verdict != "ok")
        throw DatabaseError("The store has broken pages.", true);
}

/// Sets it to `value` if that is one of `words`, and else to the first of them. Nothing else comes into the statement.
void SetPragma(Database& database, const QByteArray& name, const QString& value, const QByteArrayList& words) {
    const QByteArray word = value.toUpper().toUtf8();
    database.Execute("PRAGMA " + name + " = " + (words.contains(word) ? word : words.first()));
}

} // namespace

void RealtimeLocalStoreOptions::Validate() const {
    if (DatabasePath.trimmed().isEmpty())
        throw std::invalid_argument("DatabasePath must be configured for the local SQLite store.");
    if (BusyTimeoutMilliseconds < 0)
        throw std::out_of_range("BusyTimeoutMilliseconds");
    if (DefaultConversationLimit < 1)
        throw std::out_of_range("DefaultConversationLimit");
    if (DefaultHistoryLimit < 1)
        throw std::out_of_range("DefaultHistoryLimit");
}

SqliteRealtimeLocalStore::SqliteRealtimeLocalStore(RealtimeLocalStoreOptions options)
    : m_core(std::make_shared<Core>(std::move(options))) {
    m_core->options.Validate();
    m_last.TrySet();
}

Database& SqliteRealtimeLocalStore::Core::Open() {
    if (!isReady)
        throw DatabaseError("The store is not initialized.");
    return *database;
}

void SqliteRealtimeLocalStore::Core::Prepare(const QString& path, const QList<LocalPendingOutgoingMessage>& unsent) {
    database.emplace(path, options.BusyTimeoutMilliseconds);
    database->Execute("PRAGMA foreign_keys = ON");
    SetPragma(*database, "journal_mode", options.JournalMode, {"WAL", "DELETE", "TRUNCATE", "PERSIST"});
    SetPragma(*database, "synchronous", options.Synchronous, {"FULL", "NORMAL", "EXTRA"});
    Database::Transaction transaction(*database);
    for (const char* table : Tables)
        database->Execute(table);
    CheckOwner(*database, options.UserId);
    CheckPages(*database);
    for (const LaterColumn& column : LaterColumns)
        EnsureColumn(*database, column);
    for (const char* repair : Repairs)
        database->Execute(repair);
    StoreRows::SetMetadata(*database, "SchemaVersion", CurrentSchemaVersion);
    StoreRows::SaveOutgoing(*database, unsent);
    transaction.Commit();
}

void SqliteRealtimeLocalStore::Core::ReplaceDamaged() {
    const QString& path = options.DatabasePath;
    const QString replacement = path + ".new";
    const auto move = [](const QString& from, const QString& to) {
        for (const char* part : {"", "-journal", "-wal", "-shm"}) {
            QFile::remove(to + part);
            QFile::rename(from + part, to + part);
        }
    };
    const QList<LocalPendingOutgoingMessage> unsent = StoreRows::RescueOutgoing(*database, options.UserId);
    // A file that SQLite makes may be read by others.
    if (QFile file(replacement); file.open(QFile::WriteOnly))
        file.setPermissions(QFile::permissions(path));
    // The damaged file stays until the new one has the messages: the disk may be full.
    Prepare(replacement, unsent);
    database.reset();
    move(path, path + ".damaged");
    move(replacement, path);
    Prepare(path);
}

Task<> SqliteRealtimeLocalStore::InitializeAsync() {
    return RunInTurn<void>([core = m_core] {
        try {
            core->Prepare(core->options.DatabasePath);
        } catch (const DatabaseError& error) {
            if (!error.IsDamage)
                throw;
            Log::CurrentError("realtime");
            core->ReplaceDamaged();
        }
        core->isReady = true;
    });
}

} // namespace Dravelin::Realtime
