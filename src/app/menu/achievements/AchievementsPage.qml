import QtQuick
import Dravelin.App
import Dravelin.Services
import Dravelin.Ui

// The rewards to collect, the milestones and the badges of the player.
TitledPage {
    id: root

    enum Tab { RewardsTab, MilestonesTab, BadgesTab }

    function showRewards() { showTab(AchievementsPage.RewardsTab) }
    function showBadges() { showTab(AchievementsPage.BadgesTab) }

    function showTab(tab) {
        tabs.currentIndex = tab
        if (tab === AchievementsPage.RewardsTab)
            rewards.BindAchivementOld()
        else if (tab === AchievementsPage.MilestonesTab)
            milestones.open()
        else
            badges.BindProfileUserAchivement()
    }

    title: "دستاوردها"
    visible: false
    onBack: visible = false
    actions: Balances {}

    TabStrip { id: tabs; width: parent.width; titles: ["جایزه‌ها", "عنوان‌ها", "نشان‌ها"]; onActivated: index => root.showTab(index) }
    TabBody {
        strip: tabs
        index: AchievementsPage.RewardsTab

        RewardList { id: rewards; templateAchivemnt: RewardRow {} parentAchivemnt: pane.rows }
        ListFaces {
            anchors.fill: parent
            count: pane.count
            loading: rewards.loading
            error: rewards.failed ? "دستاوردها دریافت نشد." : ""
            emptyIcon: "redeem"
            emptyText: "فعلاً جایزه‌ای در کار نیست."
            onRetry: rewards.BindAchivementOld()

            ScrollPane { id: pane; anchors.fill: parent }
        }
    }
    TabBody {
        strip: tabs
        index: AchievementsPage.MilestonesTab

        Milestones { id: milestones; anchors.fill: parent }
    }
    TabBody {
        strip: tabs
        index: AchievementsPage.BadgesTab

        PanelAchivementBinder { id: badges }
        PagedListView {
            anchors.fill: parent
            binder: badges
            rowTemplate: BadgeRow {}
            emptyIcon: "military_tech"
            emptyText: "هنوز نشانی نگرفته‌اید."
            onRetry: badges.BindProfileUserAchivement()
        }
    }
}
