#include "rooms/create/ScenarioCreationTimingUi.h"

#include "net/NetworkManager.h"
#include "rooms/create/CreatRoomManager.h"
#include "rooms/create/PanelTalkTime.h"
#include "settings/Dal.h"
#include "ui/Toast.h"

namespace Dravelin::NewScenariosClient {
namespace {

using Operation = ScenarioCreationTimingUi::Operation;

/// Changes what was drafted for the scenario, and gives what came of it.
std::optional<TalkTime> Edit(const CreationDefinition& definition, const PanelTalkTime& panel, Operation operation,
                             QString& error) {
    ScenarioCreationTimingDraft& draft = CreatRoomManager::instance->CreationTimes;
    QStringList texts = panel.Texts();
    if (operation == Operation::Reset) {
        draft.Reset(definition.entry->ScenarioId);
        return draft.TryResolve(*definition.entry, definition.precise, error);
    }
    if (operation == Operation::Load) {
        const std::optional<TalkTime> stored = Dal::getTalkTime();
        if (!stored) {
            error = "تنظیم ذخیره‌شده‌ای موجود نیست.";
            return std::nullopt;
        }
        texts = ScenarioCreationTimingDraft::Texts(*stored);
    }
    return draft.TryApply(*definition.entry, definition.precise, texts, error);
}

} // namespace

CreationDefinition ScenarioCreationTimingUi::TryContext() {
    CreatRoomManager& page = *CreatRoomManager::instance;
    page.EnsureCreationGeneration();
    return NewScenarioClientBridge::TryGetCreationDefinition(page.getActiveSenarioIndex());
}

std::optional<TalkTime> ScenarioCreationTimingUi::TryBuildTimes(CreationDefinition& definition) {
    if (!definition.error.isEmpty())
        return std::nullopt;
    if (!definition.configured)
        return NetworkManager::instance->talkTime;
    return CreatRoomManager::instance->CreationTimes.TryResolve(*definition.entry, definition.precise,
                                                                definition.error);
}

bool ScenarioCreationTimingUi::Handle(PanelTalkTime& panel, Operation operation) {
    const CreationDefinition definition = TryContext();
    QString error = definition.error;
    if (error.isEmpty() && !definition.configured)
        return false;
    const auto times = error.isEmpty() ? Edit(definition, panel, operation, error) : std::nullopt;
    if (!times) {
        Toast::Show(error, 4);
        return true;
    }
    panel.PopulateTimes(*times);
    if (operation == Operation::Save)
        Dal::setTalkTime(WriteRecord(*times));
    if (operation == Operation::Apply)
        hide(panel.element());
    if (operation != Operation::Reset)
        Toast::Show(operation == Operation::Save ? "تنظیمات زمان ذخیره شد."
                                                 : "زمان‌های سناریو تنظیم شد.");
    return true;
}

} // namespace Dravelin::NewScenariosClient
