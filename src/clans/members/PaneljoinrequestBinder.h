#pragma once

#include "protocol/records/Clan.h"
#include "services/lists/PagedList.h"

namespace Dravelin::Clans {

/// One player who asks to join the clan.
class ItemRequestClan : public Component {
    Q_OBJECT
    SHOWN_VALUE(int, id, 0)
    SHOWN_VALUE(QString, name, {})
    SHOWN_VALUE(QString, avatar, {})
    /// The day of the request.
    SHOWN_VALUE(QString, day, {})
    /// How it was answered; empty while it can still be.
    SHOWN_VALUE(QString, outcome, {})
    SHOWN_VALUE(bool, busy, false)

public:
    enum Answer { None, OnItsWay, Accepted, Rejected };

    void Bind(const tblClansMembers& request, Answer answer);
};

/// Who asks to join the shown clan. It opens by itself when `ClansManager` has read the first of them.
class PaneljoinrequestBinder : public PagedRecords<tblClansMembers, &tblClansMembers::Id> {
    Q_OBJECT

public:
    void drawConversation(const QList<tblClansMembers>& requests);
    Q_INVOKABLE void Decide(int id, bool accepts);
    Q_INVOKABLE void ShowProfile(int id);
    /// The clan is read again when it has new members.
    Q_INVOKABLE void Close();

protected:
    void OnCreated() override;
    void OnHidden() override;
    void LoadNextPage() override;
    void DrawRow(QQuickItem* row, int index) override;

private:
    /// Reads the clan again once the page is left and every answer has arrived.
    void ShowNewMembers();

    /// By the ids of the requests.
    QHash<int, ItemRequestClan::Answer> m_answers;
    int m_onTheirWay = 0;
    /// The clan that has got new members, or 0.
    int m_grownClan = 0;
};

} // namespace Dravelin::Clans
