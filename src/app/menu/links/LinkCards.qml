import QtQuick
import Dravelin.App
import Dravelin.Ui

Column {
    width: parent.width
    spacing: Theme.gap

    LinkCard {
        title: "پشتیبانی"
        links: [
            ["GotoSupport", "گفتگو با پشتیبانی", "support_agent"],
            ["SendSupport", "پیام به پشتیبانی", "mail"],
            ["GotoReport", "گزارش تخلف", "flag"],
            ["SetComment", "امتیاز به بازی", "star"],
            ["OpenApplicationPageInCafeBazzar", "صفحهٔ بازی در بازار", "storefront"]
        ]
    }
    LinkCard {
        title: "همراه ما باشید"
        links: [
            ["GotoWebsite", "وب‌سایت", "language"],
            ["GotoTelegramChanal", "کانال تلگرام", "campaign"],
            ["GotoTelegramGroup", "گروه تلگرام", "groups"],
            ["FollowInstaGame", "اینستاگرام", "photo_camera"],
            ["GotoInstagramKv", "اینستاگرام دوم", "photo_camera"],
            ["GotoRubikaChannel", "کانال روبیکا", "campaign"],
            ["GotoRubikaGroup", "گروه روبیکا", "groups"],
            ["GotoRubikaLive", "پخش زندهٔ روبیکا", "live_tv"],
            ["GotoRubino", "روبینو", "photo_library"],
            ["GotoYoutube", "یوتیوب", "smart_display"],
            ["GotoAparat", "آپارات", "movie"]
        ]
    }
}
