import QtQuick
import Dravelin.Clans
import Dravelin.Game
import Dravelin.Ui

// Leads to a clan's records.
Grid {
    id: root

    required property ClanRecordsPanel records

    width: parent.width
    columns: 3
    spacing: Theme.step

    ActionTile {
        objectName: "clanAchievements"; text: "دستاوردها"; iconName: "military_tech"; tint: Theme.accent
        onClicked: root.records.OpenRecords(ClanRecordsPanel.Achievements)
    }
    ActionTile { objectName: "clanEvents"; text: "اتفاقات"; iconName: "history"; onClicked: root.records.OpenRecords(ClanRecordsPanel.Events) }
    ActionTile {
        objectName: "clanTreasury"; text: "خزانه"; iconName: "diamond"; tint: Theme.gem
        onClicked: root.records.OpenRecords(ClanRecordsPanel.Treasury)
    }
    ActionTile { objectName: "clanQuotas"; text: "سهمیه‌ها"; iconName: "confirmation_number"; onClicked: root.records.OpenRecords(ClanRecordsPanel.Quotas) }
    ActionTile {
        objectName: "clanSpecialUsers"; text: "کاربران ویژه"; iconName: "favorite"; tint: Theme.danger
        onClicked: root.records.OpenRecords(ClanRecordsPanel.Assignments)
    }
    ActionTile {
        objectName: "clanStatistics"; text: "آمار"; iconName: "insights"; tint: Theme.success
        onClicked: root.records.OpenRecords(ClanRecordsPanel.Overview)
    }
}
