#pragma once

#include "core/Json.h"

#include <QDateTime>

#include <algorithm>
#include <array>
#include <functional>
#include <optional>
#include <set>
#include <string_view>
#include <tuple>
#include <utility>

// What a record demands of its fields, beyond their types. A rule stands behind its field, and several may:
//
//     struct Award {
//         int userId = 0;
//         QString title;
//         std::optional<int> rank;
//         QList<Prize> prizes;
//         RECORD(userId | AtLeast(1), title | Filled() | UpTo(300), rank | Within(1, 16), prizes | UpTo(16))
//     };
//
// A broken rule refuses the whole document, with an error that names the member; on writing, rules do nothing. Rules on
// a std::optional hold for what it holds. `Contract` reads such records from a server's answer.

namespace Dravelin {

namespace Detail {

struct Rule {
    /// What is wrong, before the field is read, so that nothing is made for what is refused anyway. Empty: nothing.
    std::string_view ProblemBefore(const Json&) const { return {}; }
    /// What is wrong with the value read.
    std::string_view ProblemWith(const auto&) const { return {}; }
};

/// A field with its rules, inside a record's list of fields.
template <class T, class... Rules>
struct Ruled {
    T& value;
    std::tuple<Rules...> rules;
};

template <class T>
constexpr bool IsRuled = false;
template <class T, class... Rules>
constexpr bool IsRuled<Ruled<T, Rules...>> = true;

template <class Field, class Wanted>
constexpr bool HasRule = false;
template <class T, class... Rules, class Wanted>
constexpr bool HasRule<Ruled<T, Rules...>, Wanted> = (std::is_same_v<Rules, Wanted> || ...);

size_t Utf16Length(const std::string& utf8);
/// "2026-01-02T03:04:05", with up to seven digits of a fraction, then "Z", an offset or nothing, which means UTC.
std::optional<QDateTime> InstantIn(const Json& text);

template <class List, class Key>
using KeyOf = std::remove_cvref_t<std::invoke_result_t<Key, typename List::const_reference>>;

} // namespace Detail

template <class T, std::derived_from<Detail::Rule> Rule>
auto operator|(T& field, Rule rule) {
    return Detail::Ruled<T, Rule>{field, {rule}};
}

template <class T, class... Rules, std::derived_from<Detail::Rule> Rule>
auto operator|(Detail::Ruled<T, Rules...> field, Rule rule) {
    return Detail::Ruled<T, Rules..., Rule>{field.value, std::tuple_cat(field.rules, std::tuple(rule))};
}

/// The member must be there, even where the field or the binding lets others be absent. Only a std::optional may be
/// null.
struct Present : Detail::Rule {};

/// An absent member, and null, keep the field's default.
struct OrDefault : Detail::Rule {};

/// A number or an enumeration between these two, both allowed.
class Within : public Detail::Rule {
public:
    constexpr Within(qint64 lowest, qint64 highest) : m_lowest(lowest), m_highest(highest) {}

    std::string_view ProblemWith(const auto& value) const {
        using T = std::remove_cvref_t<decltype(value)>;
        if constexpr (std::is_enum_v<T>)
            return ProblemWith(qToUnderlying(value));
        else if constexpr (std::is_integral_v<T>)
            return std::cmp_less(value, m_lowest) || std::cmp_greater(value, m_highest) ? Problem : "";
        else
            return value >= m_lowest && value <= m_highest ? "" : Problem;
    }

private:
    static constexpr const char* Problem = "is out of range";

    qint64 m_lowest;
    qint64 m_highest;
};

constexpr Within AtLeast(qint64 lowest) {
    return {lowest, std::numeric_limits<qint64>::max()};
}

/// A text of at most so many UTF-16 units, or a list or map of at most so many entries.
class UpTo : public Detail::Rule {
public:
    constexpr explicit UpTo(size_t highest) : m_highest(highest) {}

