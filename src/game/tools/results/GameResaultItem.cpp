#include "game/tools/results/GameResaultItem.h"

#include "game/actions/Ability.h"
#include "game/tools/UserPropertiesManager.h"
#include "media/roles/PublicRoleImageBinding.h"
#include "media/roles/SelfRoleUi.h"
#include "net/NetworkManager.h"
#include "protocol/rooms/ServerTables.h"
#include "scenarios/catalog/ScenarioPresentationNames.h"

namespace Dravelin {
namespace {

/// Far more than there are abilities; it bounds what a damaged list can put on the screen.
constexpr qsizetype MostKinds = 64;

} // namespace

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
    BindRole(false, scenario, award ? award->RoleID : -1);
    BindWorks(works);

    setShown(txtCup, award);
    setShown(txtGem, award);
    if (award) {
        setText(txtCup, QString::number(award->countCup));
        setText(txtGem, QString::number(award->countGem));
        setColour(txtRole, SideColour(scenario, *award));
    }
}

void GameResaultItem::BindInteraction(const RoomUser& member, int scenarioId,
                                      const NewScenariosClient::InteractionFinalRole& role, const Award* award,
                                      const QList<NewScenariosClient::InteractionWork>& works) {
    BindUI(member.IdInRoom, member);
    setText(txtRoomId, QString::number(IdInRoom + 1));
    setText(txtCup, award ? QString::number(award->countCup) : "…");
    setText(txtGem, award ? QString::number(award->countGem) : "…");
    BindRole(true, scenarioId, role.RoleId);
    setColour(txtRole, role.Side == u"Deraz" ? colorDeraz : role.Side == u"City" ? colorCity : colorOther);

    destroyChildren(parentInteractionWorks);
    QMap<QString, int> deeds;
    for (const auto& work : works)
        if (deeds.size() < MostKinds || deeds.contains(work.Ability))
            ++deeds[work.Ability];
    for (const auto& [ability, count] : deeds.asKeyValueRange()) {
        const QString title = NewScenariosClient::ScenarioPresentationNames::AbilityName(scenarioId, ability);
        instantiate(templateInteractionWork, parentInteractionWorks,
                    {{"text", title + " × " + QString::number(count)}});
    }
}

void GameResaultItem::BindRole(bool modern, int scenario, int role) {
    const auto name = SelfRoleUi::TryName(modern, scenario, role);
    setText(txtRole, name.value_or("نقش در دسترس نیست"));
    if (deliveredRole && name)
        deliveredRole->Bind(modern, scenario, role);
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
    QList<MessageGameType> kinds;
    for (const WorkDetail& work : works)
        if (kinds.size() < MostKinds && !kinds.contains(work.action))
            kinds << work.action;

    destroyChildren(parentWorks);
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
