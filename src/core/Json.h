#pragma once

#include <QByteArray>
#include <QString>
#include <nlohmann/json.hpp>

#include <stdexcept>

namespace Dravelin {

/// Keeps the order of members; finding one by name is a walk over them.
using Json = nlohmann::ordered_json;

/// Says what is wrong and where, and never quotes the text: that may hold a secret.
struct JsonError : std::runtime_error {
    using std::runtime_error::runtime_error;
};

struct JsonOptions {
    enum class Duplicates { Rejected, RejectedIgnoringCase, LastWins };

    qsizetype maxBytes = 64 * 1024 * 1024;
    /// How many objects and arrays may be open at once.
    int maxDepth = 64;
    Duplicates duplicates = Duplicates::Rejected;
    bool allowComments = false;

    /// As the older backend calls and the stored records are read.
    static JsonOptions Lenient() { return {.duplicates = Duplicates::LastWins, .allowComments = true}; }
};

/// Reads one whole UTF-8 document, with nothing after it. Throws JsonError.
Json ParseJson(const QByteArray& utf8, const JsonOptions& options = {});

/// Compact, or indented by so many spaces.
QByteArray WriteJson(const Json& value, int indent = -1);

} // namespace Dravelin

// Let a QString stand in a Json, as in Json{{"name", name}}, and come out by get<QString>().
template <>
struct nlohmann::adl_serializer<QString> {
    static void to_json(Dravelin::Json& json, const QString& text) { json = text.toStdString(); }
    static void from_json(const Dravelin::Json& json, QString& text) {
        text = QString::fromStdString(json.get_ref<const std::string&>());
    }
};
