import QtQuick
import Dravelin.Engine
import Dravelin.Media

// The home clips on `screen`, a HomeVideoScreen of the page `home`. It stands outside that page, which is still hidden
// when the first frame is prepared.
Item {
    id: root

    required property HomeVideoScreen screen
    property alias hub: video.hub
    property alias home: video.home
    property alias blockers: video.blockers
    // The item in which further pages are made.
    property Item pages
    readonly property alias warmup: video

    HomeVideoPlaybackController {
        id: video
        player: MediaVideoPlayer {}
        display: root.screen.display
        effect: root.screen.dissolve
        discoveryRoots: root.pages ? [Stage.safeArea, root.pages] : [Stage.safeArea]
        onPublished: {
            if (disabledForDevice)
                root.screen.clear()
            else if (!firstFrameReady)
                root.screen.holdLastFrame()
        }
    }
}
