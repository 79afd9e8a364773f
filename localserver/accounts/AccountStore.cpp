/*
 * Holds the accounts in memory and ties them to the state file. The constructor reads them back
 * and creates the ready account if there are none, so the store is never empty and Ready can take
 * the front one. The lookups share Find, which returns the first match or null. Create changes
 * memory only, while IssueToken and Administrator save by themselves.
 */
#include "localserver/accounts/AccountStore.h"

#include "protocol/AccessType.h"

namespace Dravelin::Local {

namespace {

constexpr int FirstId = 1001;
constexpr int MaxDevices = 20;
constexpr int StartingGems = 500;
constexpr int StartingKeys = 20;
constexpr int StartingEmoji = 8;
constexpr int StartingAvatars = 60;

bool SameName(const QString& one, const QString& other) {
    return one.compare(other, Qt::CaseInsensitive) == 0;
}

} // namespace

AccountStore::AccountStore(StateFile& state) : m_state(state) {
    QList<Account> kept;
    m_state.Read("accounts", kept);
    // The state is read as a list but held in a deque, whose elements stay in place when others
    // are added at its end; pointers given out earlier stay good.
    m_accounts.assign(kept.begin(), kept.end());
    m_state.Write("accounts", [this] { return ToJson(m_accounts); });
    if (m_accounts.empty())
        CreateReadyAccount();
}

Account* AccountStore::ById(int id) {
    return Find([&](const Account& account) { return account.profile.ID == id; });
}

Account* AccountStore::ByUsername(const QString& username) {
    return Find([&](const Account& account) { return SameName(account.profile.Username, username); });
}

Account* AccountStore::ByDisplayName(const QString& displayName) {
    return Find([&](const Account& account) { return SameName(account.profile.DisplayName, displayName); });
}

Account* AccountStore::ByMobile(const QString& mobile) {
    // Without the check for an empty number, asking for one would find the first account that has
    // no mobile.
    return Find([&](const Account& account) { return !mobile.isEmpty() && account.profile.Mobile == mobile; });
}

Account* AccountStore::ByToken(const QString& token) {
    return Find([hash = HashOfToken(token)](const Account& account) { return account.tokenHashes.contains(hash); });
}

Account* AccountStore::Authenticate(const QString& username, const QString& token) {
    Account* account = ByUsername(username);
    return account && account->HasToken(token) ? account : nullptr;
}

Account& AccountStore::Create(const QString& username, const QString& password, const QString& displayName,
                              bool isMan) {
    // New accounts go to the end, so the last one has the highest ID.
    const int id = m_accounts.empty() ? FirstId : m_accounts.back().profile.ID + 1;
    Account& account = m_accounts.emplace_back();
    account.profile = {.DisplayName = displayName,
                       .Username = username,
                       .Gem = StartingGems,
                       .Key = StartingKeys,
                       .IsMan = isMan,
                       .ID = id,
                       .Age = 25};
    account.SetPassword(password);

    const auto wear = [&](int groupId, int itemId) {
        // Granting comes first, as SetActive refuses an item that is not owned.
        account.Grant(groupId, itemId);
        account.SetActive(groupId, itemId, true);
    };
    // Men have the even avatars and women the odd ones.
    wear(0, (2 * (id - FirstId) + (isMan ? 0 : 1)) % StartingAvatars);
    for (const int groupId : {1, 2, 4, 5})
        wear(groupId, 0);
    for (int emoji = 0; emoji < StartingEmoji; ++emoji)
        wear(3, emoji);
    return account;
}

QString AccountStore::IssueToken(Account& account) {
    const QString token = RandomSecret();
    account.tokenHashes.append(HashOfToken(token));
    // A 21st token pushes out the oldest, which signs that device out.
    if (account.tokenHashes.size() > MaxDevices)
        account.tokenHashes.removeFirst();
    Save();
    return token;
}

Account& AccountStore::Administrator() {
    if (Account* account = ByUsername(AdministratorUsername))
        return *account;
    Account& account = Create(AdministratorUsername, ReadyPassword, "ناظم میز", false);
    account.profile.AccType = AccessType::GameManager;
    // Create has not saved, so the account is first written here, with its access type already
    // set.
    Save();
    return account;
}

Account* AccountStore::Find(const std::function<bool(const Account&)>& matches) {
    const auto found = std::ranges::find_if(m_accounts, matches);
    return found == m_accounts.end() ? nullptr : &*found;
}

void AccountStore::CreateReadyAccount() {
    Account& account = Create(ReadyUsername, ReadyPassword, "آرش کمانگیر");
    LoginData& profile = account.profile;
    profile.Mobile = ReadyMobile;
    profile.Gem = 2500;
    profile.Key = 50;
    profile.Cup = 1240;
    profile.WinDeraz = 14;
    profile.WinCity = 25;
    profile.WinMostaghel = 3;
    // 14 + 25 + 3 makes 42 wins, and the losses below add up to 28. The achievements count from
    // these totals.
    profile.Win = profile.WinDeraz + profile.WinCity + profile.WinMostaghel;
    profile.LooseDeraz = 9;
    profile.LooseCity = 17;
    profile.LooseMostaghel = 2;
    profile.Loose = profile.LooseDeraz + profile.LooseCity + profile.LooseMostaghel;
    profile.PlayTime = 2730;
    profile.GodCount = 4;
    profile.PlayTimeGod = 165;
    profile.RefralCount = 2;
    profile.AdminGiftName = "چشم بیدار شهر";
    account.roomNames.append(
        {.id = 1, .name = "شب‌نشینی دوستان", .state = 1, .totalGame = 12, .score = 340});
    Save();
}

} // namespace Dravelin::Local
