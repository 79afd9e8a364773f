#include "services/legacy/MorvaneService.h"

#include "engine/platform/Platform.h"
#include "protocol/records/EngineModels.h"
#include "services/legacy/CallParts.h"
#include "settings/GameState.h"

namespace Dravelin {

QML_COMPONENT(MorvaneService)

namespace {

constexpr qsizetype LongestLogged = 40;

/// The backend's newest version, and whether the player may go on without it.
struct Release {
    QString version;
    bool isOptional = false;

    static std::optional<Release> Parse(const QString& text) {
        const QStringList parts = text.split(',');
        if (parts.size() < 2)
            return std::nullopt;
        return Release{parts[0], parts[1].toLower() == "o"};
    }

    /// The backend writes it with the decimal sign of its own locale.
    std::optional<float> Number() const {
        bool isNumber = false;
        const float number = QString(version).replace('/', '.').replace('\\', '.').toFloat(&isNumber);
        return isNumber && std::isfinite(number) ? std::optional(number) : std::nullopt;
    }
};

/// It keeps every player out, and the panel that they see speaks of their network.
void LogFailedCheck(const QString& reason) {
    Log::Error("Startup", "The version check failed: " + reason);
}

void ReportRelease(const QString& text, const MorvaneService::VersionCallback& onFinished, auto isCurrent) {
    const std::optional<Release> release = Release::Parse(text);
    const std::optional<float> newest = release ? release->Number() : std::nullopt;
    if (!newest)
        LogFailedCheck('"' + text.left(LongestLogged).simplified() + "\" is no version.");
    if (!newest || !GameState::instance)
        onFinished(false, false, false);
    else if (isCurrent(GameState::instance->Version, *newest))
        onFinished(true, false, false);
    else
        onFinished(true, true, !release->isOptional);
}

} // namespace

void MorvaneService::GetVersionBaseInfo(VersionCallback onFinished) {
    const auto failed = Answering(onFinished, false, false, false);
    const auto use = [=](const BundleBaseInfoAndGetVersion& bundle) {
        if (!bundle.baseInfo)
            LogFailedCheck("\"baseInfo\" is missing.");
        if (!bundle.baseInfo || !GameState::instance)
            return failed();
        GameState::instance->baseINFO = *bundle.baseInfo;
        ReportRelease(bundle.version, onFinished, std::greater_equal());
    };
    Call({}, "GetBaseInfoGameVersion", Reply::RecordOrEmpty<BundleBaseInfoAndGetVersion>(use, LogFailedCheck), failed,
         {.onError = LogFailedCheck});
}

void MorvaneService::CheckVersion(VersionCallback onFinished) {
    const auto use = [onFinished](const QString& reply) {
        ReportRelease(Reply::WithoutQuotes(reply), onFinished, std::equal_to());
    };
    Call({.needsToken = false}, "GetVersion", Reply::Text(use), Answering(onFinished, false, false, false));
}

void MorvaneService::CancelGetRequests() {
    registerData.reset();
    registrationBusy = false;
    ++m_gemRound;
    m_balanceReading.End();
    ServiceFrame::CancelGetRequests();
}

void MorvaneService::OnHidden() {
    ServiceFrame::OnHidden();
    CompleteLogout({});
}

bool MorvaneService::CheckInternetConnection() {
    return Platform::Current().device->IsInternetReachable();
}

bool MorvaneService::IsPackageInstalled(const QString& packageName) {
    return Platform::Current().device->InstalledPackages().contains(packageName);
}

std::optional<QDateTime> MorvaneService::StringToDateTime(const QString& text) {
    return EngineModels::StringToDateTime(text);
}

QString MorvaneService::GenerateToken(const QDateTime& time) {
    return EngineModels::GenerateToken(time);
}

} // namespace Dravelin
