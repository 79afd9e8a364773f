import QtQuick
import Dravelin.Engine
import Dravelin.Talk

// What talks and listens at the table, as long as the main scene.
Item {
    AndroidNativeSound {}
    ZVoip {}
    OlderVoice {}
    SharedVoiceClientController {}
    RoomListening {}
    MicrophoneRight {}
    ReportRecorder {}
}
