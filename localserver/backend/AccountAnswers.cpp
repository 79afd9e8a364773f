#include "localserver/backend/Backend.h"

#include "api/RegistrationRequest.h"
#include "localserver/https/Replies.h"

namespace Dravelin::Local {

namespace {

constexpr int SmsCodeDigits = 5;
constexpr int MinPasswordLength = 8;
constexpr int ReferralGems = 100;

enum RegistrationCode {
    Accepted = 1,
    InvalidForm = -1,
    UsernameTaken = -2,
    MobileTaken = -3,
    DisplayNameTaken = -5,
    CodeExpired = -7,
    WrongCode = -11,
};

RegistrationCode CheckNames(AccountStore& accounts, const QString& username, const QString& mobile,
                            const QString& displayName) {
    if (username.isEmpty() || mobile.isEmpty() || displayName.isEmpty())
        return InvalidForm;
    if (accounts.ByUsername(username))
        return UsernameTaken;
    if (accounts.ByMobile(mobile))
        return MobileTaken;
    return accounts.ByDisplayName(displayName) ? DisplayNameTaken : Accepted;
}

struct Credentials {
    QString Username;
    QString TokenUser;

    RECORD(Username, TokenUser)
};

} // namespace

void Backend::ServeSignIn() {
    Get(m_server, "LoginByUsername2", [this](const Request& request) {
        Account* account = m_accounts.ByUsername(request.Value("username"));
        return SignIn(request, account && account->HasPassword(request.Value("password")) ? account : nullptr, {});
    });
    Get(m_server, "LoginByToken2",
        [this](const Request& request) { return SignIn(request, Sender(request), request.Value("TokenUser")); });
    Get(m_server, "getBaseData", [this](const Request& request) {
        const Account* account = Sender(request, "TokenDB");
        return RecordReply(account ? RecordOf(*account, {}) : LoginData{});
    });
    m_server.Route("POST", "services/LogoutEverywhere", [this](const Request& request) {
        const Credentials sender = BodyOf<Credentials>(request).value_or(Credentials{});
        Account* account = m_accounts.Authenticate(sender.Username, sender.TokenUser);
        if (!account)
            return Response::Status(401);
        account->tokenHashes.clear();
        m_accounts.Save();
        return Response::Status(204);
    });
    Get(m_server, "GetIsBanned", [this](const Request& request) {
        const Account* account = m_accounts.ByMobile(request.Value("mobile"));
        if (!account)
            return Code(-2);
        return account->IsBanned() ? Response::Text(account->profile.LastState) : RecordReply(UserStateDB{});
    });
}

Response Backend::SignIn(const Request& request, Account* account, const QString& token) {
    const std::optional<int> version = request.Number("clientVersion");
    if (!version || *version < lowestClientVersion)
        return Response::FromJson(
            {{"profileContractVersion", 2}, {"code", version ? "ClientVersionTooOld" : "ClientVersionRequired"}}, 403);
    if (!account)
        return RecordReply(LoginData{});
    return RecordReply(RecordOf(*account, token.isEmpty() ? m_accounts.IssueToken(*account) : token));
}

void Backend::ServeRegistration() {
    Get(m_server, "CheckUsernameMobile", [this](const Request& request) {
        return Code(
            CheckNames(m_accounts, request.Value("username"), request.Value("mobile"), request.Value("Displayname")));
    });
    Get(m_server, "SendSms", [this](const Request& request) {
        if (const int wait = sms.SecondsToWait(request.Value("mobile")))
            return Code(wait);
        sms.SendDigits(request.Value("mobile"), SmsCodeDigits);
        return Code(-1);
    });
    Post(m_server, RegistrationRequest::Route, std::bind_front(&Backend::Register, this));
}

Response Backend::Register(const Request& request) {
    const auto refuse = [](RegistrationCode code) {
        return Response::FromJson({{"success", false}, {"code", int(code)}}, 400);
    };
    const std::optional<RegistrationRequest> form = BodyOf<RegistrationRequest>(request);
    if (!form || RegistrationRequest(*form).ValidateForm({}))
        return refuse(InvalidForm);
    if (const auto code = CheckNames(m_accounts, form->Username, form->Mobile, form->DisplayName); code != Accepted)
        return refuse(code);
    if (const QString sent = sms.LastTo(form->Mobile); sent.isEmpty() || sent != form->SmsCode)
        return refuse(sent.isEmpty() ? CodeExpired : WrongCode);

    Account* referrer = m_accounts.ById(form->ReferralUserId.value_or(0));
    LoginData& profile = m_accounts.Create(form->Username, form->Password, form->DisplayName, form->IsMan).profile;
    profile.UserIdentity = form->Identity;
    profile.Mobile = form->Mobile;
    profile.Age = form->Age;
    profile.GroupCode = form->GroupCode.value_or(QString());
    if (referrer) {
        profile.Gem += ReferralGems;
        referrer->profile.Gem += ReferralGems;
        ++referrer->profile.RefralCount;
    }
    m_accounts.Save();
    return Response::FromJson({{"success", true}, {"code", int(Accepted)}, {"userId", profile.ID}});
}

void Backend::ServeAccountChanges() {
    Get(m_server, "UpdateDispalyName", [this](const Request& request) {
        Account* account = Sender(request);
        const QString name = request.Value("newDisplayname");
        if (!account || name.isEmpty() || m_accounts.ByDisplayName(name))
            return Marker(false);
        account->profile.DisplayName = name;
        return Changed(*account);
    });
    Get(m_server, "UpdateAge", [this](const Request& request) {
        Account* account = m_accounts.ByToken(request.Value("TokenUser"));
        if (!account || !request.Number("age"))
            return Marker(false);
        account->profile.Age = *request.Number("age");
        return Changed(*account);
    });
    Get(m_server, "ChangePassword", [this](const Request& request) {
        Account* account = Sender(request);
        if (!account || request.Value("newPass").size() < MinPasswordLength)
            return Code(-1);
        if (!account->HasPassword(request.Value("oldPass")))
            return Code(-3);
        account->SetPassword(request.Value("newPass"));
        m_accounts.Save();
        return Code(1);
    });
    Get(m_server, "ForgotPassword3", [this](const Request& request) {
        const QString mobile = request.Value("mobile");
        Account* account = m_accounts.ByMobile(mobile);
        if (!account)
            return RecordReply(QString("-1"));
        if (const int wait = sms.SecondsToWait(mobile))
            return RecordReply(QString("wait:%1").arg(wait));
        account->SetPassword(sms.SendDigits(mobile, MinPasswordLength));
        m_accounts.Save();
        return RecordReply(QString("1"));
    });
}

} // namespace Dravelin::Local
