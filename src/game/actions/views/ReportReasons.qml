pragma Singleton
import QtQuick

// Why a player may be reported, by the reason's id on the wire.
QtObject {
    readonly property var names: ["توهین و بی‌ادبی", "فاش کردن نقش", "تقلب و تبانی", "به هم زدن بازی"]
}
