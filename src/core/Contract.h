#pragma once

#include "core/Record.h"

namespace Dravelin {

/// What every answer of one service keeps to. An answer that breaks it is refused whole, by a JsonError that names the
/// member:
///
///     struct Badge { int id = 0; QString title; RECORD(id | AtLeast(1), title | OrDefault()) };
///     struct BadgePage { QList<Badge> items; bool hasMore = false; RECORD(items | UpTo(20), hasMore) };
///
///     constexpr Contract Badges{.maxLength = 64 * 1024};
///     const auto page = Badges.Read<BadgePage>(text);
///     Require(page.items.isEmpty() || page.items.first().id < cursor, "The page does not continue the list.");
///
/// Each member must be there, be not null and have the type of its field. std::optional and `OrDefault` allow it to be
/// absent or null; with `Present` it may only be null. Unknown members are passed over; a repeated one is an error.
struct Contract {
    /// In UTF-16 units.
    qsizetype maxLength = 1024 * 1024;
    int maxDepth = 24;
    /// Then "Id" and "id" are two members, and only the right one is found.
    bool exactNames = false;

    Json Parse(const QString& text) const;

    template <class T>
    T Read(const QString& text) const {
        return ReadPart<T>(Parse(text));
    }
    /// Reads what another record has kept as `Json`, such as the data of an envelope whose code came first.
    template <class T>
    T ReadPart(const Json& part) const {
        return FromJson<T>(part, Rules());
    }
    /// Reads one member, as in `Badges.Member<qint64>(row, "Amount", AtLeast(0))`.
    template <class T>
    T Member(const Json& object, std::string_view name, std::derived_from<Detail::Rule> auto... rules) const {
        T value{};
        Detail::ReadMember({object, Rules()}, name, Detail::Ruled<T, decltype(rules)...>{value, {rules...}});
        return value;
    }

private:
    constexpr Binding Rules() const { return {.anyCase = !exactNames, .complete = true}; }
};

/// For what an answer must keep to beyond its own fields, such as being the one that was asked for.
inline void Require(bool holds, const char* otherwise) {
    if (!holds)
        throw JsonError(otherwise);
}

} // namespace Dravelin
