import QtQuick
import Dravelin.Social
import Dravelin.Ui

// The tabs of a player's card. Its children stand under the first one.
Item {
    id: root

    // 0 is nobody: such a card has no further tabs.
    property int userId
    // The player's picture on the card, which follows the avatar that is put on here.
    property Item avatarPicture
    default property alias facts: factsBody.data

    function showFacts() { strip.currentIndex = 0 }

    TabStrip {
        id: strip; objectName: "cardTabs"; width: parent.width; enabled: root.userId > 0
        titles: ["مشخصات", "دوستان", "آیتم‌ها", "دستاوردها", "کارت‌ها"]
    }
    TabBody { id: factsBody; strip: strip; index: 0 }
    TabBody { strip: strip; index: 1; SocialView { anchors.fill: parent; isOnCard: true; userId: root.userId } }
    TabBody {
        strip: strip
        index: Math.max(2, strip.currentIndex)

        ProfileCollections { anchors.fill: parent; kind: Math.max(0, strip.currentIndex - 2); userId: root.userId; profileAvatar: root.avatarPicture }
    }
}
