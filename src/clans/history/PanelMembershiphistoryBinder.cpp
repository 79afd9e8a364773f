#include "clans/history/PanelMembershiphistoryBinder.h"

#include "media/pictures/ClanAppearanceView.h"
#include "services/legacy/MorvaneService.h"
#include "ui/Toast.h"
#include "ui/text/PersianDates.h"

namespace Dravelin {

QML_COMPONENT(ClanMembershipHistoryUielement)
QML_COMPONENT(PanelMembershiphistoryBinder)

void ClanMembershipHistoryUielement::Bind(const ClanMembershipHistory& record) {
    setRichText(Txt, record.clanName);
    if (deliveredAppearance)
        deliveredAppearance->Bind(record.clanAvatar, record.BG);
    setText(txtJoinDate, InPersianCalendar(record.joinDate));
    setText(txtLeftDate, record.leaveDate ? InPersianCalendar(*record.leaveDate) : "-");
    setText(txtJoinGameDount, QString::number(record.gameCount));
}

void PanelMembershiphistoryBinder::BindClanMembershipHistory() {
    BeginRead(CachedAccount().ID);
    MorvaneService::instance->GetUserClanHistory(-1, Continuing([this](bool ok, const Page& clans) {
        if (ok && clans && !clans->isEmpty())
            drawConversation(*clans);
        else
            Toast::Show(ok ? "سابقه ای پیدا نشد!" : "خطا در بارگزاری!");
        return ok;
    }));
}

void PanelMembershiphistoryBinder::drawConversation(const QList<ClanMembershipHistory>& values) {
    BeginRead(CachedAccount().ID);
    hasMore = loadNextPaging(values);
}

void PanelMembershiphistoryBinder::LoadNextPage() {
    MorvaneService::instance->GetUserClanHistory(LastKey(), Continuing([this](bool ok, const Page& clans) {
                                                     if (ok)
                                                         hasMore = clans && loadNextPaging(*clans);
                                                     return ok;
                                                 }));
}

void PanelMembershiphistoryBinder::DrawRow(QQuickItem* row, int index) {
    componentOf<ClanMembershipHistoryUielement>(row)->Bind(Data()[index]);
}

} // namespace Dravelin
