#include "rooms/create/PanelTalkTime.h"

#include "net/NetworkManager.h"
#include "rooms/common/RoomRules.h"
#include "rooms/create/CreatRoomManager.h"
#include "rooms/create/ScenarioCreationTimingUi.h"
#include "scenarios/catalog/ScenarioCatalogState.h"
#include "scenarios/settings/ScenarioSettingNames.h"
#include "settings/Dal.h"
#include "ui/Toast.h"
#include "ui/text/WholeNumber.h"

namespace Dravelin {

using namespace NewScenariosClient;
using ScenarioCreationTimingUi::Handle;
using ScenarioCreationTimingUi::Operation;

namespace {

constexpr int MillisecondsPerSecond = 1000;
constexpr auto OutOfRange = "مقادیر صحیح بین 20 ت 300 می‌باشد!";

void ShowSeconds(QQuickItem* field, int milliseconds) {
    setText(field, QString::number(milliseconds / MillisecondsPerSecond));
}

} // namespace

QML_COMPONENT(PanelTalkTime)

void PanelTalkTime::ForEachClock(TalkTime& clocks, const std::function<void(QQuickItem*, int&)>& visit) const {
    int next = 0;
    TalkTime::Fields(clocks, [&](std::string_view, int& milliseconds) { visit(fields.value(next++), milliseconds); });
}

void PanelTalkTime::OnCreated() {
    connect(&ScenarioCatalogState::Combined(), &ScenarioCatalogState::Changed, this, [this] {
        if (IsActive())
            RefreshConfigured();
    });
}

void PanelTalkTime::OnShown() {
    m_source.reset();
    NewScenarioClientBridge::RequestCreationDetails(CreatRoomManager::instance->getActiveSenarioIndex(), true);
    RefreshConfigured();
}

void PanelTalkTime::RefreshConfigured() {
    const CreationDefinition definition = ScenarioCreationTimingUi::TryContext();
    const CreatRoomManager& page = *CreatRoomManager::instance;
    const Source source{definition.configured ? page.getActiveSenarioIndex() : -1,
                        NewScenarioClientBridge::CreationCatalogGeneration()};
    const bool isOther = std::exchange(m_source, source) != source;

    QString error;
    std::optional<TalkTime> clocks;
    if (definition.entry)
        clocks = page.CreationTimes.TryGetDisplayValues(*definition.entry, error);
    else if (definition.error.isEmpty())
        clocks = NetworkManager::instance->talkTime;
    Publish(isConfigured, definition.configured);
    Publish(obstacle, clocks ? "" : definition.error.isEmpty() ? error : definition.error);

    const QStringList texts = clocks ? ScenarioCreationTimingDraft::Texts(*clocks) : QStringList(fields.size(), "");
    m_written.resize(fields.size());
    for (qsizetype index = 0; index < fields.size(); ++index) {
        const bool mayEdit = !definition.entry || ScenarioCreationTimingDraft::MayEdit(*definition.entry, index);
        setInteractable(fields[index], clocks && definition.error.isEmpty() && mayEdit);
        const bool isTyped = mayEdit && textOf(fields[index]) != m_written[index];
        if (isOther || (clocks && !isTyped))
            setText(fields[index], m_written[index] = texts[index]);
    }
}

QStringList PanelTalkTime::Captions() {
    QStringList captions;
    for (const auto& clock : ScenarioCreationTimingDraft::Clocks)
        captions.append(ScenarioSettingNames::Label(QString::fromUtf16(clock.key)));
    return captions;
}

QStringList PanelTalkTime::Texts() const {
    QStringList texts;
    std::ranges::transform(fields, std::back_inserter(texts), textOf);
    return texts;
}

void PanelTalkTime::PopulateTimes(const TalkTime& clocks) {
    m_written = ScenarioCreationTimingDraft::Texts(clocks);
    for (qsizetype index = 0; index < fields.size(); ++index)
        setText(fields[index], m_written[index]);
}

void PanelTalkTime::Use(const TalkTime& clocks) {
    NetworkManager::instance->talkTime = clocks;
    PopulateTimes(clocks);
}

void PanelTalkTime::SaveTalkTime() {
    if (Handle(*this, Operation::Save))
        return;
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
    if (Handle(*this, Operation::Load))
        return;
    std::optional<TalkTime> stored = Dal::getTalkTime();
    if (!stored)
        return Toast::Show("تنظیم ذخیره شده ای موجود نیست!");
    ForEachClock(*stored, [](QQuickItem*, int& milliseconds) { milliseconds -= milliseconds % MillisecondsPerSecond; });
    Use(*stored);
}

void PanelTalkTime::ResetTalkTime() {
    if (Handle(*this, Operation::Reset))
        return;
    Use({});
    Toast::Show("رست شد.");
}

void PanelTalkTime::SetTalkTime() {
    if (Handle(*this, Operation::Apply))
        return;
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
        return RoomRules::Refuse(
            "مقادیر صحیح نمی‌باشد؛ به مقادیر پیش فرض برگردانده شد!");
    if (!allInRange)
        return RoomRules::Refuse(OutOfRange);
    Use(clocks);
    Toast::Show("تنظیم شد.");
    hide(element());
}

} // namespace Dravelin
