#pragma once

#include "clans/pages/ClanStanding.h"
#include "services/lists/RemotePage.h"
#include "ui/lists/RecordRows.h"

Q_MOC_INCLUDE("clans/pages/ConnectedClanPage.h")
Q_MOC_INCLUDE("media/pictures/ClanAppearanceView.h")

namespace Dravelin {
class ClanAppearanceView;
}

namespace Dravelin::Clans {

class ConnectedClanPage;

/// The list of clans, and the page of one. The lists of a clan's members and of who asks to join stand on that page
/// with controllers of their own, which hear here what to show.
class ClansManager : public RemotePage {
    Q_OBJECT
    SCENE_INSTANCE(ClansManager, instance)
    Q_PROPERTY(Dravelin::VirtualRows* clans READ Clans CONSTANT)
    Q_PROPERTY(Dravelin::VirtualRows* badges READ Badges CONSTANT)
    /// Reads clans, and has them drawn here. Without it they are read here, too.
    REFERENCE_AS(Dravelin::Clans::ConnectedClanPage, connectedClan, ConnectedClan)

    // The list.
    ELEMENT(panelClans)
    ELEMENT(txtSerachClanByName)
    ELEMENT(txtSerachClanByCode)
    /// Some list has been asked for.
    SHOWN_VALUE(bool, hasAsked, false)

    // A clan's page.
    ELEMENT(panelShowClan)
    REFERENCE(Dravelin::ClanAppearanceView, deliveredAppearance)
    ELEMENT(txtGroupName)
    ELEMENT(txtGroupSlogan)
    ELEMENT(txtGroupRules)
    ELEMENT(txtGroupAdminMessage)
    ELEMENT(txtGroupCount)
    ELEMENT(txtGroupID)
    ELEMENT(txtGroupScore)
    ELEMENT(txtJoinType)
    ELEMENT(txtGameCount)
    ELEMENT(txtJoinFilters)
    ELEMENT(txtGroupClanID)
    ELEMENT(btnSetteings)
    ELEMENT(btnJoinRequests)
    ELEMENT(btnOpenChatRoom)
    ELEMENT(btnJoin)
    ELEMENT(btnLeft)
    /// The clan whose page is shown is being read.
    SHOWN_VALUE(bool, isDuringLoad, false)
    /// The player is in a clan, or asks to be.
    SHOWN_VALUE(bool, hasClan, true)
    /// The player is not in that clan yet, but asks to be.
    SHOWN_VALUE(bool, isAsking, false)
    /// Another clan keeps the player from joining the shown one.
    SHOWN_VALUE(bool, isTakenElsewhere, false)
    /// A request to join or to leave is on its way.
    SHOWN_VALUE(bool, isChangingMembership, false)

public:
    VirtualRows* Clans() { return &m_clans; }
    VirtualRows* Badges() { return &m_badges; }

    /// None while no clan is shown.
    std::optional<Clan> LastShowedClan;
    /// The last list that was asked for.
    QList<Clan> ClansLoaded;

    /// Lists the player's own clan and 50 others.
    Q_INVOKABLE void Bind();
    Q_INVOKABLE void TopClan();
    Q_INVOKABLE void SerachClan();
    /// Asks for the shown list again.
    Q_INVOKABLE void Retry();
    /// Draws the last list anew, as after a change of the player's own clan.
    void RedrawClans();
    Q_INVOKABLE void Hide();
    Q_INVOKABLE void DeleteClansUI();

    Q_INVOKABLE void ShowClan(int clanId);
    Q_INVOKABLE void showClanFromRoom(int clanId) { ShowClan(clanId); }
    /// Brings the clan's page up in front of the list. Where the list was not open, leaving the clan's page closes
    /// both, and so leads back to the room.
    void ShowClanPage();
    /// Leaves the clan's page, and reads the player's own clan again.
    Q_INVOKABLE void CloseClan();
    /// Reads the player's own clan again, and draws the list with it.
    void ReloadOwnClan();
    /// Reads the player's own clan and the shown one again, after a change of the latter.
    void ShowChangedClan();

    void ApplyClanResult(bool isOk, const std::optional<Clan>& clan);
    void RenderConnectedClan(const Clan& clan) { ApplyClanResult(true, clan); }
    void PrepareConnectedClan();
    void ShowCounts(const Clan& clan);
    void RenderConnectedBadges(const QList<tblClansAchivements>& rows);

    Q_INVOKABLE void JoinToGroup();
    Q_INVOKABLE void leftFromGroup();
    Q_INVOKABLE void ShowjoinRequest();
    Q_INVOKABLE void EditClan();
    /// 1 accepts the player, and -1 rejects. Tells whether that was done.
    void SetJoinRequestState(const tblClansMembers& request, int newStatus, Callback<bool> onFinish);

    /// Replaces one UTF-16 code unit by another.
    static QString ReplaceCharacterByAscii(QString text, int oldCode, int newCode);
    /// Names are stored and searched with it, whatever keyboard the player has.
    static QString WithPersianYeh(const QString& text);
    static void ShowCharacterCodes(const QString& text);

signals:
    /// A clan is about to be shown, on a page that may not have been made yet.
    void clanAsked();
    /// The player's own clan was read, perhaps again because a request had no answer.
    void ownClanRead();
    /// The shown clan as it is stored now.
    void clanRead(const Clan& clan);
    /// The form is wanted, to change this clan.
    void editingAsked(const Dravelin::Clan& clan);
    /// The first page of the shown clan's members. A connected window hands them over itself.
    void membersLoaded(const QList<tblClansMembers>& members);
    /// The first page of the players who ask to join it.
    void joinRequestsLoaded(const QList<tblClansMembers>& requests);

protected:
    void OnCreated() override;
    void OnHidden() override;

private:
    using ClanList = std::optional<QList<Clan>>;

    void BeginList(Action again);
    bool ListClans(bool isOk, const ClanList& clans);
    void ClearClanPage(const QString& unknownNumber);
    void ShowButtons(const Clan& clan);
    /// The clan's name, if the player may see it.
    static QString ShownName(const Clan& clan);
    void LeaveShownClan();
    void Leave();
    void ClosePage();
    void FinishChange(int clanId, int code);

    /// Gives the answer to `use` if the same account is still signed in.
    template <class Use>
    auto OfThisAccount(Use use) {
        return [self = QPointer(this), account = AccountMark(), use](auto... answer) {
            if (self && account.Find())
                use(std::move(answer)...);
        };
    }
    /// Gives the answer to `use` if the same account is still signed in, and the same clan's page still open.
    template <class Use>
    auto OfThisPage(Use use) {
        return OfThisAccount([this, opening = m_opening, use](auto... answer) {
            if (opening == m_opening)
                use(std::move(answer)...);
        });
    }

    RecordRows<Clan, &Clan::id> m_clans;
    RecordRows<tblClansAchivements, &tblClansAchivements::id> m_badges;
    Action m_again;
    /// The list begins with the player's own clan.
    bool m_beginsWithOwn = false;
    /// The clan's page has been opened without the list.
    bool m_isAlone = false;
    /// Moves on whenever another clan's page is opened, or this one is left.
    qint64 m_opening = 0;
};

} // namespace Dravelin::Clans
