#pragma once

#include "core/Record.h"
#include "services/legacy/ServiceFrame.h"
#include "settings/AccountMark.h"

// What the calls of `MorvaneService` are put together from: their addresses and the forms of their replies.

namespace Dravelin {

struct QueryValue {
    QueryValue(const char* name, QString text) : name(name), text(std::move(text)) {}
    QueryValue(const char* name, int number) : name(name), text(QString::number(number)) {}
    QueryValue(const char* name, std::same_as<bool> auto flag) : name(name), text(flag ? "True" : "False") {}

    const char* name;
    QString text;
};

/// The method's name with its query, every value percent-encoded. It may hold secrets: never log it.
QString MethodAddress(const char* method, std::initializer_list<QueryValue> query);

namespace Reply {

bool IsTrue(const QString& reply);
QString WithoutQuotes(QString reply);
std::optional<int> Integer(const QString& reply);
/// What a JSON string of Base64 holds; none for anything else.
std::optional<QString> FromQuotedBase64(const QString& reply);

/// None for an empty reply and for "null". Throws JsonError.
template <class T>
std::optional<T> Parse(const QString& reply) {
    if (reply.trimmed().isEmpty())
        return std::nullopt;
    return FromJson<std::optional<T>>(ParseJson(reply.toUtf8(), JsonOptions::Lenient()));
}

/// Any reply will do.
ReplyReader Text(Callback<QString> use);
/// Whether the reply is "true".
ReplyReader Marker(Callback<bool> use);

/// A record or list in JSON; none when the backend has none. `onError` hears why a reply did not parse.
template <class T>
ReplyReader Record(Callback<std::optional<T>> use, Callback<QString> onError = {}) {
    return [use, onError](const QString& reply) {
        std::optional<T> record;
        try {
            record = Parse<T>(reply);
        } catch (const JsonError& error) {
            onError(error.what());
            return false;
        }
        use(std::move(record));
        return true;
    };
}

/// A record or list in JSON, as `Record` reads it; an empty one when the backend has none.
template <class T>
ReplyReader RecordOrEmpty(Callback<T> use, Callback<QString> onError = {}) {
    return Record<T>([use](std::optional<T> record) { use(std::move(record).value_or(T{})); }, onError);
}

/// A record or list in JSON, as `Record` reads it. Only "null" means none; an empty reply calls `onEmpty`.
template <class T>
ReplyReader RecordUnlessEmpty(Callback<std::optional<T>> use, Action onEmpty) {
    return [read = Record<T>(use), onEmpty](const QString& reply) {
        if (!reply.trimmed().isEmpty())
            return read(reply);
        onEmpty();
        return true;
    };
}

} // namespace Reply

/// A failure handler that answers with these values.
template <class... Values>
auto Answering(Callback<Values...> callback, std::type_identity_t<Values>... values) {
    return [=](auto&&...) { callback(values...); };
}

} // namespace Dravelin
