#pragma once

#include "protocol/messages/Codes.h"
#include "protocol/messages/Fields.h"

namespace Dravelin {

enum class Sender { Client, Server };

/// A message whose fields were checked against the table of codes, so reading them cannot fail. It refers into the
/// text it was read from.
template <class Type>
struct Parsed {
    Type type = Type::Unknown;
    RightToSpeak rightToSpeak = RightToSpeak::Stays;
    Fields fields;

    bool Has(qsizetype index) const { return index < fields.size(); }
    QString Text(qsizetype index) const { return Has(index) ? fields[index].toString() : QString(); }
    int Integer(qsizetype index) const { return Has(index) ? ParseInteger(fields[index]).value_or(0) : 0; }
    bool Flag(qsizetype index) const { return Has(index) && ParseFlag(fields[index]).value_or(false); }
};

/// One way to write messages: a header, a separator and a table of codes.
template <class Type>
class Dialect {
public:
    Dialect(QString header, char16_t separator, std::span<const Code<Type>> codes)
        : m_header(std::move(header)), m_separator(separator), m_index(codes) {}

    template <class... Values>
    QString Create(Type type, const Values&... values) const {
        QString message = m_header + QLatin1StringView(m_index.Find(type)->text);
        const qsizetype bare = message.size();
        (AppendField(message, m_separator, values), ...);
        if (message.size() == bare)
            message += m_separator;
        return message;
    }

    /// The row of a message's code, or null. A code followed by a lone separator has no fields.
    const Code<Type>* Split(QStringView message, Fields& fields) const {
        fields.clear();
        if (!message.startsWith(m_header))
            return nullptr;
        const Code<Type>* code = m_index.Find(SplitFields(message.sliced(m_header.size()), m_separator, fields));
        if (fields.size() == 1 && fields[0].isEmpty())
            fields.clear();
        return code;
    }

    /// The type is `Unknown` unless `sender` may send this message with these fields.
    Parsed<Type> Parse(QStringView message, Sender sender) const {
        Parsed<Type> parsed;
        if (const Code<Type>* code = Split(message, parsed.fields)) {
            const bool isClient = sender == Sender::Client;
            const char* shape = isClient ? code->fromClient : code->fromServer;
            // A newer server may tell more.
            if (shape &&
                FitsShape(parsed.fields, shape, isClient ? FurtherFields::Refused : FurtherFields::PassedOver)) {
                parsed.type = code->type;
                parsed.rightToSpeak = code->rightToSpeak;
            }
        }
        return parsed;
    }

    /// The message itself only when its code is known to carry no secret.
    QString ForLog(QStringView message) const {
        Fields fields;
        const Code<Type>* code = Split(message, fields);
        if (!code)
            return QStringLiteral("[unknown message of %1 characters]").arg(message.size());
        return code->isSecret ? QString::fromLatin1(code->text) : message.left(LongestLogged).toString();
    }

private:
    static constexpr qsizetype LongestLogged = 2000;

    QString m_header;
    char16_t m_separator;
    CodeIndex<Code<Type>> m_index;
};

using RoomMessage = Parsed<MessageType>;
using MatchMessage = Parsed<MatchMessageType>;

} // namespace Dravelin
