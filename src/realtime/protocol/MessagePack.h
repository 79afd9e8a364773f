#pragma once

#include "core/Record.h"

#include <QByteArray>

namespace Dravelin::Realtime {

/// Broken bytes, or bytes that are not the record that was expected.
struct DecodeError : std::runtime_error {
    using std::runtime_error::runtime_error;
};

/// A record as a MessagePack array of its fields, in the order of its RECORD. A field is a bool, integer, enumeration,
/// text, QByteArray or record, or a std::optional or QList of those. On reading, fields that the array is too short for
/// keep their defaults, further elements are passed over, and nil stands for an empty text, QByteArray,
/// QList or record.
namespace MessagePack {

/// Throws a DecodeError, also for a document that is too large or too deep.
Json Parse(const QByteArray& bytes);
QByteArray Write(const Json& value);

[[noreturn]] void Fail();
qint64 IntegerOf(const Json& element, qint64 lowest, qint64 highest);
QString TextOf(const Json& element);
QByteArray BytesOf(const Json& element);

template <class T>
Json ToElement(const T& value) {
    if constexpr (Detail::IsOptional<T>) {
        return value ? ToElement(*value) : Json();
    } else if constexpr (std::is_enum_v<T>) {
        return qToUnderlying(value);
    } else if constexpr (std::is_arithmetic_v<T>) {
        return value;
    } else if constexpr (std::is_same_v<T, QString>) {
        return value.toStdString();
    } else if constexpr (std::is_same_v<T, QByteArray>) {
        return Json::binary(std::vector<quint8>(value.begin(), value.end()));
    } else {
        Json elements = Json::array();
        if constexpr (Detail::List<T>) {
            for (const auto& entry : value)
                elements.push_back(ToElement(entry));
        } else {
            T::Fields(value, [&](std::string_view, const auto& field) { elements.push_back(ToElement(field)); });
        }
        return elements;
    }
}

template <class T>
void FromElement(const Json& element, T& value) {
    if constexpr (Detail::IsOptional<T>) {
        if (element.is_null())
            value.reset();
        else
            FromElement(element, value.emplace());
    } else if constexpr (std::is_same_v<T, bool>) {
        if (!element.is_boolean())
            Fail();
        value = element.template get<bool>();
    } else if constexpr (std::is_enum_v<T>) {
        std::underlying_type_t<T> number{};
        FromElement(element, number);
        value = T(number);
    } else if constexpr (std::is_integral_v<T>) {
        value = T(IntegerOf(element, std::numeric_limits<T>::min(), std::numeric_limits<T>::max()));
    } else if (element.is_null()) {
        value = {};
    } else if constexpr (std::is_same_v<T, QString>) {
        value = TextOf(element);
    } else if constexpr (std::is_same_v<T, QByteArray>) {
        value = BytesOf(element);
    } else if (!element.is_array()) {
        Fail();
    } else if constexpr (Detail::List<T>) {
        value.clear();
        for (const Json& entry : element)
            FromElement(entry, value.emplace_back());
    } else {
        value = {};
        size_t index = 0;
        T::Fields(value, [&](std::string_view, auto& field) {
            if (index < element.size())
                FromElement(element[index], field);
            ++index;
        });
    }
}

} // namespace MessagePack

/// Records as they travel, and back. Reading throws a DecodeError.
inline namespace RealtimeProtocolSerializer {

template <class T>
QByteArray SerializePayload(const T& record) {
    return MessagePack::Write(MessagePack::ToElement(record));
}

template <class T>
T DeserializePayload(const QByteArray& bytes) {
    T record;
    MessagePack::FromElement(MessagePack::Parse(bytes), record);
    return record;
}

} // namespace RealtimeProtocolSerializer

} // namespace Dravelin::Realtime
