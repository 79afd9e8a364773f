#include "app/startup/GameManager.h"
#include "app/startup/Scenes.h"
#include "app/startup/boot/ObbDownloader.h"
#include "assets/DevelopmentSettings.h"
#include "core/Files.h"
#include "core/Setting.h"
#include "settings/Dal.h"
#include "shell/UIManager.h"
#include "tests/support/walk/ClientWalk.h"

#include <QDir>

namespace Dravelin {
namespace {

using Local::Fault;
using Local::Response;
using StartUp = ClientWalk;

const QString VersionCheck = "services/GetBaseInfoGameVersion";

Fault Announces(const QString& version) {
    return Fault::Status(200, WriteRecord(BundleBaseInfoAndGetVersion{version, BaseInfo()}));
}

TEST_F(StartUp, WaitsForTheSoundOutputAtMostThreeSeconds) {
    phone->sampleRate = 44'100;
    ShowFirstScene(*stage);
    Advance(2.9);
    EXPECT_FALSE(GameManager::instance);
    Advance(0.2);
    const QPointer manager = GameManager::instance;
    ASSERT_TRUE(manager);

    phone->audioChanged();
    Frames(2);
    EXPECT_TRUE(manager) << "a late notice loaded the main scene again";
}

TEST_F(StartUp, GoesOnAtOnceWhenTheSoundOutputAnswersOrRefuses) {
    phone->sampleRate = 44'100;
    for (const bool resetWorks : {true, false}) {
        Restart();
        phone->audioResetWorks = resetWorks;
        ShowFirstScene(*stage);
        if (resetWorks)
            phone->audioChanged();
        Frames();
        EXPECT_TRUE(GameManager::instance) << resetWorks;
    }
}

TEST_F(StartUp, StaysAtTheMicrophonePanelUntilThePermissionIsGiven) {
    phone->microphoneGranted = false;
    phone->microphoneAnswer = PermissionAnswer::Denied;
    Launch();
    Tap("allowMicrophone");
    Picture("microphone-panel", 5);
    EXPECT_TRUE(Https().Requests().isEmpty());

    phone->microphoneAnswer = PermissionAnswer::Granted;
    Click("allowMicrophone");
    Reach("login");
    EXPECT_FALSE(FindShown("allowMicrophone"));
}

TEST_F(StartUp, GoesOnFromTheMicrophonePanelWhenThePermissionCameMeanwhile) {
    phone->microphoneGranted = false;
    Launch();
    Reach("allowMicrophone");
    phone->microphoneGranted = true;
    Click("allowMicrophone");
    Reach("login");
    EXPECT_EQ(phone->microphoneRequests, 0);
}

TEST_F(StartUp, TheTutorialNeedsTheMicrophoneCanBeSkippedAndOpensOnce) {
    Dal::setFirstRun(0);
    phone->microphoneGranted = false;
    Launch();
    Tap("tutorialNext");
    EXPECT_TRUE(Shows("دسترسی میکروفن باید فعال گردد!"));
    EXPECT_FALSE(FindShown("tutorialSkip"));

    Click("askMicrophone");
    Frames(2);
    EXPECT_FALSE(FindShown("askMicrophone"));
    for (int step = 1; step < 5; ++step)
        Click("tutorialNext");
    ASSERT_TRUE(isShown(UIManager::instance->panelSettings));
    Click(valueOf(FindShown("notifications"), "second").value<QQuickItem*>());
    EXPECT_FALSE(GameManager::instance->EnableMessageNotification) << "the page's end lies under the tour's buttons";
    Click("tutorialSkip");
    Reach("login");
    EXPECT_FALSE(isShown(UIManager::instance->panelSettings));

    Relaunch();
    Reach("login");
}

TEST_F(StartUp, OnlyAnOptionalUpdateCanBeIgnored) {
    Setting<ClientSettings>().website = "https://example.org/download";
    Https().SetFault(VersionCheck, Announces("9.5,f"));
    Launch();
    Tap("update");
    EXPECT_THAT(phone->opened, testing::ElementsAre(QUrl("https://example.org/download?lang=0")));
    EXPECT_FALSE(FindShown("ignoreUpdate"));
    Key(Qt::Key_Escape);
    EXPECT_TRUE(FindShown("update"));
    Key(Qt::Key_F5);
    EXPECT_FALSE(FindShown("login"));

    Https().ClearFaults();
    Https().SetFault(VersionCheck, Announces("9.5,o"));
    Setting<ClientSettings>().website.clear();
    Relaunch();
    Reach("ignoreUpdate");
    Picture("new-version");
    Click("update");
    EXPECT_TRUE(Shows("بازکردن پیوند انجام نشد."));
    Click("ignoreUpdate");
    Reach("login");
}

struct BadBackendCase {
    const char* name;
    QString path;
    Fault fault;
};

void PrintTo(const BadBackendCase& bad, std::ostream* out) {
    *out << bad.name;
}

class BadBackend : public ClientWalk, public testing::WithParamInterface<BadBackendCase> {};

TEST_P(BadBackend, EndsAtTheInternetPanelWhoseRetryWorks) {
    Https().SetFault(GetParam().path, GetParam().fault);
    Launch();
    Reach("retryStart");
    Picture("internet-panel");
    EXPECT_FALSE(FindShown("otherAccount")) << "it would skip the version check";

    Https().ClearFaults();
    Click("retryStart");
    Reach("login");
}

INSTANTIATE_TEST_SUITE_P(, BadBackend,
                         testing::Values(BadBackendCase{"Dead", "", Fault::Dropped()},
                                         BadBackendCase{"RubbishClock", "", Fault::Rubbish()},
                                         BadBackendCase{"RubbishVersion", VersionCheck, Fault::Rubbish()},
                                         BadBackendCase{"VersionWithoutFlag", VersionCheck, Announces("1.0")},
                                         BadBackendCase{"ServerError", VersionCheck, Fault::Status(500)},
                                         BadBackendCase{"CutOff", VersionCheck, Fault::CutOff()},
                                         BadBackendCase{"Endless", VersionCheck, Fault::Endless()}),
                         testing::PrintToStringParamName());

TEST_F(StartUp, ASilentBackendEndsAtTheInternetPanel) {
    Setting<ApiOptions>().requestTimeoutSeconds = 1;
    Https().SetFault(VersionCheck, Fault::Late(), 1);
    Launch();
    // On a busy machine that one second may run out for an honest answer too.
    for (int tries = 0; tries < 5 && !FindShown("login"); ++tries) {
        Tap("retryStart");
        Expect("the end of the start", [&] { return FindShown("login") || FindShown("retryStart"); });
    }
    Reach("login");
}

TEST_F(StartUp, ANetworkThatComesInTheLastPauseIsInTime) {
    for (const char* storedToken : {"", "refused"}) {
        for (const Fault& fault : {Fault::Dropped(), Fault::Late()}) {
            Dal::SetUserName("player");
            Dal::SetTokenDB(storedToken);
            Https().SetFault("", fault);
            Relaunch();
            Advance(2);
            ASSERT_TRUE(WaitFor([&] { return !BackgroundWork::Any() || Https().LateAnswerCount() > 0; }));
            Https().ClearFaults();
            Advance(Setting<ApiOptions>().ProbeTimeoutSeconds());
            Reach("login");
        }
    }
}

TEST_F(StartUp, ASlowSearchForTheServersIsNotBegunAnew) {
    const qsizetype roles = Setting<ApiOptions>().endpoints.size();
    Https().SetFault("services/GetTime", Fault::Late());
    Launch();
    Advance(2);
    ASSERT_TRUE(WaitFor([&] { return Https().LateAnswerCount() == roles; }));
    Advance(Setting<ApiOptions>().ProbeTimeoutSeconds() - 2);
    Https().ReleaseLateAnswers();
    Reach("login");
    EXPECT_EQ(Https().Requests("services/GetTime").size(), roles);
}

TEST_F(StartUp, APressTriesTheNetworkAtOnceHoweverOftenItFailed) {
    LaunchToLogin();
    Https().SetFault("", Fault::Dropped());
    for (int press = 0; press < 5; ++press) {
        SubmitLogin();
        Expect("an answer", [] { return !IsLoading(); });
    }
    Https().ClearFaults();
    SubmitLogin();
    ReachMainPage();
}

TEST_F(StartUp, SendsNothingToAnImpostor) {
    Local::LocalServers impostor;
    impostor.Https().KeepRequests();
    for (ApiEndpoint& endpoint : Setting<ApiOptions>().endpoints)
        endpoint.hosts.first().baseUrl = impostor.Https().BaseUrl();
    Launch();
    Reach("retryStart");
    EXPECT_TRUE(impostor.Https().Requests().isEmpty());
}

TEST_F(StartUp, ADevelopmentSettingOpensTheAssetPreviewInPlaceOfTheGame) {
    Setting<DevelopmentSettings>().assetPreview = true;
    ShowFirstScene(*stage);
    Expect("the preview", [&] { return Shows("Asset delivery preview"); });
    EXPECT_FALSE(GameManager::instance);
}

TEST_F(StartUp, OnlyAWholeExpansionFileCounts) {
    const QByteArray content(100'000, 'x');
    const QString path = dataFolder.filePath("expansion.obb");
    Setting<ExpansionSettings>().obbUrl = Https().BaseUrl() + "expansion";
    Https().Route("GET", "expansion", [&](const Local::Request&) { return Response::Bytes(content); });
    Https().SetFault("expansion", Fault::CutOff(), 1);

    ShowFirstScene(*stage);
    Expect("the failure", [&] { return Shows("Download Failed!"); });
    Reach("login");
    EXPECT_THAT(QDir(dataFolder.path()).entryList({"expansion*"}), testing::IsEmpty());

    Relaunch();
    EXPECT_EQ(ReadFile(path), content);
    Relaunch();
    EXPECT_EQ(Https().Requests("expansion").size(), 2);
}

} // namespace
} // namespace Dravelin
