#pragma once

#include "protocol/messages/MessageType.h"

#include <QString>
#include <QStringView>

#include <algorithm>
#include <span>
#include <vector>

namespace Dravelin {

/// Whether a message of the server may change who may speak. The microphone is then held back from its arrival until it
/// was carried out. A game command goes by its own row.
enum class RightToSpeak : bool { Stays, MayChange };

/// One row of the table of codes that client and local servers share. The two shapes (see FitsShape) say which fields
/// each side sends; a side that never sends the message has none.
template <class Type>
struct Code {
    Type type;
    const char* text;
    RightToSpeak rightToSpeak;
    const char* fromClient;
    const char* fromServer;
    /// Holds a token, key or password: only the code may be logged.
    bool isSecret = false;
};

struct GameCode {
    MessageGameType type;
    const char* text;
    RightToSpeak rightToSpeak;
    const char* name;
};

std::span<const Code<MessageType>> RoomCodes();
std::span<const Code<MatchMessageType>> MatchCodes();
std::span<const GameCode> GameCodes();

/// Finds the rows of one table by code or by type.
template <class Row>
class CodeIndex {
public:
    explicit CodeIndex(std::span<const Row> rows) : m_rows(rows) {
        for (const Row& row : rows)
            m_byKey.push_back({KeyOf(QString::fromLatin1(row.text)), &row});
        std::ranges::sort(m_byKey, {}, &Entry::key);
    }

    const Row* Find(QStringView code) const {
        const quint64 key = KeyOf(code);
        const auto found = std::ranges::lower_bound(m_byKey, key, {}, &Entry::key);
        return found != m_byKey.end() && found->key == key ? found->row : nullptr;
    }

    const Row* Find(decltype(Row::type) type) const {
        const auto found = std::ranges::find(m_rows, type, &Row::type);
        return found != m_rows.end() ? &*found : nullptr;
    }

private:
    struct Entry {
        quint64 key;
        const Row* row;
    };

    /// A code is at most seven ASCII characters, so it fits one number. Anything else gives 0.
    static quint64 KeyOf(QStringView code) {
        if (code.size() > 7)
            return 0;
        quint64 key = 1;
        for (const QChar character : code) {
            if (character.unicode() > 0x7F)
                return 0;
            key = key << 8 | character.unicode();
        }
        return key;
    }

    std::span<const Row> m_rows;
    std::vector<Entry> m_byKey;
};

} // namespace Dravelin
