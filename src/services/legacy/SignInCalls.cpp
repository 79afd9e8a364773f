#include "services/legacy/MorvaneService.h"

#include "api/ApiClient.h"
#include "api/LoginRequestPaths.h"
#include "engine/platform/Platform.h"
#include "protocol/ClientAccessPolicy.h"
#include "services/hub/ServiceHub.h"
#include "services/legacy/CallParts.h"
#include "settings/Dal.h"
#include "settings/GameState.h"
#include "shell/UIManager.h"

namespace Dravelin {

namespace {

constexpr int MinUsernameLength = 5;
constexpr int MinPasswordLength = 8;

QString CredentialsProblem(const QString& username, const QString& password) {
    if (username.isEmpty() || password.isEmpty())
        return "لطفا نام کاربری و رمز عبور را وارد نمایید!";
    if (username.size() < MinUsernameLength)
        return "طول نام کاربری حداقل باید 5 کارکتر باشد!";
    if (password.size() < MinPasswordLength)
        return "طول رمز عبور حداقل باید 8 کارکتر باشد!";
    return {};
}

QString SignInProblem(bool ok, const std::optional<LoginData>& account) {
    if (!ok)
        return "ارتباط اینترتی خود را بررسی نمایید!";
    if (!account)
        return "خطا در ورود به حساب لطفا مجدد اقدام نمایید!!";
    if (ClientAccessPolicy::IsAccessRejection(account->AccessFailureCode))
        return ClientAccessPolicy::PersianMessage(account->AccessFailureCode);
    if (!account->LoginOk)
        return "نام کاربری یا رمز عبور صحیح نمی‌باشد و یا محدود شده اید!";
    return {};
}

QString DeviceId() {
    return Platform::Current().device->Identifier();
}

} // namespace

void MorvaneService::DoLogin() {
    const QPointer ui = UIManager::instance;
    const QString username = textOf(ui->txtLoginUsername);
    const QString password = textOf(ui->txtLoginPassword);
    const QString problem = CredentialsProblem(username, password);
    ui->ShowMessageOnLoginPanel(problem);
    if (!problem.isEmpty())
        return;

    const qint64 version = GameState::instance->BeginAccountEntry();
    LoginByUserName(username, password, [ui, version](bool ok, const std::optional<LoginData>& account) {
        if (!GameState::instance->IsAccountEntryCurrent(version))
            return;
        if (const QString refusal = SignInProblem(ok, account); !refusal.isEmpty())
            ui->ShowMessageOnLoginPanel(refusal);
        else
            GameState::instance->AcceptAuthenticatedAccount(account, account->Token, version);
    });
}

void MorvaneService::LoginByUserName(const QString& username, const QString& password,
                                     QueryCallback<LoginData> onFinish) {
    const auto answer = [onFinish](std::optional<LoginData> account) { onFinish(true, std::move(account)); };
    Call({}, LoginRequestPaths::ByUsername(username, password, DeviceId(), GameState::instance->BuildVersion()),
         Reply::Record<LoginData>(answer), Answering(onFinish, false, std::nullopt),
         {.onError = [](const QString& error) { Log::Info("Account", "Login Failed!==>" + error); },
          .onAccessError = [answer](const QString& code) { answer(LoginData{.AccessFailureCode = code}); }});
}

void MorvaneService::LoginByToken(const QString& userToken, const QString& username,
                                  Callback<std::optional<LoginData>> onFinish, Action onTransportError) {
    Call({}, LoginRequestPaths::ByToken(username, userToken, DeviceId(), GameState::instance->BuildVersion()),
         Reply::Record(onFinish), [onTransportError](CallFailure) { onTransportError(); },
         {.onAccessError = [onFinish](const QString& code) { onFinish(LoginData{.AccessFailureCode = code}); }});
}

QString MorvaneService::BaseDataAddress() {
    return MethodAddress("getBaseData", {{"username", CachedAccount().Username}, {"TokenDB", Dal::GetTokenDB()}});
}

void MorvaneService::getBaseData(Callback<std::optional<LoginData>> onFinish) {
    const auto refused = Answering(onFinish, LoginData{});
    Call({}, BaseDataAddress(), Reply::RecordUnlessEmpty(onFinish, refused), refused);
}

void MorvaneService::LogoutEverywhere(const QString& username, const QString& token,
                                      Callback<ApiResult<bool>> onFinish) {
    const bool hasBackend = ServiceHub::Instance && ServiceHub::Instance->Api();
    if (!IsActive() || pendingLogoutCancellation || !hasBackend || username.isEmpty() || token.isEmpty())
        return onFinish({});

    const auto owned = std::make_shared<CancellationSource>();
    pendingLogoutCompletion = std::move(onFinish);
    pendingLogoutCancellation = owned;
    pendingLogoutLoader.emplace();

    const Json body{{"Username", username}, {"TokenUser", token}};
    Forget(ObserveLogoutAsync(
        ServiceHub::Instance->Api()->PostAnonymousNoContentAsync("services/LogoutEverywhere", body, owned->Token()),
        owned));
}

Task<> MorvaneService::ObserveLogoutAsync(Task<ApiResult<bool>> operation, std::shared_ptr<CancellationSource> owned) {
    const QPointer self(this);
    ApiResult<bool> result;
    QString warning;
    try {
        result = co_await std::move(operation);
        if (result.IsFailure())
            warning = "Server confirmation failed: " + Describe(result.Error());
    } catch (const OperationCancelled&) {
    } catch (const std::exception& error) {
        warning = "Request failed: " + ErrorTypeName(error);
    }
    if (!self || pendingLogoutCancellation != owned)
        co_return;
    if (!warning.isEmpty())
        Log::Warning("Logout", warning);
    CompleteLogout(result);
}

void MorvaneService::CompleteLogout(const ApiResult<bool>& result) {
    const Callback<ApiResult<bool>> onFinish = std::exchange(pendingLogoutCompletion, {});
    if (const auto cancellation = std::exchange(pendingLogoutCancellation, {}))
        cancellation->Cancel();
    pendingLogoutLoader.reset();
    onFinish(result);
}

void MorvaneService::CancelRequestsForLogout() {
    pendingLogoutCompletion = {};
    CompleteLogout({});
    CancelGetRequests();
}

} // namespace Dravelin
