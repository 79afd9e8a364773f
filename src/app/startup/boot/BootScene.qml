import QtQuick
import Dravelin.Startup

// What the player sees while the sound output settles and the main scene is put together.
Splash {
    AudioSettingsSetter {}
}
