#include "localserver/backend/Backend.h"

#include "localserver/backend/SampleData.h"
#include "localserver/https/Replies.h"
#include "protocol/records/Customize.h"

namespace Dravelin::Local {

Backend::Backend(Services& services)
    : m_services(services), m_server(services.Https()), m_accounts(services.Accounts()),
      m_games(services.Get<GameServers>()) {
    ServeVersion();
    ServeSignIn();
    ServeRegistration();
    ServeAccountChanges();
    ServeEconomy();
    ServeAchievements();
    ServeProfiles();
    ServeRoomNames();
    ServeGames();
}

void Backend::ServeVersion() {
    const QString boardPicture = "board/welcome.png";
    m_services.baseInfo = {.GemCreateRoom = 10,
                           .EnableMatchmaker = true,
                           .EnableFriend = true,
                           .EnableViewGame = true,
                           .EnableMMTofangdar = true,
                           .EnableMMMozakere = true,
                           .EnableMMBazpors = true,
                           .EnableMMPedarkhande = true,
                           .GemChair = 5,
                           .GemRoom = 10,
                           .AvatarsCount = SampleData::AvatarPages * SampleData::AvatarsOnPage,
                           .messages = {{.msg = m_server.BaseUrl() + boardPicture, .IDmsg = 1}},
                           .GemClanBanner = 100,
                           .GemClanAvatar = 100,
                           .GemCreateClan = 500};

    m_server.Route("GET", boardPicture,
                   [](const Request&) { return Response::Bytes(SampleData::BoardPicture(), "image/png"); });
    Get(m_server, "GetBaseInfoGameVersion", [this](const Request&) {
        return RecordReply(BundleBaseInfoAndGetVersion{newestVersion, m_services.baseInfo});
    });
    GetAnonymous(m_server, "GetVersion", [this](const Request&) { return RecordReply(newestVersion); });
}

LoginData Backend::RecordOf(const Account& account, const QString& token) const {
    QList<CustomizeConfig> items;
    for (const OwnedItem& item : account.items)
        items.append({item.groupId, item.itemId, true, item.isActive});
    QList<Achivement> progress;
    for (const AchivementModel& achievement : SampleData::Achievements(account))
        progress.append({achievement.id, achievement.curent, achievement.isUsed});

    LoginData record = account.profile;
    // With a ban the client lets nobody in, whenever it ends.
    if (!account.IsBanned())
        record.LastState.clear();
    record.LoginOk = true;
    record.Token = token;
    record.CustomizationModelStr = WriteRecord(items);
    record.AchivementModelStr = WriteRecord(progress);
    record.ProfileContractVersion = 2;
    record.EquippedAppearance = account.Appearance();
    return record;
}

Account* Backend::Sender(const Request& request, const QString& tokenName) const {
    return m_accounts.Authenticate(request.Value("username"), request.Value(tokenName));
}

Response Backend::Changed(Account& account) {
    ++account.profile.SyncVersion;
    m_accounts.Save();
    return Marker(true);
}

} // namespace Dravelin::Local
