#pragma once

#include "core/Record.h"
#include "ui/lists/VirtualRows.h"

#include <QSet>

#include <ranges>

namespace Dravelin {

/// A value as QML reads it: a record's fields by their names, a QDateTime as a Date, null for an empty std::optional.
template <class T>
QVariant ToVariant(const T& value) {
    if constexpr (Detail::IsRuled<T>) {
        return ToVariant(value.value);
    } else if constexpr (Detail::IsOptional<T>) {
        return value ? ToVariant(*value) : QVariant::fromValue(nullptr);
    } else if constexpr (Detail::NamedEnum<T> || std::is_same_v<T, QUuid>) {
        return ToJson(value).template get<QString>();
    } else if constexpr (std::is_enum_v<T>) {
        return ToVariant(qToUnderlying(value));
    } else if constexpr (std::is_scalar_v<T> || std::is_same_v<T, QString> || std::is_same_v<T, QDateTime>) {
        return QVariant::fromValue(value);
    } else if constexpr (Detail::List<T>) {
        QVariantList list;
        for (const auto& entry : value)
            list.append(ToVariant(entry));
        return list;
    } else if constexpr (Detail::IsMap<T>) {
        QVariantMap map;
        for (auto entry = value.begin(); entry != value.end(); ++entry)
            map[entry.key()] = ToVariant(entry.value());
        return map;
    } else {
        QVariantMap fields;
        T::Fields(value, [&](std::string_view name, const auto& field) {
            fields[QString::fromUtf8(name.data(), qsizetype(name.size()))] = ToVariant(field);
        });
        return fields;
    }
}

/// The records of a long list, each `Key` once. Its view makes only the rows in sight, and a change reaches only the
/// rows that it changes: the others stay where they are, even when rows come or go above them. For a controller that
/// fills a `ScrollList`, as in tests/example; where the records come page by page, a `PagedLoad` beside them reads the
/// pages:
///
///     m_news.Set(all);         // the whole list, at first and whenever it was asked for anew
///     m_news.Append(page);     // a page more at its end
///     m_news.Put(changed);     // one record
///     m_news.Remove(id);
///
/// A row reads its `record` by the names of the record's fields. One with a controller of its own stands in a
/// `VirtualRow`, and `DrawRow` binds it.
template <class Record, auto Key>
class RecordRows : public VirtualRows {
public:
    using KeyType = std::remove_cvref_t<std::invoke_result_t<decltype(Key), const Record&>>;

    const QList<Record>& Records() const { return m_records; }
    /// -1 when there is none.
    int IndexOf(const KeyType& key) const {
        const auto found = std::ranges::find(m_records, key, Key);
        return found == m_records.end() ? -1 : int(found - m_records.begin());
    }

    /// A list that was empty begins at its beginning. One whose rows come in another order is rewritten where it
    /// stands, so that it does not scroll.
    void Set(const QList<Record>& records) {
        QList<Record> next;
        AppendNew(next, records);
        if (next.isEmpty() || m_records.isEmpty()) {
            // Rows that are still shown at a reset would read their record once more.
            RemoveRows(0, m_records.size());
            beginResetModel();
            m_records = next;
            endResetModel();
            return;
        }
        const QSet<KeyType> before = KeysOf(m_records);
        const QSet<KeyType> after = KeysOf(next);
        const auto goes = [&](const Record& record) { return !after.contains(std::invoke(Key, record)); };
        const auto comes = [&](const Record& record) { return !before.contains(std::invoke(Key, record)); };
        const auto stays = [](auto isOther) { return std::views::filter(std::not_fn(isOther)); };
        if (std::ranges::equal(m_records | stays(goes), next | stays(comes), {}, Key, Key)) {
            const auto gone = RunsOf(m_records.size(), [&](qsizetype row) { return goes(m_records[row]); });
            for (const auto& [first, count] : gone | std::views::reverse)
                RemoveRows(first, count);
            for (const auto& [first, count] : RunsOf(next.size(), [&](qsizetype row) { return comes(next[row]); }))
                InsertRows(first, next.sliced(first, count));
        } else if (const qsizetype more = next.size() - m_records.size(); more > 0) {
            InsertRows(m_records.size(), next.last(more));
        } else if (more < 0) {
            RemoveRows(next.size(), -more);
        }
        Rewrite(next);
    }

    /// Passes over records that are there already, and says whether any was new.
    bool Append(const QList<Record>& records) {
        QList<Record> all = m_records;
        AppendNew(all, records);
        const qsizetype more = all.size() - m_records.size();
        InsertRows(m_records.size(), all.last(more));
        return more > 0;
    }

    /// In place of the record of the same key; a new one goes to the top.
    void Put(const Record& record) {
        const int row = IndexOf(std::invoke(Key, record));
        if (row < 0)
            return InsertRows(0, {record});
        m_records[row] = record;
        emit dataChanged(index(row), index(row));
    }

    void Remove(const KeyType& key) {
        if (const int row = IndexOf(key); row >= 0)
            RemoveRows(row, 1);
    }

    int rowCount(const QModelIndex& parent = {}) const override { return parent.isValid() ? 0 : int(m_records.size()); }
    QHash<int, QByteArray> roleNames() const override { return {{Qt::UserRole, "record"}}; }
    QVariant data(const QModelIndex& index, int) const override {
        return index.isValid() ? ToVariant(m_records[index.row()]) : QVariant();
    }

private:
    // These are for rows without records.
    using VirtualRows::Reset;
    using VirtualRows::Resize;

    struct Run {
        qsizetype first;
        qsizetype count;
    };

    static QSet<KeyType> KeysOf(const QList<Record>& records) {
        QSet<KeyType> keys;
        for (const Record& record : records)
            keys.insert(std::invoke(Key, record));
        return keys;
    }

    static void AppendNew(QList<Record>& list, const QList<Record>& records) {
        QSet<KeyType> keys = KeysOf(list);
        for (const Record& record : records) {
            const qsizetype known = keys.size();
            keys.insert(std::invoke(Key, record));
            if (keys.size() > known)
                list.append(record);
        }
    }

    static std::vector<Run> RunsOf(qsizetype rows, auto isIn) {
        std::vector<Run> runs;
        for (qsizetype row = 0; row < rows; ++row) {
            if (!isIn(row))
                continue;
            if (runs.empty() || runs.back().first + runs.back().count != row)
                runs.push_back({row, 0});
            ++runs.back().count;
        }
        return runs;
    }

    void InsertRows(qsizetype first, const QList<Record>& records) {
        if (records.isEmpty())
            return;
        beginInsertRows({}, int(first), int(first + records.size() - 1));
        m_records = m_records.first(first) + records + m_records.sliced(first);
        endInsertRows();
    }

    void RemoveRows(qsizetype first, qsizetype count) {
        if (count == 0)
            return;
        beginRemoveRows({}, int(first), int(first + count - 1));
        m_records.remove(first, count);
        endRemoveRows();
    }

    void Rewrite(const QList<Record>& next) {
        const QList<Record> old = std::exchange(m_records, next);
        const auto isChanged = [&](qsizetype row) {
            if constexpr (std::equality_comparable<Record>)
                return !(old[row] == next[row]);
            else
                return true;
        };
        for (const auto& [first, count] : RunsOf(next.size(), isChanged))
            emit dataChanged(index(int(first)), index(int(first + count - 1)));
    }

    QList<Record> m_records;
};

} // namespace Dravelin
