#include "rooms/names/RoomNameManager.h"

#include "rooms/common/RoomRules.h"
#include "services/legacy/MorvaneService.h"
#include "ui/Toast.h"

namespace Dravelin {

QML_COMPONENT(RoomNameManager)
QML_COMPONENT(RoonNameItem)

void RoomNameManager::OnShown() {
    hide(panelEditName);
    BindDataFromServer();
}

void RoomNameManager::BindDataFromServer() {
    DrawNames({});
    MorvaneService::instance->GetRoomNames(Reading([this](const auto& answer) {
        DrawNames(answer.value_or(QList<RoomName>()));
        return answer.has_value();
    }));
}

void RoomNameManager::DrawNames(const QList<RoomName>& answer) {
    destroyChildren(rootRoomNames);
    names.clear();
    for (const RoomName& name : answer) {
        if (std::ranges::count(names, name.id, &RoomName::id) > 0)
            continue;
        names.append(name);
        if (auto* row = componentOf<RoonNameItem>(instantiate(roomNameItemTemplate, rootRoomNames)))
            row->Bind(name.id, name.state, name.name);
    }
}

void RoomNameManager::AddNewName() {
    const QString name = textOf(txtNameJadid);
    if (name.size() < ShortestName)
        return RoomRules::Refuse("حداقل طول نام کاربری 5 کارکتر باید باشد!");
    if (names.size() >= MostNames)
        return RoomRules::Refuse("حداکثر اسامی قابل رزرو سه نام می‌باشد!");
    if (!RoomRules::CheckPlayTime())
        return;
    MorvaneService::instance->AddRoomName(name, [self = QPointer(this)](int result) {
        if (!self)
            return;
        if (result == 1)
            setText(self->txtNameJadid, {});
        // It may have been reserved though the answer was lost.
        self->BindDataFromServer();
    });
}

void RoomNameManager::ShowEditName(int IdEditName, const QString& oldName) {
    idEditName = IdEditName;
    setText(txtEditName, oldName);
    show(panelEditName);
}

void RoomNameManager::SaveEditName() {
    MorvaneService::instance->UpdateRoomName(textOf(txtEditName), idEditName, [self = QPointer(this)](bool isRenamed) {
        if (!self)
            return;
        Toast::Show(isRenamed ? "بروزرسانی انجام شد!"
                              : "نام تکراری و یا غیرقابل قبول و یا خطا در فرآیند؛ مجددا تلاش نمایید!");
        if (isRenamed)
            hide(self->panelEditName);
        self->BindDataFromServer();
    });
}

void RoonNameItem::Bind(int nameId, int reviewState, const QString& name) {
    id = nameId;
    Name = name;
    Publish(state, reviewState);
    setRichText(txtName, name);
    setText(txtState, state == RoomRules::NameApproved   ? "تایید شده"
                      : state == RoomRules::NameRejected ? "رد شده"
                                                         : "در حال بررسی");
}

} // namespace Dravelin
