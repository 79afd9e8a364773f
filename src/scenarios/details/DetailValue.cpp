#include "scenarios/details/DetailValue.h"

#include "protocol/rooms/GameKinds.h"

#include <ranges>

namespace Dravelin::NewScenariosClient {
namespace {
constexpr int MostRecords = 256;
constexpr int MostSeats = Seats::PlayerCount;
} // namespace

QString SeatName(std::optional<int> seat) {
    return seat && Seats::IsPlayer(*seat) ? QString("بازیکن %1").arg(*seat + 1) : QString();
}

DetailValue DetailValue::operator[](const char* member) const {
    if (!IsObject())
        return {};
    const auto found = m_json->find(member);
    return found != m_json->end() && !found->is_null() ? DetailValue(*found) : DetailValue();
}

std::optional<int> DetailValue::Number() const {
    if (!m_json || !m_json->is_number_integer())
        return std::nullopt;
    const bool fits = m_json->is_number_unsigned() ? std::in_range<int>(m_json->get<quint64>())
                                                   : std::in_range<int>(m_json->get<qint64>());
    return fits ? std::optional(m_json->get<int>()) : std::nullopt;
}

std::optional<bool> DetailValue::Flag() const {
    return m_json && m_json->is_boolean() ? std::optional(m_json->get<bool>()) : std::nullopt;
}

std::vector<DetailValue> DetailValue::Entries(int most) const {
    std::vector<DetailValue> entries;
    if (IsList())
        for (const Json& entry : *m_json | std::views::take(most))
            entries.emplace_back(entry);
    return entries;
}

std::vector<DetailValue> DetailValue::Records() const {
    std::vector<DetailValue> records = Entries(MostRecords);
    std::erase_if(records, [](DetailValue entry) { return !entry.IsObject(); });
    return records;
}

QList<int> DetailValue::Seats() const {
    QList<int> seats;
    for (const DetailValue entry : Entries(MostSeats))
        if (const auto seat = entry.Number(); seat && Dravelin::Seats::IsPlayer(*seat))
            seats += *seat;
    return seats;
}

std::vector<std::pair<int, DetailValue>> DetailValue::BySeat() const {
    std::vector<std::pair<int, DetailValue>> members;
    if (IsObject())
        for (const auto& [name, member] : m_json->get_ref<const Json::object_t&>() | std::views::take(MostSeats)) {
            bool isNumber = false;
            const int seat = QString::fromStdString(name).toInt(&isNumber);
            if (isNumber && Dravelin::Seats::IsPlayer(seat))
                members.emplace_back(seat, DetailValue(member));
        }
    return members;
}

} // namespace Dravelin::NewScenariosClient
