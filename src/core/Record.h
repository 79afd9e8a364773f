#pragma once

#include "core/FieldRules.h"

#include <QMap>
#include <QUuid>

/// Binds a struct to a JSON object whose members have the names of its fields:
///
///     struct Prize { int Gem = 0; QString Title; std::optional<QDateTime> Until; RECORD(Gem, Title, Until) };
///
/// Where the names differ, write what this expands to by hand:
///
///     static void Fields(auto& self, auto&& field) { field("gem", self.Gem); field("title", self.Title); }
///
/// A field is a bool, number, enumeration, QString, QDateTime (ISO 8601), QUuid, Json or record, or a std::optional
/// (null), QList, std::vector or QMap of those, whose keys are texts or ints. An enumeration is its number, or a text
/// if this stands beside it:
///
///     constexpr std::array<std::string_view, 2> NamesOf(Side) { return {"city", "independent"}; }
///
/// A field may have rules (FieldRules.h), as in RECORD(Gem | AtLeast(0), Title | UpTo(80), Until). What holds between
/// fields, a record says in this function, where an empty text means that all is well:
///
///     std::string_view Contradiction() const { return Until && Gem == 0 ? "ends, but gives nothing" : ""; }
#define RECORD(...)                                                                                                    \
    void VisitFields(auto&& field) {                                                                                   \
        Dravelin::Detail::VisitNamed(field, #__VA_ARGS__, __VA_ARGS__);                                                \
    }                                                                                                                  \
    static void Fields(auto& self, auto&& field) {                                                                     \
        Dravelin::Detail::Writable(self).VisitFields(field);                                                           \
    }

namespace Dravelin {

/// How closely a document must fit its record.
struct Binding {
    /// Names match in any case.
    bool anyCase = false;
    /// Numbers, flags and texts stand for each other where that loses nothing. Null keeps the default, and is left out
    /// of a list.
    bool converts = false;
    /// Null stands for an empty text.
    bool nullTexts = false;
    /// Every member must be there, unless its field is a std::optional or `OrDefault`. Otherwise a missing one keeps
    /// the default.
    bool complete = false;
    /// An unknown member is an error; otherwise it is passed over.
    bool knownOnly = false;

    /// For what the older servers send and what was stored.
    static const Binding Tolerant;
    /// For what a person wrote, and for packets that allow nothing else.
    static const Binding Exact;
    /// For the packets of a room, whose senders may be older than a field.
    static const Binding Packet;
    /// For the answers of the newer services; see `Contract`.
    static const Binding Strict;
};

inline constexpr Binding Binding::Tolerant{.anyCase = true, .converts = true};
inline constexpr Binding Binding::Exact{.knownOnly = true};
inline constexpr Binding Binding::Packet{.anyCase = true, .nullTexts = true};
inline constexpr Binding Binding::Strict{.anyCase = true, .complete = true};

namespace Detail {

/// One value of a document on its way into a field; knows its path, for the error's text.
struct JsonPlace {
    const Json& value;
    Binding binding;
    const JsonPlace* parent = nullptr;
    std::string_view name;
    size_t index = 0;

    [[noreturn]] void Fail(std::string_view problem) const;
    const Json* Member(std::string_view memberName) const;
    bool AsFlag() const;
    qint64 AsInteger(qint64 lowest, qint64 highest) const;
    double AsNumber() const;
    /// The member's name, as the key of a map.
    void ReadKey(QString& key) const { key = QString::fromUtf8(name.data(), qsizetype(name.size())); }
    void ReadKey(int& key) const;
    QString AsText() const;
    QDateTime AsDate() const;
    QUuid AsGuid() const;
    void FailOn(std::string_view problem) const {
        if (!problem.empty())
            Fail(problem);
    }
};

std::string_view TakeName(std::string_view& names);

void VisitNamed(auto& field, std::string_view names, auto&&... values) {
    (field(TakeName(names), values), ...);
}

/// Lets one list of fields serve reading and writing; the writer's visitor only reads.
template <class T>
T& Writable(const T& record) {
    return const_cast<T&>(record);
}

template <class T>
constexpr bool IsOptional = false;
template <class T>
constexpr bool IsOptional<std::optional<T>> = true;
template <class T>
constexpr bool IsMap = false;
template <class Key, class T>
constexpr bool IsMap<QMap<Key, T>> = true;
template <class T>
concept List = requires(T list) { list.emplace_back(); };
template <class T>
concept NamedEnum = std::is_enum_v<T> && requires(T value) { NamesOf(value); };
template <class T>
concept SelfChecking = requires(const T& record) {
    { record.Contradiction() } -> std::convertible_to<std::string_view>;
};

template <class T>
void Read(const JsonPlace& place, T& field);

template <class T, class... Rules>
void Read(const JsonPlace& place, Ruled<T, Rules...> field) {
    constexpr bool KeepsDefault = HasRule<Ruled<T, Rules...>, OrDefault>;
    if (place.value.is_null() && (KeepsDefault || (place.binding.converts && !IsOptional<T>)))
        return;
    if (place.value.is_null() && HasRule<Ruled<T, Rules...>, Present> && !IsOptional<T>)
        place.Fail("must not be null");
    std::apply(
        [&](const auto&... rules) {
            if (!place.value.is_null())
                (place.FailOn(rules.ProblemBefore(place.value)), ...);
            Read(place, field.value);
            if constexpr (!IsOptional<T>)
                (place.FailOn(rules.ProblemWith(field.value)), ...);
            else if (field.value)
                (place.FailOn(rules.ProblemWith(*field.value)), ...);
        },
        field.rules);
}

template <class T>
constexpr bool MayBeAbsent = IsOptional<T>;
template <class T, class... Rules>
constexpr bool MayBeAbsent<Ruled<T, Rules...>> = IsOptional<T> || HasRule<Ruled<T, Rules...>, OrDefault>;

template <class Field>
void ReadMember(const JsonPlace& object, std::string_view name, Field&& field) {
    using Kind = std::remove_cvref_t<Field>;
    if (const Json* member = object.Member(name))
        Read({*member, object.binding, &object, name}, field);
    else if (HasRule<Kind, Present> || (object.binding.complete && !MayBeAbsent<Kind>))
        JsonPlace{object.value, object.binding, &object, name}.Fail("is missing");
}

template <class T>
void ReadMembers(const JsonPlace& place, T& record) {
    T::Fields(record, [&](std::string_view name, auto&& field) { ReadMember(place, name, field); });
    if constexpr (SelfChecking<T>)
        place.FailOn(record.Contradiction());
    if (!place.binding.knownOnly)
        return;
    for (const auto& [key, member] : place.value.template get_ref<const Json::object_t&>()) {
        bool known = false;
        T::Fields(record, [&](std::string_view name, auto&&) { known = known || name == key; });
        if (!known)
            JsonPlace{member, place.binding, &place, key}.Fail("is not known");
    }
}

template <class T>
void Read(const JsonPlace& place, T& field) {
    if constexpr (std::is_same_v<T, Json>) {
        field = place.value;
    } else if constexpr (IsOptional<T>) {
        if (place.value.is_null())
            field.reset();
        else
            Read(place, field.emplace());
    } else if (place.value.is_null() && place.binding.converts) {
        return;
    } else if constexpr (std::is_same_v<T, bool>) {
        field = place.AsFlag();
    } else if constexpr (NamedEnum<T>) {
        const auto names = NamesOf(T());
        const auto name = std::ranges::find(names, place.AsText().toStdString());
        if (name == names.end())
            place.Fail("is none of the known texts");
        field = T(name - names.begin());
    } else if constexpr (std::is_enum_v<T>) {
        std::underlying_type_t<T> number{};
        Read(place, number);
        field = T(number);
    } else if constexpr (std::is_integral_v<T>) {
        constexpr auto highest = std::min<quint64>(std::numeric_limits<T>::max(), std::numeric_limits<qint64>::max());
        field = T(place.AsInteger(std::numeric_limits<T>::min(), qint64(highest)));
    } else if constexpr (std::is_floating_point_v<T>) {
        field = T(place.AsNumber());
    } else if constexpr (std::is_same_v<T, QString>) {
        field = place.AsText();
    } else if constexpr (std::is_same_v<T, QDateTime>) {
        field = place.AsDate();
    } else if constexpr (std::is_same_v<T, QUuid>) {
        field = place.AsGuid();
    } else if constexpr (List<T>) {
        if (!place.value.is_array())
            place.Fail("must be a list");
        field.clear();
        field.reserve(place.value.size());
        for (size_t index = 0; index < place.value.size(); ++index) {
            const Json& entry = place.value[index];
            if (!entry.is_null() || !place.binding.converts || IsOptional<typename T::value_type>)
                Read({entry, place.binding, &place, {}, index}, field.emplace_back());
        }
    } else if (!place.value.is_object()) {
        place.Fail("must be an object");
    } else if constexpr (IsMap<T>) {
        field.clear();
        for (const auto& [key, member] : place.value.get_ref<const Json::object_t&>()) {
            const JsonPlace entry{member, place.binding, &place, key};
            typename T::key_type entryKey{};
            entry.ReadKey(entryKey);
            Read(entry, field[entryKey]);
        }
    } else {
        ReadMembers(place, field);
    }
}

Json FloatToJson(float number);

} // namespace Detail

/// Fills `into`, whose present values are the defaults. Throws a JsonError that names the member.
template <class T>
void ReadInto(const Json& json, T& into, Binding binding = Binding::Tolerant) {
    Detail::Read({json, binding}, into);
}

template <class T>
T FromJson(const Json& json, Binding binding = Binding::Tolerant) {
    T value{};
    ReadInto(json, value, binding);
    return value;
}

template <class T>
Json ToJson(const T& value) {
    if constexpr (Detail::IsRuled<T>) {
        return ToJson(value.value);
    } else if constexpr (Detail::IsOptional<T>) {
        return value ? ToJson(*value) : Json();
    } else if constexpr (std::is_same_v<T, float>) {
        return Detail::FloatToJson(value);
    } else if constexpr (Detail::NamedEnum<T>) {
        return std::string(NamesOf(value).at(size_t(value)));
    } else if constexpr (std::is_same_v<T, QUuid>) {
        return value.toString(QUuid::WithoutBraces);
    } else if constexpr (std::is_same_v<T, Json> || std::is_same_v<T, QString> || std::is_scalar_v<T>) {
        return value;
    } else if constexpr (std::is_same_v<T, QDateTime>) {
        return value.isValid() ? Json(value.toString(Qt::ISODateWithMs)) : Json();
    } else if constexpr (Detail::List<T>) {
        Json list = Json::array();
        for (const auto& entry : value)
            list.push_back(ToJson(entry));
        return list;
    } else if constexpr (Detail::IsMap<T>) {
        Json object = Json::object();
        for (auto entry = value.begin(); entry != value.end(); ++entry) {
            if constexpr (std::is_same_v<typename T::key_type, int>)
                object[std::to_string(entry.key())] = ToJson(entry.value());
            else
                object[entry.key().toStdString()] = ToJson(entry.value());
        }
        return object;
    } else {
        Json object = Json::object();
        T::Fields(value, [&](std::string_view name, const auto& field) { object[std::string(name)] = ToJson(field); });
        return object;
    }
}

/// Reads a text tolerantly. The text "null", and one that does not parse or fit, give none.
template <class T>
std::optional<T> ParseRecord(const QString& text) {
    try {
        return FromJson<std::optional<T>>(ParseJson(text.toUtf8(), JsonOptions::Lenient()));
    } catch (const JsonError&) {
        return std::nullopt;
    }
}

template <class T>
QString WriteRecord(const T& value) {
    return QString::fromUtf8(WriteJson(ToJson(value)));
}

} // namespace Dravelin
