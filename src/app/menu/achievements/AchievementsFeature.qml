import QtQuick
import Dravelin.App
import Dravelin.Shell
import Dravelin.Ui

Item {
    id: root

    required property EntryPlaces places

    AchivementManager {}
    Page { id: achievements; source: "App/menu/achievements/AchievementsPage" }

    Entry {
        place: root.places.mainBar
        content: BarButton { objectName: "achievements"; text: "دستاوردها"; iconName: "military_tech"; onClicked: achievements.Open().showAchievements() }
    }
    Entry {
        place: root.places.profileRows
        content: ListRow { objectName: "badges"; text: "نشان‌های من"; iconName: "military_tech"; chevron: true; onClicked: achievements.Open().showBadges() }
    }
}
