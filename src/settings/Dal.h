#pragma once

#include "core/storage/Preferences.h"
#include "protocol/records/LastGameinfo.h"
#include "protocol/records/LoginData.h"
#include "protocol/records/ServerModel.h"
#include "protocol/records/TalkTime.h"

namespace Dravelin {

/// One value that the device keeps.
template <class T>
struct StoredValue {
    const char* key;
    Preferences::Protection protection = Preferences::Enciphered;

    std::optional<T> Read() const { return Preferences::Device().Get<T>(key); }
    /// What is stored as a text.
    template <class Record>
    std::optional<Record> ReadAs() const {
        return ParseRecord<Record>(Read().value_or(QString()));
    }

    void Write(const T& value) const {
        Preferences::Device().Set(key, value, protection);
        Preferences::Device().SaveSoon();
    }

    T ReadOrStore(const T& initial) const {
        if (const std::optional<T> stored = Read())
            return *stored;
        Write(initial);
        return initial;
    }

    void Delete() const {
        Preferences::Device().Delete(key);
        Preferences::Device().SaveSoon();
    }
};

/// What the client keeps on the device between runs, over the stage's `Preferences`. Every write is saved within a
/// frame, and a stored value that does not parse reads as absent. Main thread only.
class Dal {
    struct Stored {
        static constexpr StoredValue<int> isFirstRun{"isFirstRun", Preferences::Plain};
        static constexpr StoredValue<QString> UserIdentifire{"UserIdentifire", Preferences::Plain};
        static constexpr StoredValue<QString> UserName{"UserName"};
        static constexpr StoredValue<QString> TokenDB{"TokenDB"};
        static constexpr StoredValue<QString> LoginData{"LoginData"};
        static constexpr StoredValue<QDateTime> LastSmsTime{"LastSmsTime"};
        static constexpr StoredValue<QString> TalkTime{"TalkTime"};
        static constexpr StoredValue<QString> LastGameinfo{"LastGameinfo"};
        static constexpr StoredValue<QString> ServerModel{"ServerModel"};
        static constexpr StoredValue<QString> LastChalenge{"LastChalenge"};
        static constexpr StoredValue<int> LastGameRoleIndex{"LastGameRoleIndex"};
        static constexpr StoredValue<QList<int>> LastGameRolesInGame{"LastGameRolesInGame"};
        static constexpr StoredValue<bool> BackToGameActivated{"BackToGameActivated"};
        static constexpr StoredValue<int> MessageBoardIndex{"MessageBoardIndex"};
        static constexpr StoredValue<int> ResolationIndex{"ResolationIndex"};
        static constexpr StoredValue<int> MicOpenIndex{"MicOpenIndex"};
        static constexpr StoredValue<int> AutoGain{"AutoGain"};
        static constexpr StoredValue<bool> LikeButtonActive{"LikeButtonActive"};
        static constexpr StoredValue<bool> AutoConfirm{"AutoConfirm"};
        static constexpr StoredValue<bool> BatterySave{"BatterySave"};
        static constexpr StoredValue<bool> StreamMode{"StreamMode"};
        static constexpr StoredValue<bool> EnableMessageNotification{"EnableMessageNotification"};
        static constexpr StoredValue<float> VolumeFx{"VolumeFx"};
        static constexpr StoredValue<float> VolumeMusic{"VolumeMusic"};
        static constexpr StoredValue<float> VolumeRavi{"VolumeRavi"};
    };

public:
    static bool isFirstRun() { return Stored::isFirstRun.Read().value_or(0) == 0; }
    static void setFirstRun(int value) { Stored::isFirstRun.Write(value); }

    /// A device without an identity is given a guest's.
    static QString GetUserIdentifire();
    static QString GetNewUserIdentifire();
    static void SetNewUserIdentifire(const QString& newID) { Stored::UserIdentifire.Write(newID); }
    static void ClearUserIdentifire() { Stored::UserIdentifire.Delete(); }

    /// "GuestPlayer" on a fresh install, empty after a sign-out.
    static QString GetUserName() { return Stored::UserName.ReadOrStore("GuestPlayer"); }
    static void SetUserName(const QString& username) { Stored::UserName.Write(username); }
    /// Empty when nobody is signed in.
    static QString GetTokenDB() { return Stored::TokenDB.Read().value_or(QString()); }
    static void SetTokenDB(const QString& token) { Stored::TokenDB.Write(token); }
    static std::optional<LoginData> GetLoginData() { return Stored::LoginData.ReadAs<LoginData>(); }
    /// The password is left out.
    static void SetLoginData(std::optional<LoginData> loginData);

