#pragma once

#include "engine/scene/Component.h"
#include "protocol/records/BaseInfo.h"
#include "protocol/records/Clan.h"
#include "protocol/records/LoginData.h"
#include "settings/ClientSettings.h"

namespace Dravelin {

/// The state that the whole client reads: version, prices, the signed-in account and the flags of the settings page.
/// The main scene owns it, as the base of `GameManager`, which drives it. Main thread only.
class GameState : public Component {
    Q_OBJECT
    SCENE_INSTANCE(GameState, instance)

public:
    /// Takes its first values from `ClientSettings`.
    GameState();

    /// The version as the player reads it, as a number, and in hundredths as the servers take it.
    QString ApplicationVersion;
    float Version;
    int BuildVersion() const;

    int LanguageIndex;
    ApplicationStore Store;
    QString website;
    EncryptLIB encrypt;

    BaseInfo baseINFO;
    /// None before the first sign-in. A refresh replaces the record; a sign-out leaves it. For reading: whoever changes
    /// it does so through an `AccountMark`.
    std::shared_ptr<LoginData> CashUserData;
    std::optional<Clan> clan;

    bool StreamMode = false;
    bool ButtonLikeEnable = true;
    bool AutoConfirmEnable = true;
    bool BatterySave = true;
    bool EnableMessageNotification = true;
    /// The microphone opens by itself when the player's turn begins.
    bool autoMic = true;
    bool AutoGainDefault = false;

    bool VoipLimitEnable = true;
    float VoipLimitInSec = 20;
    float VoipLimitBackSpeed = 3;
    int sampleRateDevice = 48'000;
    int androidVersion = -1;

    /// None after a sign-out, though the record stays. Keep an `AccountMark` to find the same account after a wait.
    std::shared_ptr<const LoginData> SignedInAccount() const;
    /// Caches and stores the account, which is then signed in.
    void SetAccount(LoginData data);

    // What lower folders ask of the account's life. `GameManager` does the work; a scene without it has no sign-in.

    /// Ends any entry in progress and returns the version of the new one.
    virtual qint64 BeginAccountEntry() { return 0; }
    virtual bool IsAccountEntryCurrent(qint64 /*version*/) const { return false; }
    virtual void AcceptAuthenticatedAccount(std::optional<LoginData> /*data*/, const QString& /*authenticatedToken*/,
                                            qint64 /*version*/) {}
    virtual void LogoutLocalOnly() {}
    virtual void LogoutRevokedIdentity(const QString& /*expectedUsername*/, const QString& /*expectedToken*/) {}
    virtual void ReloadMainDataAndRefreshMainPage(std::function<void(bool)> /*onFinish*/ = {}) {}
    virtual void LoadMyClan(Action /*onFinish*/ = {}) {}

signals:
    /// The cached account is another record, or has other values.
    void accountChanged();

protected:
    /// The player signs out: nobody is signed in until the next `SetAccount`.
    void EndAccount() { m_isSignedOut = true; }

private:
    friend class AccountMark;
    void ChangeAccount(const std::function<void(LoginData&)>& change);

    bool m_isSignedOut = false;
};

} // namespace Dravelin
