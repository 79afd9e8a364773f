#pragma once

#include "protocol/records/Clan.h"
#include "services/lists/PagedList.h"

Q_MOC_INCLUDE("media/pictures/ClanAppearanceView.h")

namespace Dravelin {

class ClanAppearanceView;

/// One past or present membership of a clan.
class ClanMembershipHistoryUielement : public Component {
    Q_OBJECT
    REFERENCE(Dravelin::ClanAppearanceView, deliveredAppearance)
    ELEMENT_AS(txt, Txt)
    ELEMENT(txtJoinDate)
    ELEMENT(txtLeftDate)
    ELEMENT(txtJoinGameDount)

public:
    void Bind(const ClanMembershipHistory& record);
};

/// The clans that the player has belonged to.
class PanelMembershiphistoryBinder : public PagedRecords<ClanMembershipHistory, &ClanMembershipHistory::id> {
    Q_OBJECT

public:
    using Page = std::optional<QList<ClanMembershipHistory>>;

    Q_INVOKABLE void BindClanMembershipHistory();
    void drawConversation(const QList<ClanMembershipHistory>& values);

protected:
    void LoadNextPage() override;
    void DrawRow(QQuickItem* row, int index) override;
};

} // namespace Dravelin
