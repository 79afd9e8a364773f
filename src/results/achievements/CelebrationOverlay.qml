import QtQuick
import Dravelin.Engine
import Dravelin.Media
import Dravelin.Results
import Dravelin.Ui

// Lies over a whole page while the claim of an achievement is celebrated. Its gems fly to the middle of `wallet`.
Item {
    id: root

    property Item wallet
    readonly property alias controller: celebration

    readonly property real t: celebration.time
    readonly property color tint: [Theme.accent, Theme.gem, Theme.independent, Theme.success][celebration.series]
    // How far the card has risen, and the gems have flown.
    readonly property real rise: celebration.Smooth((t - 1.55) / 0.95)
    readonly property real flight: celebration.Smooth((t - 1.85) / 0.9)
    property point target

    anchors.fill: parent
    visible: false
    opacity: celebration.Smooth(t / 0.2) * (1 - celebration.Smooth(4 * (t - 2.85)))
    onVisibleChanged: {
        if (visible)
            target = wallet && wallet.visible ? visual.mapFromItem(wallet, wallet.width / 2, wallet.height / 2) : Qt.point(230, -550)
    }

    ClaimCelebration { id: celebration }
    BackHandler { onBack: celebration.Stop() }
    InputBlocker {}
    // The wallet stays in sight above it.
    Rectangle {
        anchors.fill: parent
        gradient: Gradient {
            GradientStop { position: 0; color: Theme.faded(Theme.page, 0.3) }
            GradientStop { position: 0.12; color: Theme.faded(Theme.page, 0.95) }
        }
    }

    // Everything in it is placed from the middle.
    Item {
        id: visual
        anchors.centerIn: parent
        scale: Math.max(0.2, Math.min(1, root.width / 950, root.height / 1350))

        Repeater {
            model: 12

            Icon {
                required property int index

                readonly property real angle: 8 * root.t + index * 30
                readonly property real radius: 100 + 230 * celebration.Smooth(root.t / 1.2)

                x: radius * Math.cos(angle * Math.PI / 180) - width / 2
                y: -radius * Math.sin(angle * Math.PI / 180) - 170 - height / 2
                rotation: -angle
                scale: 1 + 0.025 * Math.min(celebration.stage, 13)
                opacity: 0.7 * (1 - celebration.Smooth((root.t - 0.25) / 1.5))
                name: "star"
                color: root.tint
            }
        }
        Item {
            y: -170 - 210 * root.rise
            scale: 0.65 + 0.35 * celebration.Pop(root.t / 0.65)
            rotation: 8 * (1 - celebration.Smooth(root.t / 0.7))
            opacity: 1 - root.rise

            Rectangle {
                anchors.centerIn: parent
                width: 44 * Theme.step
                height: width
                radius: width / 2
                scale: 1.08 + 0.04 * Math.sin(3 * root.t)
                color: Theme.faded(root.tint, 0.22)
            }
            Card {
                anchors.centerIn: parent
                width: 34 * Theme.step
                height: width
                radius: 2 * Theme.radius
                border.color: root.tint

                Icon { anchors.centerIn: parent; visible: !artwork.isLoaded; name: "military_tech"; size: 20 * Theme.step; color: root.tint }
                DeliveredPicture {
                    id: artwork
                    anchors { fill: parent; margins: Theme.margin }
                    key: celebration.artwork
                    tellsFailures: false
                }
            }
            IconBadge {
                x: 17 * Theme.step - width / 2
                y: x
                scale: celebration.Pop((root.t - 1.2) / 0.35)
                opacity: celebration.Smooth((root.t - 1.2) / 0.2)
                name: "check_circle"
                size: 10 * Theme.step
                color: Theme.success
            }
        }
        Column {
            x: -width / 2
            y: 8 * Theme.step
            width: 76 * Theme.step
            opacity: 1 - celebration.Smooth(2 * (root.t - 2.55))

            PlainLabel { width: parent.width; centered: true; quiet: true; text: celebration.caption }
            Heading {
                objectName: "celebratedTitle"; width: parent.width; centered: true
                wrapMode: Text.Wrap; maximumLineCount: 2; text: celebration.displayedTitle
            }
        }
        Item {
            readonly property real u: root.flight

            x: 2 * u * (1 - u) * (root.target.x / 2 + 350) + u * u * root.target.x
            y: (1 - u) * (1 - u) * 300 + 2 * u * (1 - u) * ((root.target.y + 300) / 2 - 140) + u * u * root.target.y
            visible: celebration.diamonds > 0
            scale: root.t < 1.55 ? 0.65 + 0.65 * celebration.Pop(root.t / 0.7)
                 : root.t < 1.85 ? 1.3 - 0.65 * celebration.Smooth((root.t - 1.55) / 0.3)
                 : 0.65 - 0.53 * u
            rotation: 12 * Math.sin(Math.PI * u)
            opacity: 1 - celebration.Smooth((u - 0.88) / 0.12)

            CurrencyChip { anchors.centerIn: parent; text: "+" + celebration.diamonds.toLocaleString(Qt.locale("en_US"), "f", 0) }
        }
    }
}
