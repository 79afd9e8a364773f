#include "rooms/common/RoomRules.h"

#include "scenarios/catalog/ScenarioCatalogState.h"
#include "settings/GameState.h"
#include "ui/Toast.h"
#include "ui/text/TextValueBinder.h"

namespace Dravelin::RoomRules {

using NewScenariosClient::ScenarioCatalogState;

bool CheckPlayTime() {
    const int minimum = GameState::instance->baseINFO.MinPTimeForCRoom;
    if (GameState::instance->CashUserData->PlayTime >= minimum)
        return true;
    Refuse(QString("برای ثبت نام باید حداقل %1 دقیقه بازی داشته باشید").arg(minimum));
    return false;
}

void Refuse(const QString& notice) {
    Toast::Instance->ShowToast(notice, 3, true);
}

QString ScenarioName(int id, const QString& otherwise) {
    if (const auto name = ScenarioCatalogState::Combined().TryGetScenarioName(id))
        return *name;
    if (GameMode::IsOlder(id))
        return TextValueBinder::GetTextValue(TopicLanguage::SenarioName, id);
    return otherwise.isEmpty() ? QString("سناریو شماره %1").arg(id) : otherwise;
}

} // namespace Dravelin::RoomRules
