pragma Singleton
import QtQuick

// What a screen reader calls a button that has only an icon.
QtObject {
    readonly property var texts: ({
        apps: "همه",
        arrow_forward: "بازگشت",
        assistant: "دستیار",
        campaign: "پیام‌ها",
        check: "تأیید",
        chevron_left: "بعدی",
        chevron_right: "قبلی",
        close: "بستن",
        delete: "حذف",
        edit: "ویرایش",
        emoji_events: "جام‌ها",
        fiber_manual_record: "ضبط صدا",
        first_page: "صفحهٔ آخر",
        forum: "گفتگوها",
        gavel: "محدودیت‌ها",
        group: "دوستان",
        history: "بازی‌های گذشته",
        keyboard_arrow_down: "پایین‌تر",
        last_page: "صفحهٔ اول",
        logout: "خروج از حساب",
        menu_book: "راهنمای نقش‌ها",
        palette: "رنگ نام",
        pause: "توقف",
        person_add: "درخواست‌های عضویت",
        person_search: "جستجوی کاربر",
        play_arrow: "ادامه",
        refresh: "به‌روزرسانی",
        school: "راهنما",
        send: "ارسال",
        settings: "تنظیمات",
        shield: "کلن",
        sort: "ترتیب",
        star: "امتیاز",
        star_border: "امتیاز",
        stop: "پایان ضبط",
        support_agent: "صدا زدن ناظر",
        swap_horiz: "تبدیل الماس به کلید",
        thumb_down: "نپسندیدن",
        thumb_up: "پسندیدن",
        tune: "مدیریت",
        visibility: "نمایش رمز",
        visibility_off: "پنهان کردن رمز",
        volume_down: "بلندگو",
        volume_off: "بلندگو",
        volume_up: "بلندگو"
    })
    // By the kinds of UlmarChatIcon.
    readonly property list<string> chatTexts: ["ارسال", "رنگ‌های تیره", "رنگ‌های روشن", "", "", "", "فهرست", "بستن", "", "اموجی و استیکر"]
}
