#include "services/legacy/MorvaneService.h"

#include "api/LoginRequestPaths.h"
#include "core/Setting.h"
#include "engine/platform/Platform.h"
#include "services/legacy/CallParts.h"
#include "services/legacy/LinkSettings.h"
#include "settings/GameState.h"

#include <QUrlQuery>

namespace Dravelin {

namespace {

const LinkSettings& Links() {
    return Setting<LinkSettings>();
}

bool IsAndroid() {
    return Platform::Current().device->SdkLevel() >= 0;
}

bool IsPersian() {
    return GameState::instance->LanguageIndex == 0;
}

void Open(const QString& target) {
    if (!target.isEmpty())
        Platform::Current().outside->Open(QUrl(target));
}

void OpenStorePage(const char* action, const char* failure) {
    const Platform& platform = Platform::Current();
    if (!platform.outside->Start({.action = action,
                                  .data = Links().bazaarDetailsPrefix + platform.device->OwnPackage(),
                                  .package = Links().bazaarPackage}))
        Log::Info("Links", failure);
}

QString DownloadPage() {
    switch (GameState::instance->Store) {
    case ApplicationStore::CafeBazar: return Links().bazaarDownload;
    case ApplicationStore::Maiket: return Links().maiketDownload;
    default: return Links().ownDownload;
    }
}

QString Invitation() {
    return QString(
               "سلام من Dravelin بازی می‌کنم و شما را هم به این بازی دعوت می‌کنم فقط حتما یادت باشه موقع ثبت نام از کد معرف من استفاده کن تا هم تو و هم من 100 الماس هدیه بگیریم. \n"
               "ممنون\n\n"
               "کد معرف من:%1\n\n"
               "لینک دانلود:\n%2")
        .arg(QString::number(CachedAccount().ID), DownloadPage());
}

/// Where the link operation of that name leads, if anywhere.
QString TargetOf(const QString& operation) {
    const LinkSettings& links = Links();
    const auto onAndroid = [](const QString& target) { return IsAndroid() ? target : QString(); };
    const QHash<QString, QString> targets = {
        {"OpenApplicationPageInCafeBazzar", onAndroid(links.bazaarDetailsPrefix)},
        {"SetComment", onAndroid(links.bazaarDetailsPrefix)},
        {"SendRefral", onAndroid(DownloadPage())},
        {"SendSupport", IsPersian() ? links.supportSms : links.supportEmail},
        {"GotoWebsite", links.website},
        {"FollowInstaGame", links.instagram},
        {"GotoInstagramKv", links.secondInstagram},
        {"GotoTelegramChanal", links.telegramChannel},
        {"GotoTelegramGroup", links.telegramGroup},
        {"GotoRubino", links.rubino},
        {"GotoRubikaChannel", links.rubikaChannel},
        {"GotoRubikaGroup", links.rubikaGroup},
        {"GotoRubikaLive", links.rubikaLive},
        {"GotoSupport", links.supportChat},
        {"GotoReport", links.reportChat},
        {"GotoYoutube", links.youtube},
        {"GotoAparat", links.aparat},
    };
    return targets.value(operation);
}

} // namespace

bool MorvaneService::HasTarget(const QString& operation) const {
    return !TargetOf(operation).isEmpty();
}

void MorvaneService::Follow(const QString& operation) {
    Open(TargetOf(operation));
}

void MorvaneService::OpenApplicationPageInCafeBazzar() {
    OpenStorePage("android.intent.action.VIEW", "Android open cafe Error!");
}

void MorvaneService::SetComment() {
    OpenStorePage("android.intent.action.EDIT", "Android Comment Error!");
}

void MorvaneService::SendRefral() {
    if (!IsAndroid())
        return;
    Platform::Current().outside->Start({.action = "android.intent.action.SEND",
                                        .type = "text/plain",
                                        .extras = {{"android.intent.extra.SUBJECT", "دعوتنامه با هدیه Dravelin"},
                                                   {"android.intent.extra.TEXT", Invitation()}},
                                        .chooserTitle = "Dravelin Refral"});
}

void MorvaneService::SendSupport() {
    using LoginRequestPaths::Encode;
    if (!HasTarget("SendSupport"))
        return;
    if (IsPersian())
        return Open("sms:" + Links().supportSms);
    Open("mailto:" + Links().supportEmail +
         "?subject=" + Encode("Dravelin support Request from " + CachedAccount().Username) +
         "&body=" + Encode("Write your problem:"));
}

void MorvaneService::GotoWebsite() {
    if (!HasTarget("GotoWebsite"))
        return;
    QUrl address(Links().website);
    QUrlQuery query(address);
    query.addQueryItem("lang", QString::number(GameState::instance->LanguageIndex));
    address.setQuery(query);
    Platform::Current().outside->Open(address);
}

} // namespace Dravelin
