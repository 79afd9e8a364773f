#pragma once

#include <QByteArray>
#include <QString>

#include <map>
#include <memory>
#include <optional>
#include <stdexcept>

struct sqlite3;
struct sqlite3_stmt;

namespace Dravelin::Realtime {

/// What SQLite says is wrong. It quotes no values.
struct DatabaseError : std::runtime_error {
    explicit DatabaseError(const std::string& what, bool isDamage = false)
        : std::runtime_error(what), IsDamage(isDamage) {}

    /// The file is broken, and stays so.
    const bool IsDamage;
};

/// A connection to an SQLite file, which is made if need be. For one thread at a time. All operations throw a
/// DatabaseError. SQLite reads the text of a statement only the first time that it runs.
class Database {
public:
    Database(const QString& path, int busyTimeoutMilliseconds);

    /// Runs one statement, whose `?` stand for the values, and answers how many rows it has changed.
    int Execute(const char* sql, const auto&... values);
    /// Begins a transaction, which is rolled back unless `Commit` ends it.
    class Transaction;

private:
    friend class Query;
    struct Finalize {
        void operator()(sqlite3_stmt* statement) const;
    };
    using Statement = std::unique_ptr<sqlite3_stmt, Finalize>;

    [[noreturn]] void Fail() const;

    std::unique_ptr<sqlite3, int (*)(sqlite3*)> m_connection;
    /// By their text; null while one runs.
    std::map<std::string, Statement> m_statements;
};

/// The rows of one statement:
///
///     for (Query rows(database, "SELECT Id, Name FROM Things WHERE Size > ?", 3); rows.Next();)
///         rows.Read(thing.id, thing.name);
class Query {
public:
    explicit Query(Database& database, const char* sql, const auto&... values) : Query(database, std::string(sql)) {
        int index = 0;
        (Bind(++index, values), ...);
    }
    ~Query();

    bool Next();
    /// The columns from the first on, in their order.
    void Read(auto&... fields) const {
        int index = 0;
        (Column(index++, fields), ...);
    }

private:
    Query(Database& database, const std::string& sql);

    void Bind(int index, qint64 value);
    void Bind(int index, const QString& value);
    void Bind(int index, const QByteArray& value);
    void Bind(int index, std::nullptr_t);
    template <class T>
    void Bind(int index, const T& value) {
        if constexpr (std::is_enum_v<T>)
            Bind(index, qint64(value));
        else
            Bind(index, static_cast<qint64>(value));
    }
    template <class T>
    void Bind(int index, const std::optional<T>& value) {
        if (value)
            Bind(index, *value);
        else
            Bind(index, nullptr);
    }

    bool IsNull(int index) const;
    qint64 Integer(int index) const;
    void Column(int index, QString& field) const;
    void Column(int index, QByteArray& field) const;
    template <class T>
    void Column(int index, T& field) const {
        field = T(Integer(index));
    }
    template <class T>
    void Column(int index, std::optional<T>& field) const {
        if (IsNull(index))
            field.reset();
        else
            Column(index, field.emplace());
    }

    Database& m_database;
    /// Where the statement rests when it does not run.
    Database::Statement& m_place;
    Database::Statement m_statement;
};

class Database::Transaction {
public:
    explicit Transaction(Database& database) : m_database(database) { m_database.Execute("BEGIN IMMEDIATE"); }
    ~Transaction();
    void Commit() {
        m_database.Execute("COMMIT");
        m_isOver = true;
    }

private:
    Database& m_database;
    bool m_isOver = false;
};

int ChangedRows(sqlite3* connection);

int Database::Execute(const char* sql, const auto&... values) {
    Query(*this, sql, values...).Next();
    return ChangedRows(m_connection.get());
}

} // namespace Dravelin::Realtime
