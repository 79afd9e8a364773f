/*
 * Registers the player with QML during static initialization, so no test has to do it.
 */
#include "tests/support/media/ScriptedVideoPlayer.h"

#include <QQmlEngine>

namespace Dravelin {

const int ScriptedVideoPlayer::registered =
    qmlRegisterType<ScriptedVideoPlayer>("Dravelin.Media", 1, 0, "ScriptedVideoPlayer");

} // namespace Dravelin
