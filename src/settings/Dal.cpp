#include "settings/Dal.h"

#include "core/Time.h"
#include "core/storage/Preferences.h"
#include "settings/ProfileManager.h"

namespace Dravelin::Dal {

namespace {

template <class T>
struct Entry {
    const char* key;
    Preferences::Protection protection = Preferences::Enciphered;

    std::optional<T> Read() const { return Preferences::Device().Get<T>(key); }

    void Write(const T& value) const {
        Preferences::Device().Set(key, value, protection);
        Preferences::Device().Save();
    }

    T ReadOrStore(const T& initial) const {
        if (const std::optional<T> stored = Read())
            return *stored;
        Write(initial);
        return initial;
    }

    void Delete() const {
        Preferences::Device().Delete(key);
        Preferences::Device().Save();
    }
};

namespace Keys {
constexpr Entry<int> isFirstRun{"isFirstRun", Preferences::Plain};
constexpr Entry<QString> UserIdentifire{"UserIdentifire", Preferences::Plain};
constexpr Entry<QString> UserName{"UserName"};
constexpr Entry<QString> TokenDB{"TokenDB"};
constexpr Entry<QString> LoginData{"LoginData"};
constexpr Entry<QDateTime> LastSmsTime{"LastSmsTime"};
constexpr Entry<QString> TalkTime{"TalkTime"};
constexpr Entry<QString> LastGameinfo{"LastGameinfo"};
constexpr Entry<QString> ServerModel{"ServerModel"};
constexpr Entry<QString> LastChalenge{"LastChalenge"};
constexpr Entry<int> LastGameRoleIndex{"LastGameRoleIndex"};
constexpr Entry<QList<int>> LastGameRolesInGame{"LastGameRolesInGame"};
constexpr Entry<bool> BackToGameActivated{"BackToGameActivated"};
constexpr Entry<int> MessageBoardIndex{"MessageBoardIndex"};
constexpr Entry<int> ResolationIndex{"ResolationIndex"};
constexpr Entry<int> MicOpenIndex{"MicOpenIndex"};
constexpr Entry<int> AutoGain{"AutoGain"};
constexpr Entry<bool> LikeButtonActive{"LikeButtonActive"};
constexpr Entry<bool> AutoConfirm{"AutoConfirm"};
constexpr Entry<bool> BatterySave{"BatterySave"};
constexpr Entry<bool> StreamMode{"StreamMode"};
constexpr Entry<bool> EnableMessageNotification{"EnableMessageNotification"};
constexpr Entry<float> VolumeFx{"VolumeFx"};
constexpr Entry<float> VolumeMusic{"VolumeMusic"};
constexpr Entry<float> VolumeRavi{"VolumeRavi"};
} // namespace Keys

template <class T>
std::optional<T> ReadRecord(const Entry<QString>& entry) {
    return ParseRecord<T>(entry.Read().value_or(QString()));
}

} // namespace

bool isFirstRun() {
    return Keys::isFirstRun.Read().value_or(0) == 0;
}

void setFirstRun(int value) {
    Keys::isFirstRun.Write(value);
}

QString GetUserIdentifire() {
    return Keys::UserIdentifire.ReadOrStore(ProfileManager::GenerateUserIdentity());
}

QString GetNewUserIdentifire() {
    const std::optional<QString> old = Keys::UserIdentifire.Read();
    QString identity;
    do {
        identity = ProfileManager::GenerateUserIdentity();
    } while (identity == old);
    SetNewUserIdentifire(identity);
    return identity;
}

void SetNewUserIdentifire(const QString& newID) {
    Keys::UserIdentifire.Write(newID);
}

void ClearUserIdentifire() {
    Keys::UserIdentifire.Delete();
}

QString GetUserName() {
    return Keys::UserName.ReadOrStore("GuestPlayer");
}

void SetUserName(const QString& username) {
    Keys::UserName.Write(username);
}

QString GetTokenDB() {
    return Keys::TokenDB.Read().value_or(QString());
}

void SetTokenDB(const QString& token) {
    Keys::TokenDB.Write(token);
}

std::optional<LoginData> GetLoginData() {
    return ReadRecord<LoginData>(Keys::LoginData);
}

void SetLoginData(std::optional<LoginData> loginData) {
    if (loginData)
        loginData->Password.clear();
    Keys::LoginData.Write(WriteRecord(loginData));
}

void SetLastSmsTime(const QDateTime& time) {
    Keys::LastSmsTime.Write(time.toUTC());
}

bool OkToSmsTime(int) {
    return true;
}

int GetReaminingSmsTime(int delaySeconds) {
    const std::optional<QDateTime> sent = Keys::LastSmsTime.Read();
    return sent ? int(Time::UtcNow().msecsTo(sent->addSecs(delaySeconds)) / 1000) : 0;
}

std::optional<TalkTime> getTalkTime() {
    return ReadRecord<TalkTime>(Keys::TalkTime);
}

void setTalkTime(const QString& json) {
    Keys::TalkTime.Write(json);
}

std::optional<LastGameinfo> GetLastGameInfo() {
    return ReadRecord<LastGameinfo>(Keys::LastGameinfo);
}

void SetLastGameInfo(const std::optional<LastGameinfo>& gameInfo) {
    Keys::LastGameinfo.Write(WriteRecord(gameInfo));
}

std::optional<ServerModel> GetServerModel() {
    return ReadRecord<ServerModel>(Keys::ServerModel);
}

void SetServerModel(const std::optional<ServerModel>& serverModel) {
    Keys::ServerModel.Write(WriteRecord(serverModel));
}

std::optional<LastChalenge> GetLastChalenge() {
    return ReadRecord<LastChalenge>(Keys::LastChalenge);
}

void SetLastChalenge(const std::optional<LastChalenge>& lastChalenge) {
    Keys::LastChalenge.Write(WriteRecord(lastChalenge));
}

int GetLastGameRoleIndex() {
    return Keys::LastGameRoleIndex.Read().value_or(-1);
}

void SetLastGameRoleIndex(int roleIndex) {
    Keys::LastGameRoleIndex.Write(roleIndex);
}

QList<int> GetLastGameRolesInGame() {
    return Keys::LastGameRolesInGame.Read().value_or(QList<int>());
}

void SetLastGameRolesInGame(const QList<int>& roles) {
    Keys::LastGameRolesInGame.Write(roles);
}

bool GetBackToGameActivated() {
    return Keys::BackToGameActivated.Read().value_or(false);
}

void SetBackToGameActivated(bool state) {
    Keys::BackToGameActivated.Write(state);
}

int GetLastMessageBoardIndex() {
    return Keys::MessageBoardIndex.Read().value_or(-1);
}

void SetLastMessageBoardIndex(int index) {
    Keys::MessageBoardIndex.Write(index);
}

int GetResolationIndex() {
    return Keys::ResolationIndex.Read().value_or(0);
}

void SetResolationIndex(int index) {
    Keys::ResolationIndex.Write(index);
}

int GetMicOpenIndex() {
    return Keys::MicOpenIndex.Read().value_or(1);
}

void SetMicOpenIndex(int index) {
    Keys::MicOpenIndex.Write(index);
}

int GetAutoGainIndex() {
    return Keys::AutoGain.Read().value_or(0);
}

void SetAutoGainIndex(int index) {
    Keys::AutoGain.Write(index);
}

bool GetLikeButtonActive() {
    return Keys::LikeButtonActive.Read().value_or(true);
}

void SetLikeButtonActive(bool state) {
    Keys::LikeButtonActive.Write(state);
}

bool GetAutoConfirm() {
    return Keys::AutoConfirm.Read().value_or(true);
}

void SetAutoConfirm(bool state) {
    Keys::AutoConfirm.Write(state);
}

bool GetBatterySave() {
    return Keys::BatterySave.Read().value_or(false);
}

void SetBatterySave(bool state) {
    Keys::BatterySave.Write(state);
}

bool GetStreamMode() {
    return Keys::StreamMode.Read().value_or(false);
}

void SetStreamMode(bool state) {
    Keys::StreamMode.Write(state);
}

bool GetEnableMessageNotification() {
    return Keys::EnableMessageNotification.Read().value_or(false);
}

void SetEnableMessageNotification(bool state) {
    Keys::EnableMessageNotification.Write(state);
}

float getVolumeFx(float defaultValue) {
    return Keys::VolumeFx.ReadOrStore(defaultValue);
}

void updateVolumeFx(float value) {
    Keys::VolumeFx.Write(value);
}

float getVolumeMusic(float defaultValue) {
    return Keys::VolumeMusic.ReadOrStore(defaultValue);
}

void updateVolumeMusic(float value) {
    Keys::VolumeMusic.Write(value);
}

float getVolumeRavi(float defaultValue) {
    return Keys::VolumeRavi.ReadOrStore(defaultValue);
}

void updateVolumeRavi(float value) {
    Keys::VolumeRavi.Write(value);
}

} // namespace Dravelin::Dal
