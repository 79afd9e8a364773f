#pragma once

#include "core/Json.h"

#include <QList>

#include <optional>
#include <vector>

namespace Dravelin::NewScenariosClient {

/// "بازیکن 1" for seat 0. Null for what is no player's seat.
QString SeatName(std::optional<int> seat);

/// A value somewhere in the details that a server has sent, or none. It can be asked for anything: what it is not, it
/// does not give. Walks over lists and objects are bounded.
class DetailValue {
public:
    DetailValue() = default;
    explicit DetailValue(const Json& json) : m_json(&json) {}

    /// A member that is null counts as absent.
    DetailValue operator[](const char* member) const;
    explicit operator bool() const { return m_json; }
    bool IsObject() const { return m_json && m_json->is_object(); }
    bool IsList() const { return m_json && m_json->is_array(); }

    std::optional<int> Number() const;
    std::optional<bool> Flag() const;
    /// Null when it is no text.
    QString Text() const { return m_json && m_json->is_string() ? m_json->get<QString>() : QString(); }
    QString Seat() const { return SeatName(Number()); }

    /// The first entries of a list.
    std::vector<DetailValue> Entries(int most) const;
    /// The objects in a list.
    std::vector<DetailValue> Records() const;
    /// The players' seats in a list, in their order.
    QList<int> Seats() const;
    /// The members of an object whose names are players' seats.
    std::vector<std::pair<int, DetailValue>> BySeat() const;

private:
    const Json* m_json = nullptr;
};

} // namespace Dravelin::NewScenariosClient
