#include "app/startup/GameManager.h"

#include "app/menu/settings/SettingsSwitches.h"
#include "app/startup/RequestPermissionScript.h"
#include "app/startup/tutorial/TutorialManager.h"
#include "core/Setting.h"
#include "engine/scene/Stage.h"
#include "services/hub/ServiceHub.h"
#include "services/legacy/MorvaneService.h"
#include "settings/Dal.h"
#include "shell/UIManager.h"
#include "shell/audio/MusicPlayer.h"
#include "ui/Browser.h"

#include <QKeyEvent>
#include <QQuickWindow>

namespace Dravelin {

QML_COMPONENT(GameManager)

namespace {
constexpr double LoaderPauseSeconds = 1.5;
constexpr int BatterySavingFrameRate = 35;
} // namespace

void GameManager::OnCreated() {
    sampleRateDevice = Platform::Current().audio->SampleRate();
    Stage::Current().Window()->installEventFilter(this);
}

bool GameManager::eventFilter(QObject*, QEvent* event) {
    if (event->type() != QEvent::KeyPress || static_cast<QKeyEvent*>(event)->key() != Qt::Key_F5 || !IsActive())
        return false;
    // Before an account is accepted there is nothing to leave, and a sign-out would skip the version check.
    if (!accountEntryPending && !accountEntrySession)
        return false;
    AskToSignOut();
    return true;
}

void GameManager::RunStartup() {
    MusicPlayer::instance->SetState(MusicPlayer::Home);
    loadConfigGame();
    Publish(versionChecked, false);
    show(UIManager::instance->panelStartLoader);
    androidVersion = Platform::Current().device->SdkLevel();
    m_loader.Stop();
    m_loader = StartRoutine(LoaderStart());
}

void GameManager::loadConfigGame() {
    BatterySave = Dal::GetBatterySave();
    Stage::Current().SetTargetFrameRate(BatterySave ? BatterySavingFrameRate : -1);
    autoMic = Dal::GetMicOpenIndex() == 1;
    AutoGainDefault = Dal::GetAutoGainIndex() == 1;
    AutoConfirmEnable = Dal::GetAutoConfirm();
    ButtonLikeEnable = Dal::GetLikeButtonActive();
    StreamMode = Dal::GetStreamMode();
    EnableMessageNotification = Dal::GetEnableMessageNotification();
    if (SettingsSwitches::instance)
        SettingsSwitches::instance->ShowStoredChoices();
}

Routine GameManager::LoaderStart() {
    UIManager& ui = *UIManager::instance;
    hide(ui.panelFirstRun);
    setText(ui.txtVersopnPanelStartLoader, "Version " + ApplicationVersion);
    ShowLoaderStep("Starting Game...", 0);
    const CancellationSource search;
    // A stored sign-in will want them. Nothing moves on the loader yet, so nobody sees that these frames take longer.
    if (!Dal::GetTokenDB().isEmpty()) {
        StartRoutine(MakePages());
        ServiceHub::Instance->FindHosts(search.Token());
    }
    co_await Seconds(LoaderPauseSeconds);

    if (Dal::isFirstRun()) {
        Dal::setFirstRun(1);
        FirstRunCalled = true;
        show(ui.panelFirstRun);
        hide(ui.panelStartLoader);
        TutorialManager::instance->StartTutorials();
        co_return;
    }

    ShowLoaderStep("Checking Mic Premission...", 0.3);
    if (!RequestPermissionScript::CheckMicPermision()) {
        hide(ui.panelStartLoader);
        show(ui.panelMicPermission);
        co_return;
    }
    ServiceHub::Instance->EndBackoff();
    const Completion<> hostFound = ServiceHub::Instance->FindHosts(search.Token());
    co_await Seconds(LoaderPauseSeconds);

    ShowLoaderStep("Checking game version...", 0.4);
    // On a slow network the search is about to end, and would take as long again.
    const double end = Time::Real() + Setting<ApiOptions>().ProbeTimeoutSeconds() - LoaderPauseSeconds;
    co_await Until([&] { return hostFound.IsDone() || Time::Real() >= end; });
    // The network may have come only now.
    if (!hostFound.IsDone())
        search.Cancel();
    ServiceHub::Instance->EndBackoff();

    hide(ui.panelNewVersion);
    hide(ui.panelNewVersion_btnIgnore);
    hide(ui.panelNewVersion_btnUpdate);
    MorvaneService::instance->GetVersionBaseInfo(std::bind_front(&GameManager::OnVersionChecked, this));
}

void GameManager::OnVersionChecked(bool isOk, bool hasNewVersion, bool isForced) {
    if (isOk && !hasNewVersion) {
        StartLoad();
        return;
    }
    UIManager& ui = *UIManager::instance;
    HideStartLoader();
    if (!isOk) {
        ui.SetPanelInternetVisble(true);
        return;
    }
    show(ui.panelNewVersion);
    setShown(ui.panelNewVersion_btnIgnore, !isForced);
    show(ui.panelNewVersion_btnUpdate);
}

void GameManager::ShowLoaderStep(const QString& text, double progress) {
    setText(UIManager::instance->txtDetailPanelStartLoader, text);
    setNumber(UIManager::instance->sliderPanelStartLoader, progress);
}

void GameManager::HideStartLoader() {
    hide(UIManager::instance->panelStartLoader);
    ShowLoaderStep("Loading...", 0);
}

void GameManager::DownloadApp() {
    OpenInBrowser(QUrl(website + QString("?lang=%1").arg(LanguageIndex)));
}

void GameManager::EnableMicPermissionAndRestartGame() {
    const auto restart = [self = QPointer(this)] {
        if (!self)
            return;
        hide(UIManager::instance->panelMicPermission);
        self->RunStartup();
    };
    if (RequestPermissionScript::CheckMicPermision())
        restart();
    else
        RequestPermissionScript::GetMicPermision({.granted = restart});
}

void GameManager::Quite() {
    Stage::Current().Quit();
}

} // namespace Dravelin
