#include "rooms/common/RoomRules.h"

#include "protocol/AccessType.h"
#include "protocol/rooms/GameKinds.h"
#include "settings/GameState.h"
#include "ui/Toast.h"
#include "ui/text/TextValueBinder.h"

namespace Dravelin::RoomRules {

int OwnAccess() {
    const auto& account = GameState::instance->CashUserData;
    return account ? account->AccType : -1;
}

bool IsStaff() {
    return AccessType::IsStaff(OwnAccess());
}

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

QString ClassicScenarioName(int id, const QString& otherwise) {
    const bool isClassic = id >= 0 && id < GameMode::FirstNewer;
    return isClassic ? TextValueBinder::GetTextValue(TopicLanguage::SenarioName, id) : otherwise;
}

} // namespace Dravelin::RoomRules
