#pragma once

#include "clans/members/PropertiesClanMember.h"
#include "services/lists/PagedList.h"

namespace Dravelin::Clans {

/// One member in the list.
class ItemClanMember : public Component {
    Q_OBJECT
    SHOWN_VALUE(int, id, 0)
    SHOWN_VALUE(QString, name, {})
    SHOWN_VALUE(QString, role, {})
    SHOWN_VALUE(bool, isLeading, false)
    /// What the member looks after in the clan; plain text.
    SHOWN_VALUE(QString, responsibility, {})
    SHOWN_VALUE(QString, avatar, {})

public:
    void Bind(const tblClansMembers& member);
};

/// The members of the shown clan. The newer clan window, where there is one, reads them and hands them in here.
class PanelClanMemberBinder : public PagedRecords<tblClansMembers, &tblClansMembers::Id> {
    Q_OBJECT
    REFERENCE_AS(Dravelin::Clans::PropertiesClanMember, properties, Properties)

public:
    /// Set by the newer window: asks it for its next page, and for the whole list again.
    Action ConnectedNextPage;
    Action ConnectedMembershipChanged;

    void drawConversation(const QList<tblClansMembers>& members);
    /// All members that the newer window has read; `reset` goes back to the first.
    void SetConnectedMembers(const QList<tblClansMembers>& members, bool reset);
    /// With these the newer window tells how its reading goes, after the reset that begins it.
    using PagedRecords::SetLoading;
    using PagedRecords::SetOutcome;

    void RefreshListView(const tblClansMembers& member, bool isNew);
    void RemoveItem(int id);

    /// What can be done with the member.
    Q_INVOKABLE void Open(int id);
    Q_INVOKABLE void Retry();

protected:
    void OnCreated() override;
    void LoadNextPage() override;
    void DrawRow(QQuickItem* row, int index) override { componentOf<ItemClanMember>(row)->Bind(Data()[index]); }
};

} // namespace Dravelin::Clans