    static void SetLastSmsTime(const QDateTime& time) { Stored::LastSmsTime.Write(time.toUTC()); }
    /// Always true: the backend enforces the wait.
    static bool OkToSmsTime(int /*delaySeconds*/) { return true; }
    /// Negative once the wait is over; 0 when no SMS was ever asked for.
    static int GetReaminingSmsTime(int delaySeconds);

    static std::optional<TalkTime> getTalkTime() { return Stored::TalkTime.ReadAs<TalkTime>(); }
    static void setTalkTime(const QString& json) { Stored::TalkTime.Write(json); }

    static std::optional<LastGameinfo> GetLastGameInfo() { return Stored::LastGameinfo.ReadAs<LastGameinfo>(); }
    static void SetLastGameInfo(const std::optional<LastGameinfo>& game) {
        Stored::LastGameinfo.Write(WriteRecord(game));
    }
    static std::optional<ServerModel> GetServerModel() { return Stored::ServerModel.ReadAs<ServerModel>(); }
    static void SetServerModel(const std::optional<ServerModel>& server) {
        Stored::ServerModel.Write(WriteRecord(server));
    }
    static std::optional<LastChalenge> GetLastChalenge() { return Stored::LastChalenge.ReadAs<LastChalenge>(); }
    static void SetLastChalenge(const std::optional<LastChalenge>& chalenge) {
        Stored::LastChalenge.Write(WriteRecord(chalenge));
    }
    static int GetLastGameRoleIndex() { return Stored::LastGameRoleIndex.Read().value_or(-1); }
    static void SetLastGameRoleIndex(int roleIndex) { Stored::LastGameRoleIndex.Write(roleIndex); }
    static QList<int> GetLastGameRolesInGame() { return Stored::LastGameRolesInGame.Read().value_or(QList<int>()); }
    static void SetLastGameRolesInGame(const QList<int>& roles) { Stored::LastGameRolesInGame.Write(roles); }
    static bool GetBackToGameActivated() { return Stored::BackToGameActivated.Read().value_or(false); }
    static void SetBackToGameActivated(bool state) { Stored::BackToGameActivated.Write(state); }

    static int GetLastMessageBoardIndex() { return Stored::MessageBoardIndex.Read().value_or(-1); }
    static void SetLastMessageBoardIndex(int index) { Stored::MessageBoardIndex.Write(index); }
    static int GetResolationIndex() { return Stored::ResolationIndex.Read().value_or(0); }
    static bool IsResolationChosen() { return Stored::ResolationIndex.Read().has_value(); }
    static void SetResolationIndex(int index) { Stored::ResolationIndex.Write(index); }
    static int GetMicOpenIndex() { return Stored::MicOpenIndex.Read().value_or(1); }
    static void SetMicOpenIndex(int index) { Stored::MicOpenIndex.Write(index); }
    static int GetAutoGainIndex() { return Stored::AutoGain.Read().value_or(0); }
    static void SetAutoGainIndex(int index) { Stored::AutoGain.Write(index); }
    static bool GetLikeButtonActive() { return Stored::LikeButtonActive.Read().value_or(true); }
    static void SetLikeButtonActive(bool state) { Stored::LikeButtonActive.Write(state); }
    static bool GetAutoConfirm() { return Stored::AutoConfirm.Read().value_or(true); }
    static void SetAutoConfirm(bool state) { Stored::AutoConfirm.Write(state); }
    static bool GetBatterySave() { return Stored::BatterySave.Read().value_or(false); }
    static void SetBatterySave(bool state) { Stored::BatterySave.Write(state); }
    static bool GetStreamMode() { return Stored::StreamMode.Read().value_or(false); }
    static void SetStreamMode(bool state) { Stored::StreamMode.Write(state); }
    static bool GetEnableMessageNotification() { return Stored::EnableMessageNotification.Read().value_or(true); }
    static void SetEnableMessageNotification(bool state) { Stored::EnableMessageNotification.Write(state); }

    /// A volume that was never stored becomes `defaultValue`.
    static float getVolumeFx(float defaultValue) { return Stored::VolumeFx.ReadOrStore(defaultValue); }
    static void updateVolumeFx(float value) { Stored::VolumeFx.Write(value); }
    static float getVolumeMusic(float defaultValue) { return Stored::VolumeMusic.ReadOrStore(defaultValue); }
    static void updateVolumeMusic(float value) { Stored::VolumeMusic.Write(value); }
    static float getVolumeRavi(float defaultValue) { return Stored::VolumeRavi.ReadOrStore(defaultValue); }
    static void updateVolumeRavi(float value) { Stored::VolumeRavi.Write(value); }
};

} // namespace Dravelin
