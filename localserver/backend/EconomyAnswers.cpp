/*
 * Registers the handlers that set an account's totals, sell and wear customization, and hand out
 * achievement awards. A handler that changes something first finds the account by the request's
 * credentials, answers `Marker(false)` without touching anything if that or its input fails, and
 * ends in `Changed`, which saves. Shop rows and achievements are computed by `SampleData` on each
 * call; what lasts is the profile, the worn items and the ids of collected awards in the
 * `Account`.
 */
#include "localserver/backend/Backend.h"

#include "localserver/backend/SampleData.h"
#include "localserver/https/Replies.h"
#include "protocol/records/Customize.h"

namespace Dravelin::Local {

namespace {

// Ties a query parameter to the profile field it sets, so one handler can serve several totals.
struct Total {
    const char* queryName;
    int LoginData::* field;
};

constexpr Total Gems{"gem", &LoginData::Gem};
constexpr Total Keys{"key", &LoginData::Key};
constexpr Total Cups{"cup", &LoginData::Cup};

} // namespace

void Backend::ServeEconomy() {
    const auto setting = [this](QList<Total> totals) {
        return [this, totals](const Request& request) {
            Account* account = Sender(request);
            // Every total is checked before the first is written, so `UpdateGemKey` with a "gem"
            // but no "key" leaves both as they were. The number replaces the old total; it is not
            // added to it.
            const auto isGiven = [&](const Total& total) { return request.Number(total.queryName).has_value(); };
            if (!account || !std::ranges::all_of(totals, isGiven))
                return Marker(false);
            for (const Total& total : totals)
                account->profile.*total.field = *request.Number(total.queryName);
            return Changed(*account);
        };
    };
    Get(m_server, "UpdateGem", setting({Gems}));
    Get(m_server, "UpdateKey", setting({Keys}));
    Get(m_server, "UpdateCup", setting({Cups}));
    Get(m_server, "UpdateGemKey", setting({Gems, Keys}));

    Get(m_server, "GetCustomizationList",
        [](const Request& request) { return RecordReply(SampleData::ShopPage(request.Number("page").value_or(1))); });
    // Only what the account owns can be put on or taken off this way.
    Post(m_server, "UpdateCustomization", [this](const Request& request) {
        const auto update = BodyOf<UpdateCustomization>(request).value_or(UpdateCustomization{});
        Account* account = m_accounts.Authenticate(update.username, update.TokenUser);
        const auto items = ParseRecord<QList<CustomizeConfig>>(update.Customization);
        if (!account || !items)
            return Marker(false);
        for (const CustomizeConfig& item : *items)
            account->SetActive(item.idGroup, item.idItem, item.isActive);
        // The avatar travels apart from the list and is put on as an item of group 0.
        account->SetActive(0, update.updateAvatarID, true);
        return Changed(*account);
    });
}

void Backend::ServeAchievements() {
    // An empty account gives the plain list of goals, with no progress and nothing collected.
    Get(m_server, "getAchivement", [](const Request&) { return RecordReply(SampleData::Achievements({})); });
    Get(m_server, "getAchivementBaseData", [this](const Request& request) {
        const Account* account = Sender(request, "TokenDB");
        return RecordReply(account ? AchivementModelBaseData{SampleData::Achievements(*account), RecordOf(*account, {})}
                                   : AchivementModelBaseData{});
    });
    Get(m_server, "UpdateAchivementNew", [this](const Request& request) {
        Account* account = Sender(request);
        if (!account)
            return Marker(false);
        for (const AchivementModel& achievement : SampleData::Achievements(*account)) {
            // `isUsed` comes from `collectedAwards`, so an award pays once. With 12 games played,
            // id 1 (goal 10) pays its 20 gems on the first call, and a second call falls through
            // to `Marker(false)`.
            if (achievement.id == request.Number("AchivementID") && !achievement.isUsed &&
                achievement.curent >= achievement.total) {
                account->collectedAwards.append(achievement.id);
                account->profile.Gem += achievement.award;
                return Changed(*account);
            }
        }
        return Marker(false);
    });
    // Progress comes from the account's counters; of the client's list only the marks of collected awards are taken.
    Get(m_server, "UpdateAchivement", [this](const Request& request) {
        Account* account = Sender(request);
        const auto states = ParseRecord<QList<Achivement>>(request.Value("Achivement"));
        if (!account || !states)
            return Marker(false);
        // Marks an award as collected without adding gems; the payment belongs to
        // `UpdateAchivementNew`, which will then refuse that id.
        for (const Achivement& state : *states)
            if (state.isUsed && !account->collectedAwards.contains(state.id))
                account->collectedAwards.append(state.id);
        return Changed(*account);
    });
}

} // namespace Dravelin::Local
