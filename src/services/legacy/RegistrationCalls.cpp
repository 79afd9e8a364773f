#include "services/legacy/MorvaneService.h"

#include "api/RegistrationRequest.h"
#include "protocol/ClientAccessPolicy.h"
#include "services/legacy/CallParts.h"
#include "settings/Dal.h"
#include "settings/GameState.h"
#include "shell/UIManager.h"

#include <QScopeGuard>

namespace Dravelin {

namespace {

constexpr auto NoConnection =
    "اتصال به سرویس ثبت‌نام برقرار نشد. دوباره تلاش کنید.";
constexpr int MaxCodeDigits = 32;

/// Leaves `number` at 0 when the call fails or its reply is no number.
ServiceRequest AskForNumber(const QString& method, int& number) {
    return {.method = method,
            .onSuccess = [&number](const QString& reply) { number = Reply::Integer(reply).value_or(0); }};
}

void OpenCodePanel(UIManager& ui, const QString& mobile) {
    setText(ui.txtRegisterFinallCode, {});
    hide(ui.panelRegister);
    show(ui.panelRegisterFinall);
    setText(ui.txtRegisterFinallMobile, "(+98" + mobile + ")");
    ui.ShowMessageOnRegisterFainallPanel({});
    Dal::SetLastSmsTime(Time::UtcNow());
}

void ShowSuccess(const QString& message) {
    UIManager::instance->ShowMessageOnLoginPanel(message);
    setValue(UIManager::instance->txtLoginMessage, "isGoodNews", true);
}

} // namespace

void MorvaneService::RegisterStart() {
    if (registrationBusy || !isShown(UIManager::instance->panelRegister))
        return;
    const std::optional<RegistrationRequest> form = UIManager::instance->GetRegisterData();
    registerData = form ? std::make_shared<RegistrationRequest>(*form) : nullptr;
    if (registerData)
        StartRoutine(RequestSms(registerData));
}

Routine MorvaneService::RequestSms(Form form) {
    registrationBusy = true;
    const auto end = qScopeGuard([self = QPointer(this), form] {
        if (self)
            self->EndRegistrationStep(form);
    });
    const QPointer ui = UIManager::instance;
    const auto isCurrent = [&] { return registerData == form && ui && isShown(ui->panelRegister); };

    int verdict = 0;
    co_await CallHubOwned(AskForNumber(form->CheckPath(), verdict));
    if (!isCurrent())
        co_return;
    if (verdict != 1) {
        ui->ShowMessageOnRegisterPanel(verdict == 0 ? NoConnection : RegistrationRequest::Message(verdict));
        co_return;
    }

    int secondsToWait = 0;
    co_await CallHubOwned(AskForNumber(form->SmsPath(), secondsToWait));
    if (!isCurrent())
        co_return;
    if (secondsToWait < 0)
        OpenCodePanel(*ui, form->Mobile);
    else if (secondsToWait > 0)
        ui->ShowMessageOnRegisterPanel(QString("%1 ثانیهٔ دیگر صبر کنید.").arg(secondsToWait));
    else
        ui->ShowMessageOnRegisterPanel(NoConnection);
}

void MorvaneService::RegisterFinall() {
    UIManager& ui = *UIManager::instance;
    if (registrationBusy || !registerData || !isShown(ui.panelRegisterFinall))
        return;
    const QString code = RegistrationRequest::NormalizeDigits(textOf(ui.txtRegisterFinallCode));
    if (!RegistrationRequest::Digits(code, 1, MaxCodeDigits))
        return ui.ShowMessageOnRegisterFainallPanel("کد پیامک را فقط با رقم وارد کنید.");

    ui.ShowMessageOnRegisterFainallPanel({});
    const Form form = registerData;
    form->SmsCode = code;
    StartRoutine(SubmitRegistration(form, GameState::instance->BeginAccountEntry()));
}

Routine MorvaneService::SubmitRegistration(Form form, qint64 entryVersion) {
    registrationBusy = true;
    const auto end = qScopeGuard([self = QPointer(this), form] {
        if (self)
            self->EndRegistrationStep(form);
    });

    int createdId = 0;
    QString problem = RegistrationRequest::UnknownOutcome;
    co_await CallHubOwned({
        .verb = "POST",
        .method = RegistrationRequest::Route,
        .body = ToJson(*form),
        .onSuccess = [&](const QString& reply) { RegistrationRequest::ReadReceipt(reply, true, createdId, problem); },
        .onServiceError =
            [&](const ApiError& error) { RegistrationRequest::ReadReceipt(error.RawBody, false, createdId, problem); },
    });

    UIManager& ui = *UIManager::instance;
    if (registerData != form || !GameState::instance->IsAccountEntryCurrent(entryVersion) ||
        !isShown(ui.panelRegisterFinall))
        co_return;
    if (createdId == 0) {
        ui.ShowMessageOnRegisterFainallPanel(problem);
        co_return;
    }

    registerData.reset();
    registrationBusy = false;
    hide(ui.panelRegisterFinall);
    show(ui.panelLogin);
    setText(ui.txtLoginUsername, form->Username);
    ShowSuccess("حساب ساخته شد. در حال ورود…");
    SignInAfterRegistration(*form, createdId, entryVersion);
}

void MorvaneService::SignInAfterRegistration(const RegistrationRequest& form, int createdId, qint64 entryVersion) {
    LoginByUserName(form.Username, form.Password, [=](bool, const std::optional<LoginData>& account) {
        UIManager& ui = *UIManager::instance;
        if (!GameState::instance->IsAccountEntryCurrent(entryVersion) || !isShown(ui.panelLogin))
            return;
        if (account && ClientAccessPolicy::IsAccessRejection(account->AccessFailureCode))
            ui.ShowMessageOnLoginPanel(ClientAccessPolicy::PersianMessage(account->AccessFailureCode));
        else if (account && account->LoginOk && account->ID == createdId && !account->Token.trimmed().isEmpty())
            GameState::instance->AcceptAuthenticatedAccount(account, account->Token, entryVersion);
        else
            ShowSuccess("حساب ساخته شد. برای ورود، نام کاربری و رمز خود را وارد کنید.");
    });
}

void MorvaneService::EndRegistrationStep(const Form& form) {
    form->SmsCode.clear();
    if (registerData == form)
        registrationBusy = false;
}

} // namespace Dravelin
