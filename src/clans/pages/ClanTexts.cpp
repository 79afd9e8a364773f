#include "clans/pages/ClanTexts.h"

#include "ui/SerializableColor.h"

namespace Dravelin::Clans {

namespace {
constexpr int ApprovedState = 1;
}

bool HasApprovedName(const Clan& clan) {
    return clan.state == ApprovedState;
}

QString MemberCountText(const Clan& clan) {
    return QString("%1/%2").arg(clan.memberCount).arg(clan.totalCount);
}

QColor ClanColour(const Clan& clan) {
    const auto colour = ParseRecord<SerializableColor>(clan.color);
    // It frames the clan's picture, also where the server leaves out how opaque it is.
    return colour ? QColor(colour->ToColor().rgb()) : QColor();
}

QString JoinTypeText(const Clan& clan) {
    switch (clan.activeJoinRequest) {
    case ByRequest: return "با درخواست";
    case Closed: return "بسته";
    default: return "باز";
    }
}

ClanJoinFilters JoinFiltersOf(const Clan& clan) {
    return ParseRecord<ClanJoinFilters>(clan.joinFilters).value_or(ClanJoinFilters{});
}

QString JoinFiltersText(const Clan& clan) {
    const ClanJoinFilters filters = JoinFiltersOf(clan);
    QStringList demands;
    const auto add = [&demands](const char* text, int minimum) {
        if (minimum > 0)
            demands << QString(text).arg(minimum);
    };
    add("حداقل تعداد بازی:%1", filters.GameCount);
    add("حداقل دقایق نظارت:%1", filters.NazerTime);
    add("حداقل دقایق بازی:%1", filters.PlayTime);
    return demands.isEmpty() ? "بدون فیلتر عضویت" : demands.join("\t\t");
}

bool MeetsJoinFilters(const Clan& clan, const LoginData& account) {
    if (clan.activeJoinRequest != ByRequest)
        return true;
    const ClanJoinFilters filters = JoinFiltersOf(clan);
    bool hasDemands = false;
    for (const auto [minimum, value] :
         {std::pair(filters.GameCount, account.Win + account.Loose), std::pair(filters.PlayTime, account.PlayTime),
          std::pair(filters.NazerTime, account.PlayTimeGod)}) {
        if (minimum > 0 && value >= minimum)
            return true;
        hasDemands |= minimum > 0;
    }
    return !hasDemands;
}

} // namespace Dravelin::Clans
