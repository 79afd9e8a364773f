#pragma once

#include "clans/client/ClanRights.h"
#include "clans/window/ClanMemberActionDialog.h"
#include "clans/window/ClanMemberPages.h"

namespace Dravelin::Clans {

/// What the player does with a member of the shown clan: gives gems or VIP out of the treasury, says what the member
/// looks after, changes the rank, or removes. A reward whose outcome is not known is followed up before the next.
class ClanMemberActions : public Component {
    Q_OBJECT
    REFERENCE(Dravelin::Clans::ClanMemberPages, pages)
    REFERENCE(Dravelin::Clans::ClanMemberActionDialog, dialog)
    /// The selected member may be rewarded, or given a responsibility.
    SHOWN_VALUE(bool, canReward, false)
    SHOWN_VALUE(bool, canEntitle, false)
    SHOWN_VALUE(bool, hasPendingReward, false)
    /// The server neither accepts the pending reward nor knows it.
    SHOWN_VALUE(bool, canPutAside, false)
    SHOWN_VALUE(bool, titleBusy, false)
    SHOWN_VALUE(bool, membershipBusy, false)

public:
    /// From now on this account gives the rewards. False when its pending ones cannot be read: then it can give none.
    bool BindAccount(const ClanContext& account);
    void LeaveAccount();
    void Open(ClanVisit visit);
    /// Forgets the clan.
    void Leave();

    void SelectMember(const tblClansMembers& member);
    Q_INVOKABLE void OpenMemberAction(bool title);
    Q_INVOKABLE void OpenPendingReward();
    Q_INVOKABLE void MoreQuotas() { Forget(LoadActionData(false)); }
    Q_INVOKABLE void Confirm() { Forget(ConfirmMemberAction()); }
    Q_INVOKABLE void Recover() { Forget(RecoverMemberAction()); }
    /// Forgets the pending reward, if the player says yes.
    Q_INVOKABLE void PutAside() { Forget(PutRewardAside()); }
    /// Gives the member another rank, or without one removes it.
    Task<> ChangeMembership(tblClansMembers member, std::optional<int> rank);

signals:
    /// What the player may do with the selected member.
    void rightsChanged(bool changesRank, bool removes);
    /// The panel of the selected member has served.
    void memberLeft();
    /// That player has got something out of the treasury, or may have.
    void rewarded(int userId);
    /// A member may have another rank by now, or have left the clan.
    void membershipChanged();
    void told(const QString& text);

protected:
    void OnCreated() override;

private:
    void FindSelected();
    void UpdateMemberActions();
    ClanRights Rights() const;
    std::optional<ClanOperation> Pending() const { return m_economy ? m_economy->Pending() : std::nullopt; }
    /// The form's action is one that the player may take in the shown clan.
    bool IsAllowed() const;

    Task<> LoadActionData(bool reset);
    Task<> LoadGrant(ClanVisit visit, Scope read, bool reset);
    Task<> LoadTreasury(ClanVisit visit, Scope read);
    Task<> ConfirmMemberAction();
    Task<> SaveResponsibility();
    /// Keeps the form busy until the reward's request has ended.
    auto HoldForm(const Scope& change, const Scope& opening);
    Task<> GiveReward();
    Task<> RecoverMemberAction();
    Task<> PutRewardAside();
    /// Shows in the form, while it is still open for the same, how its reward has failed.
    void ShowFailure(const Scope& opening, const QString& text);

    std::shared_ptr<ClanEconomySession> m_economy;
    std::optional<ClanVisit> m_visit;
    std::optional<ClanMember> m_selected;
    qint64 m_lastQuota = -1;
    bool m_hasMoreQuotas = false;
    LoadScope m_read{this};
};

} // namespace Dravelin::Clans