    std::string_view ProblemBefore(const Json& json) const {
        const size_t length = json.is_string()       ? Detail::Utf16Length(json.get_ref<const std::string&>())
                              : json.is_structured() ? json.size()
                                                     : 0;
        return length > m_highest ? "is too long" : "";
    }

private:
    size_t m_highest;
};

/// A text, list or map that is not empty, or a GUID that is not all zeros.
struct Filled : Detail::Rule {
    std::string_view ProblemWith(const auto& value) const {
        if constexpr (requires { value.isEmpty(); })
            return value.isEmpty() ? "must not be empty" : "";
        else
            return value.isNull() ? "must not be empty" : "";
    }
};

/// One of these texts, in exactly this spelling.
template <size_t Count>
class OneOf : public Detail::Rule {
public:
    constexpr explicit OneOf(std::convertible_to<std::string_view> auto... texts) : m_texts{texts...} {}

    std::string_view ProblemWith(const QString& value) const {
        return std::ranges::find(m_texts, value.toStdString()) != m_texts.end() ? "" : "is none of the known texts";
    }

private:
    std::array<std::string_view, Count> m_texts;
};
template <class... Texts>
OneOf(Texts...) -> OneOf<sizeof...(Texts)>;

/// A date whose text ends in "Z". Stands on a QDateTime, or on a QString that keeps the text as it came.
struct InUtc : Detail::Rule {
    std::string_view ProblemBefore(const Json& json) const {
        return Detail::InstantIn(json) && json.get_ref<const std::string&>().ends_with('Z') ? "" : "must be a UTC date";
    }
};

/// A QString that keeps the text of a date as it came.
struct DateText : Detail::Rule {
    std::string_view ProblemBefore(const Json& json) const { return Detail::InstantIn(json) ? "" : "must be a date"; }
};

/// Each entry of a list, or value of a map, keeps this rule.
template <class EntryRule>
class Each : public Detail::Rule {
public:
    constexpr explicit Each(EntryRule rule) : m_rule(rule) {}

    std::string_view ProblemBefore(const Json& json) const {
        const auto problemOf = [&](const Json& entry) { return m_rule.ProblemBefore(entry); };
        return json.is_structured() ? First(json, problemOf) : std::string_view();
    }
    std::string_view ProblemWith(const auto& list) const {
        return First(list, [&](const auto& entry) { return m_rule.ProblemWith(entry); });
    }

private:
    static std::string_view First(const auto& list, auto problemOf) {
        for (const auto& entry : list)
            if (const std::string_view problem = problemOf(entry); !problem.empty())
                return problem;
        return {};
    }

    EntryRule m_rule;
};

/// Each key of a map keeps this rule.
template <class KeyRule>
class Keys : public Detail::Rule {
public:
    constexpr explicit Keys(KeyRule rule) : m_rule(rule) {}

    std::string_view ProblemWith(const auto& map) const {
        for (auto entry = map.keyBegin(); entry != map.keyEnd(); ++entry)
            if (const std::string_view problem = m_rule.ProblemWith(*entry); !problem.empty())
                return problem;
        return {};
    }

private:
    KeyRule m_rule;
};

/// No two entries of a list have the same key, as in `players | Distinct(&Player::userId)`. Without a key, no two are
/// the same.
template <class Key = std::identity>
class Distinct : public Detail::Rule {
public:
    constexpr explicit Distinct(Key key = {}) : m_key(key) {}

    std::string_view ProblemWith(const auto& list) const {
        std::set<Detail::KeyOf<std::remove_cvref_t<decltype(list)>, Key>> keys;
        for (const auto& entry : list)
            if (!keys.insert(std::invoke(m_key, entry)).second)
                return "has two entries of one key";
        return {};
    }

private:
    Key m_key;
};

/// Each entry of a list has a lower key than the one before it.
template <class Key>
class Descending : public Detail::Rule {
public:
    constexpr explicit Descending(Key key) : m_key(key) {}

    std::string_view ProblemWith(const auto& list) const {
        const bool isOrdered =
            std::ranges::adjacent_find(list, std::ranges::less_equal(), m_key) == std::ranges::end(list);
        return isOrdered ? "" : "is out of order";
    }

private:
    Key m_key;
};

} // namespace Dravelin
