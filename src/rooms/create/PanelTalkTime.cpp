#include "rooms/create/PanelTalkTime.h"

#include "net/NetworkManager.h"
#include "rooms/common/RoomRules.h"
#include "settings/Dal.h"
#include "ui/Toast.h"
#include "ui/text/WholeNumber.h"

namespace Dravelin {
namespace {

constexpr int MillisecondsPerSecond = 1000;
constexpr auto OutOfRange = "مقادیر صحیح بین 20 ت 300 میباشد!";

void ShowSeconds(QQuickItem* field, int milliseconds) {
    setText(field, QString::number(milliseconds / MillisecondsPerSecond));
}

} // namespace

QML_COMPONENT(PanelTalkTime)

void PanelTalkTime::ForEachClock(TalkTime& clocks, const std::function<void(QQuickItem*, int&)>& visit) const {
    int next = 0;
    TalkTime::Fields(clocks, [&](std::string_view, int& milliseconds) { visit(fields.value(next++), milliseconds); });
}

void PanelTalkTime::OnShown() {
    ForEachClock(NetworkManager::instance->talkTime, ShowSeconds);
}

void PanelTalkTime::Use(const TalkTime& clocks) {
    ForEachClock(NetworkManager::instance->talkTime = clocks, ShowSeconds);
}

void PanelTalkTime::SaveTalkTime() {
    TalkTime clocks;
    bool fits = true;
    ForEachClock(clocks, [&](QQuickItem* field, int& milliseconds) {
        const std::optional<int> seconds = WholeNumber(textOf(field));
        fits = fits && seconds && !qMulOverflow(*seconds, MillisecondsPerSecond, &milliseconds);
    });
    if (!fits)
        return Toast::Show(OutOfRange);
    Dal::setTalkTime(WriteRecord(clocks));
    Toast::Show("تنظیمات زمان ذخیره شد.");
}

void PanelTalkTime::LoadTalkTime() {
    if (const std::optional<TalkTime> stored = Dal::getTalkTime())
        Use(*stored);
    else
        Toast::Show("تنظیم ذخیره شده ای موجود نیست!");
}

void PanelTalkTime::ResetTalkTime() {
    Use({});
    Toast::Show("رست شد.");
}

void PanelTalkTime::SetTalkTime() {
    TalkTime clocks = NetworkManager::instance->talkTime;
    bool allNumbers = true;
    bool allInRange = true;
    ForEachClock(clocks, [&](QQuickItem* field, int& milliseconds) {
        const std::optional<int> seconds = WholeNumber(textOf(field));
        if (!seconds) {
            allNumbers = false;
            ShowSeconds(field, milliseconds);
        } else if (*seconds < ShortestSeconds || *seconds > LongestSeconds) {
            allInRange = false;
        } else {
            milliseconds = *seconds * MillisecondsPerSecond;
        }
    });
    if (!allNumbers)
        return RoomRules::Refuse("مقادیر صحیح نمیباشد؛ به مقادیر پیش فرض برگردانده شد!");
    if (!allInRange)
        return RoomRules::Refuse(OutOfRange);
    Use(clocks);
    Toast::Show("تنظیم شد.");
    hide(element());
}

} // namespace Dravelin
