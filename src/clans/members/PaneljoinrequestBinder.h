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
    /// The clan is read again when it may have new members.
    Q_INVOKABLE void Close();

protected:
    void OnCreated() override;
    void OnHidden() override;
    void LoadNextPage() override;
    void DrawRow(QQuickItem* row, int index) override;

private:
    /// Once every answer has arrived: reads the requests again when one could not be answered, or the clan when the
    /// page has been left.
    void ShowOutcome();
    void ReadAgain();

    /// By the ids of the requests.
    QHash<int, ItemRequestClan::Answer> m_answers;
    int m_onTheirWay = 0;
    /// One of the shown requests could not be answered; perhaps that has been done already.
    bool m_isOutdated = false;
    /// The clan that may have got new members, or 0.
    int m_grownClan = 0;
};

} // namespace Dravelin::Clans
