#pragma once

#include "protocol/records/Profiles.h"
#include "services/lists/RemotePage.h"

namespace Dravelin {

/// What the rows of the podium and of the list share.
class LeaderboardEntry : public Component {
    Q_OBJECT
    ELEMENT(deliveredAvatar)
    ELEMENT(txtDisplayname)
    ELEMENT(txtWin)
    ELEMENT(txtCup)
    ELEMENT(txtRank)
    /// 0 when the backend does not say whose row it is.
    SHOWN_VALUE(int, userId, 0)
    SHOWN_VALUE(bool, isOwn, false)

protected:
    void BindPlayer(const LeaderBoardModel& item);
    void BindTexts(const LeaderBoardModel& item, const QString& rank);
};

/// A row of the list: a medal up to the fourth rank, and a number from there on.
class LeaderboardItem : public LeaderboardEntry {
    Q_OBJECT
    ELEMENT(img1)
    ELEMENT(img2)
    ELEMENT(img3)
    ELEMENT(img4)

public:
    void BindUI(const LeaderBoardModel& item);
};

/// A place on the podium.
class LeaderboardItemTop : public LeaderboardEntry {
    Q_OBJECT

public:
    void BindUI(const LeaderBoardModel& item);
};

/// Fills the leaderboard page: the first three records on the podium, the rest in the list.
class Leaderboard : public RemotePage {
    Q_OBJECT
    TEMPLATE(templateLeaderbord)
    TEMPLATE(templateLeaderbordN1)
    TEMPLATE(templateLeaderbordN1N2)
    TEMPLATE(templateLeaderbordN1N3)
    ELEMENT(parentLeaderbord)
    ELEMENT(parentLeaderbordN1)
    ELEMENT(parentLeaderbordN23)
    ELEMENT(parentLeaderbordNPlusList)

public:
    Q_INVOKABLE void BindLeaderboards();

protected:
    void OnHidden() override;

private:
    void Clear();
    void Draw(const QList<LeaderBoardModel>& records);
};

} // namespace Dravelin
