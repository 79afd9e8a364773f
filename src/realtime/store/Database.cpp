#include "realtime/store/Database.h"

#include <sqlite3.h>

namespace Dravelin::Realtime {

Database::Database(const QString& path, int busyTimeoutMilliseconds) : m_connection(nullptr, sqlite3_close_v2) {
    sqlite3* connection = nullptr;
    const int result = sqlite3_open_v2(path.toUtf8().constData(), &connection,
                                       SQLITE_OPEN_READWRITE | SQLITE_OPEN_CREATE | SQLITE_OPEN_FULLMUTEX, nullptr);
    m_connection.reset(connection);
    if (result != SQLITE_OK)
        Fail();
    sqlite3_busy_timeout(connection, busyTimeoutMilliseconds);
}

void Database::Fail() const {
    if (!m_connection)
        throw DatabaseError("out of memory");
    const int code = sqlite3_errcode(m_connection.get()) & 0xff;
    throw DatabaseError(sqlite3_errmsg(m_connection.get()), code == SQLITE_CORRUPT || code == SQLITE_NOTADB);
}

int ChangedRows(sqlite3* connection) {
    return sqlite3_changes(connection);
}

Database::Transaction::~Transaction() {
    if (m_isOver)
        return;
    try {
        m_database.Execute("ROLLBACK");
    } catch (const DatabaseError&) {
        // SQLite has done it already, as after a full disk.
    }
}

void Database::Finalize::operator()(sqlite3_stmt* statement) const {
    sqlite3_finalize(statement);
}

Query::Query(Database& database, const std::string& sql)
    : m_database(database), m_place(database.m_statements[sql]), m_statement(std::move(m_place)) {
    if (m_statement)
        return;
    sqlite3_stmt* statement = nullptr;
    if (sqlite3_prepare_v3(database.m_connection.get(), sql.c_str(), int(sql.size()) + 1, SQLITE_PREPARE_PERSISTENT,
                           &statement, nullptr) != SQLITE_OK)
        database.Fail();
    m_statement.reset(statement);
}

Query::~Query() {
    sqlite3_reset(m_statement.get());
    sqlite3_clear_bindings(m_statement.get());
    m_place = std::move(m_statement);
}

bool Query::Next() {
    const int result = sqlite3_step(m_statement.get());
    if (result != SQLITE_ROW && result != SQLITE_DONE)
        m_database.Fail();
    return result == SQLITE_ROW;
}

void Query::Bind(int index, qint64 value) {
    sqlite3_bind_int64(m_statement.get(), index, value);
}

void Query::Bind(int index, const QString& value) {
    const QByteArray text = value.toUtf8();
    sqlite3_bind_text(m_statement.get(), index, text.constData(), int(text.size()), SQLITE_TRANSIENT);
}

void Query::Bind(int index, const QByteArray& value) {
    // A null pointer would bind NULL.
    sqlite3_bind_blob(m_statement.get(), index, value.isNull() ? "" : value.constData(), int(value.size()),
                      SQLITE_TRANSIENT);
}

void Query::Bind(int index, std::nullptr_t) {
    sqlite3_bind_null(m_statement.get(), index);
}

bool Query::IsNull(int index) const {
    return sqlite3_column_type(m_statement.get(), index) == SQLITE_NULL;
}

qint64 Query::Integer(int index) const {
    return sqlite3_column_int64(m_statement.get(), index);
}

void Query::Column(int index, QString& field) const {
    const auto* text = reinterpret_cast<const char*>(sqlite3_column_text(m_statement.get(), index));
    field = QString::fromUtf8(text, sqlite3_column_bytes(m_statement.get(), index));
}

void Query::Column(int index, QByteArray& field) const {
    const auto* bytes = static_cast<const char*>(sqlite3_column_blob(m_statement.get(), index));
    field = QByteArray(bytes, sqlite3_column_bytes(m_statement.get(), index));
}

} // namespace Dravelin::Realtime
