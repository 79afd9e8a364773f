#include "game/tools/results/GameResaultItem.h"

#include "game/actions/Ability.h"
#include "game/tools/UserPropertiesManager.h"
#include "media/roles/PublicRoleImageBinding.h"
#include "media/roles/SelfRoleUi.h"
#include "net/NetworkManager.h"
#include "protocol/rooms/ServerTables.h"

namespace Dravelin {

QML_COMPONENT(WorkItem)
QML_COMPONENT(GameResaultItem)

void WorkItem::Bind(MessageGameType action, const QString& detail) {
    setText(txtDetail, detail);
    const Ability* ability = Ability::Find(action);
    QVariantMap look = ability ? ability->Look() : QVariantMap();
    for (const auto [name, value] : look.asKeyValueRange())
        setValue(imgAction, qPrintable(name), value);
}

void GameResaultItem::Bind(const RoomUser& member, const Award* award, const QList<WorkDetail>& works) {
    const int scenario = NetworkManager::instance->gameMode;
    BindUI(member.IdInRoom, member);
    setText(txtRoomId, QString::number(IdInRoom + 1));
    BindRole(scenario, award ? award->RoleID : -1);
    BindWorks(works);

    setShown(txtCup, award);
    setShown(txtGem, award);
    if (award) {
        setText(txtCup, QString::number(award->countCup));
        setText(txtGem, QString::number(award->countGem));
        setColour(txtRole, SideColour(scenario, *award));
    }
}

void GameResaultItem::BindRole(int scenario, int role) {
    const auto name = SelfRoleUi::TryName(false, scenario, role);
    setText(txtRole, name.value_or("نقش در دسترس نیست"));
    if (deliveredRole && name)
        deliveredRole->Bind(false, scenario, role);
    else if (deliveredRole)
        deliveredRole->Clear();
}

QColor GameResaultItem::SideColour(int scenario, const Award& award) const {
    const RoleSide side = ServerTables::SideOf(scenario, award.RoleID);
    if (side == RoleSide::City)
        return colorCity;
    if (side == RoleSide::Deraz)
        return colorDeraz;
    if (scenario == GameMode::PedarKhanande)
        return award.FanDeraz ? colorDeraz : colorCity;
    return colorOther;
}

void GameResaultItem::BindWorks(const QList<WorkDetail>& works) {
    // Far more than there are abilities; it bounds what a damaged list can put on the screen.
    constexpr qsizetype mostKinds = 64;
    QList<MessageGameType> kinds;
    for (const WorkDetail& work : works)
        if (kinds.size() < mostKinds && !kinds.contains(work.action))
            kinds << work.action;

    setValue(grid, "cellSize", kinds.size() > 1 ? cellSizeMultiple : CellSizeSingle);
    for (const MessageGameType kind : std::as_const(kinds))
        if (auto* deed = componentOf<WorkItem>(instantiate(templateWorks, parentWorks)))
            deed->Bind(kind, "X" + QString::number(std::ranges::count(works, kind, &WorkDetail::action)));
}

void GameResaultItem::ShowProperties() {
    // Whoever has taken the seat since is not the member of this row.
    const RoomUser* seated = NetworkManager::instance->MemberAt(IdInRoom);
    if (UserPropertiesManager::instnce && seated && seated->IsNamed(usr->Username))
        UserPropertiesManager::instnce->ShowPanelProperties(nullptr, IdInRoom);
}

} // namespace Dravelin
