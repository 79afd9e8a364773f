#include "app/menu/settings/Resolution.h"
#include "app/startup/Scenes.h"
#include "app/startup/SettingsFile.h"
#include "assets/DevelopmentSettings.h"
#include "core/Files.h"
#include "core/Setting.h"
#include "engine/platform/ScreenWakeLock.h"
#include "engine/scene/Stage.h"
#include "media/video/MediaVideoPlayer.h"
#include "settings/ClientSettings.h"
#include "settings/Dal.h"

#include <QCommandLineParser>
#include <QDir>
#include <QGuiApplication>
#include <QIcon>
#include <QQuickWindow>
#include <QStandardPaths>

#include <iostream>

using namespace Dravelin;

namespace {

constexpr int UsageError = 2;

int Fail(const QString& reason) {
    std::cerr << "dravelin: " << reason.toStdString() << '\n';
    return UsageError;
}

bool HasDisplay() {
    return std::ranges::any_of(std::array{"DISPLAY", "WAYLAND_DISPLAY", "QT_QPA_PLATFORM"},
                               [](const char* name) { return !qEnvironmentVariableIsEmpty(name); });
}

/// Reads the command line and the settings, which needs no display. Gives the exit code when there is nothing to run.
std::optional<int> Prepare(int argc, char** argv) {
    const QCoreApplication application(argc, argv);
    const QCommandLineOption config("config", "The deployment's settings (see docs/settings.md).", "file",
                                    QStandardPaths::writableLocation(QStandardPaths::AppConfigLocation) +
                                        "/settings.json");
    const QCommandLineOption dataDir("data-dir", "Where preferences and downloads are kept.", "folder",
                                     QStandardPaths::writableLocation(QStandardPaths::AppDataLocation));
    const QCommandLineOption assetPreview("asset-preview",
                                          "For developers: shows the asset preview in place of the game.");
    const QCommandLineOption microphoneTest("microphone-test",
                                            "For developers: plays the microphone back in place of the game.");
    const QCommandLineOption version({"v", "version"}, "Prints the version.");
    QCommandLineParser parser;
    parser.setApplicationDescription("A party game of secret roles for up to sixteen players.");
    parser.addHelpOption();
    parser.addOptions({version, config, dataDir, assetPreview, microphoneTest});
    parser.process(application);
    if (!parser.positionalArguments().isEmpty())
        return Fail("unexpected argument " + parser.positionalArguments().first());

    const bool canDoWithout = parser.isSet(version) && !parser.isSet(config) && !QFile::exists(parser.value(config));
    if (const std::optional<QString> problem = LoadSettingsFile(parser.value(config)); problem && !canDoWithout)
        return Fail(*problem);
    if (parser.isSet(version)) {
        std::cout << "dravelin " << Setting<ClientSettings>().version.toStdString() << '\n';
        return EXIT_SUCCESS;
    }

    Setting<DevelopmentSettings>().assetPreview |= parser.isSet(assetPreview);
    Setting<DevelopmentSettings>().microphoneTest |= parser.isSet(microphoneTest);

    if (!HasDisplay())
        return Fail("there is no display to open a window on.");
    const QDir folder(parser.value(dataDir));
    if (!folder.mkpath("."))
        return Fail(folder.path() + ": the data folder cannot be made.");
    if (!ClaimFolder(folder.path()))
        return Fail(folder.path() + ": the game is already running on this data folder.");
    SetDataFolder(folder.absolutePath());
    return std::nullopt;
}

} // namespace

int main(int argc, char** argv) {
    QCoreApplication::setApplicationName("dravelin");
    if (const std::optional<int> exitCode = Prepare(argc, argv))
        return *exitCode;

    Log::WriteToConsole();
    MediaVideoPlayer::UseSystemDecoder();
    const QGuiApplication application(argc, argv);
    QGuiApplication::setApplicationVersion(Setting<ClientSettings>().version);
    QGuiApplication::setDesktopFileName("dravelin");

    const ScreenWakeLock wakeLock;
    Stage stage(Platform::Linux());
    stage.Window()->setTitle("دراولین");
    ApplyStoredResolution();
    stage.SetVerticalSync(!Dal::GetBatterySave());
    ShowFirstScene(stage);
    const auto showIcon = [] { QGuiApplication::setWindowIcon(QIcon(ArtFolder() + "/icon/dravelin.png")); };
    QObject::connect(stage.Window(), &QQuickWindow::frameSwapped, &application, showIcon, Qt::SingleShotConnection);
    stage.Run();
    return QGuiApplication::exec();
}
