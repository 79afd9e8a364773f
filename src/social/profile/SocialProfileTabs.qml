import QtQuick
import Dravelin.Social
import Dravelin.Ui

// The tabs of a player's card. Its children stand under the first one.
Item {
    id: root

    // 0 is nobody: such a card has no further tabs.
    property int userId
    default property alias facts: factsBody.data

    function showFacts() { strip.currentIndex = 0 }

    TabStrip { id: strip; objectName: "cardTabs"; width: parent.width; enabled: root.userId > 0; titles: ["مشخصات", "دوستان"] }
    TabBody { id: factsBody; strip: strip; index: 0 }
    TabBody { strip: strip; index: 1; SocialView { anchors.fill: parent; isOnCard: true; userId: root.userId } }
}
