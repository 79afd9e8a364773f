import QtQuick
import Dravelin.App
import Dravelin.Results
import Dravelin.Services
import Dravelin.Ui

// The player's achievements, the older rewards to collect, and the badges.
TitledPage {
    id: root

    enum Tab { AchievementsTab, RewardsTab, BadgesTab }

    function showAchievements() { showTab(AchievementsPage.AchievementsTab) }
    function showBadges() { showTab(AchievementsPage.BadgesTab) }

    function showTab(tab) {
        tabs.currentIndex = tab
        if (tab === AchievementsPage.AchievementsTab)
            groups.BindAchivement()
        else if (tab === AchievementsPage.RewardsTab)
            rewards.BindAchivementOld()
        else
            badges.BindProfileUserAchivement()
    }

    title: "دستاوردها"
    visible: false
    onBack: visible = false
    actions: Balances { id: balances; held: achievements.controller.holdsWallet }

    TabStrip { id: tabs; width: parent.width; titles: ["دستاوردها", "جایزه‌ها", "نشان‌ها"]; onActivated: index => root.showTab(index) }
    TabBody {
        strip: tabs
        index: AchievementsPage.AchievementsTab

        AchievementManagerNew { id: groups; servicePage: achievements.controller }
        HomeAchievements { id: achievements; anchors.fill: parent; celebration: celebration.controller; onGroupChosen: group => groups.Bind(group) }
    }
    TabBody {
        strip: tabs
        index: AchievementsPage.RewardsTab

        RewardList { id: rewards; templateAchivemnt: RewardRow {} parentAchivemnt: pane.rows }
        ListFaces {
            anchors.fill: parent
            count: pane.count
            loading: rewards.loading
            error: rewards.failed ? "فهرست جایزه‌ها دریافت نشد." : ""
            emptyIcon: "redeem"
            emptyText: "فعلاً جایزه‌ای برای گرفتن نیست."
            onRetry: rewards.BindAchivementOld()

            ScrollPane { id: pane; anchors.fill: parent }
        }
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
    CelebrationOverlay { id: celebration; parent: root; wallet: balances.gemChip }
}
