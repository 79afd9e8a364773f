#include "app/menu/settings/Resolution.h"
#include "app/startup/Scenes.h"
#include "app/startup/SettingsFile.h"
#include "app/startup/StartProblem.h"
#include "assets/DevelopmentSettings.h"
#include "core/Files.h"
#include "core/Setting.h"
#include "engine/platform/ScreenWakeLock.h"
#include "engine/scene/GameFonts.h"
#include "engine/scene/Stage.h"
#include "media/video/MediaVideoPlayer.h"
#include "settings/ClientSettings.h"
#include "settings/Dal.h"

#include <QCommandLineParser>
#include <QDir>
#include <QGuiApplication>
#include <QIcon>
#include <QOpenGLContext>
#include <QOpenGLFunctions>
#include <QQuickWindow>
#include <QStandardPaths>

#include <iostream>
#include <unistd.h>

using namespace Dravelin;

namespace {

constexpr int UsageError = 2;

/// Reads the command line and the settings, which needs no display. Gives false when there is nothing to run.
bool Prepare(int argc, char** argv) {
    const QCoreApplication application(argc, argv);
    const QCommandLineOption config("config", "The deployment's settings (see docs/settings.md).", "file",
                                    FindSettingsFile());
    const QCommandLineOption dataDir("data-dir", "Where preferences and downloads are kept.", "folder",
                                     QStandardPaths::writableLocation(QStandardPaths::AppDataLocation));
    const QCommandLineOption assetPreview("asset-preview",
                                          "For developers: shows the asset preview in place of the game.");
    const QCommandLineOption version({"v", "version"}, "Prints the version.");
    QCommandLineParser parser;
    parser.setApplicationDescription("A party game of secret roles for up to sixteen players.");
    parser.addHelpOption();
    parser.addOptions({version, config, dataDir, assetPreview});
    parser.process(application);
    if (!parser.positionalArguments().isEmpty())
        throw StartProblem{"unexpected argument " + parser.positionalArguments().first()};

    const bool canDoWithout = parser.isSet(version) && !parser.isSet(config) && !QFile::exists(parser.value(config));
    if (const std::optional<QString> problem = LoadSettingsFile(parser.value(config)); problem && !canDoWithout)
        throw StartProblem{*problem, StartProblem::Settings};
    if (parser.isSet(version)) {
        std::cout << "dravelin " << Setting<ClientSettings>().version.toStdString() << '\n';
        return false;
    }

    Setting<DevelopmentSettings>().assetPreview |= parser.isSet(assetPreview);

    if (!HasDisplay())
        throw StartProblem{"there is no display to open a window on."};
    const QDir folder(parser.value(dataDir));
    if (!ClaimFolder(folder.path()))
        throw StartProblem{folder.path() + ": the game is already running on this data folder.", StartProblem::Running};
    if (!folder.exists() || !QFileInfo(folder.path()).isWritable())
        throw StartProblem{folder.path() + ": the data folder cannot be written.", StartProblem::DataFolder};
    SetDataFolder(folder.absolutePath());
    return true;
}

/// Whether Mesa's llvmpipe draws in place of a graphics card.
bool DrawsWithoutCard() {
    const QOpenGLContext* context = QOpenGLContext::currentContext();
    const GLubyte* renderer = context ? context->functions()->glGetString(GL_RENDERER) : nullptr;
    return QByteArrayView(renderer).contains("llvmpipe");
}

} // namespace

int main(int argc, char** argv) {
    QCoreApplication::setApplicationName("dravelin");
    try {
        if (!Prepare(argc, argv))
            return EXIT_SUCCESS;
    } catch (const StartProblem& problem) {
        Tell(problem, argc, argv);
        return UsageError;
    }

    GameFonts::HideOthers();
    Log::WriteToConsole();
    MediaVideoPlayer::UseSystemDecoder();
    const QGuiApplication application(argc, argv);
    QGuiApplication::setApplicationVersion(Setting<ClientSettings>().version);
    QGuiApplication::setDesktopFileName("dravelin");

    const ScreenWakeLock wakeLock;
    Stage stage(Platform::Linux());
    stage.Window()->setTitle("دراولین");
    // Qt finds out at the first frame that there is no OpenGL, and can then no longer draw without it.
    QObject::connect(stage.Window(), &QQuickWindow::sceneGraphError, [argv] {
        qputenv("QT_QUICK_BACKEND", "software");
        ::execv(QFile::encodeName(QCoreApplication::applicationFilePath()), argv);
    });
    // Makes Qt convert the frames of a video without OpenGL: an eighth of the work where there is no graphics card.
    QObject::connect(stage.Window(), &QQuickWindow::sceneGraphInitialized, [] {
        if (DrawsWithoutCard())
            QCoreApplication::setAttribute(Qt::AA_ForceRasterWidgets);
    });
    ApplyStoredResolution();
    stage.SetVerticalSync(!Dal::GetBatterySave());
    ShowFirstScene(stage);
    const auto showIcon = [] { QGuiApplication::setWindowIcon(QIcon(ArtFolder() + "/icon/dravelin.png")); };
    QObject::connect(stage.Window(), &QQuickWindow::frameSwapped, &application, showIcon, Qt::SingleShotConnection);
    stage.Run();
    ShrinkWhereItOpens();
    return QGuiApplication::exec();
}
