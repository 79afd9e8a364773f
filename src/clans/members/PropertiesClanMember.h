#pragma once

#include "engine/scene/Component.h"
#include "protocol/records/Clan.h"
#include "protocol/records/ClanFeatures.h"

Q_MOC_INCLUDE("clans/pages/ConnectedClanPage.h")

namespace Dravelin::Clans {

class ConnectedClanPage;

/// What the player may do with a member of a clan. Changes go through the newer clan window where there is one.
class PropertiesClanMember : public Component {
    Q_OBJECT
    REFERENCE_AS(Dravelin::Clans::ConnectedClanPage, connectedClan, ConnectedClan)
    SHOWN_VALUE(QString, name, {})
    SHOWN_VALUE(QString, role, {})
    /// The avatar's key in asset delivery.
    SHOWN_VALUE(QString, avatar, {})
    SHOWN_VALUE(int, rank, 0)
    SHOWN_VALUE(bool, canChangeRank, false)
    SHOWN_VALUE(bool, canRemove, false)
    SHOWN_VALUE(bool, busy, false)

public:
    std::optional<tblClansMembers> targetMember;

    /// Opens the panel on the member.
    void Show(const tblClansMembers& member);
    /// Takes the place of the panel's own rules, for the member that it stands for.
    void SetRights(bool changesRank, bool removes);

    Q_INVOKABLE void ShowProfileUser();
    Q_INVOKABLE void SetAsLeader() { ChangeRank(ClanMembership::Leader); }
    Q_INVOKABLE void SetAsCoLeader() { ChangeRank(ClanMembership::CoLeader); }
    Q_INVOKABLE void SetAsVIP() { ChangeRank(ClanMembership::Vip); }
    Q_INVOKABLE void SetAsArshad() { ChangeRank(ClanMembership::SeniorMember); }
    Q_INVOKABLE void SetAsNormal() { ChangeRank(ClanMembership::OrdinaryMember); }
    /// Asks for confirmation first.
    Q_INVOKABLE void RemoveFromGroup();
    Q_INVOKABLE void Close() { hide(element()); }

signals:
    void rankChanged(const Dravelin::tblClansMembers& member);
    void removed(int membershipId);

protected:
    void OnHidden() override { Publish(busy, false); }

private:
    void ChangeRank(int newRank);
    void Remove(const tblClansMembers& member);
    /// False while a change is under way, and, as the player is told, for a clan's creator.
    bool BeginChange();
    /// Closes the panel, unless it stands for somebody else by now.
    void CloseFor(const tblClansMembers& member);
};

} // namespace Dravelin::Clans
