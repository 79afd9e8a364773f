#include "app/menu/leaderboard/Leaderboard.h"

#include "account/ShopCatalogPolicy.h"
#include "services/legacy/MorvaneService.h"
#include "ui/lists/Rows.h"

namespace Dravelin {

QML_COMPONENT(LeaderboardItem)
QML_COMPONENT(LeaderboardItemTop)
QML_COMPONENT(Leaderboard)

namespace {

constexpr int LastMedalRank = 4;

} // namespace

void LeaderboardEntry::BindPlayer(const LeaderBoardModel& item) {
    setPictureKey(deliveredAvatar, ShopCatalogPolicy::Key(CustomizationGroup::Avatar, item.Avatar));
    Publish(userId, item.UserID);
    Publish(isOwn, item.UserID > 0 && item.UserID == CachedAccount().ID);
}

void LeaderboardEntry::BindTexts(const LeaderBoardModel& item, const QString& rank) {
    setRichText(txtDisplayname, item.DisplayName);
    setText(txtWin, QString::number(item.Win));
    setText(txtCup, QString::number(item.Cup));
    setText(txtRank, rank);
}

void LeaderboardItem::BindUI(const LeaderBoardModel& item) {
    BindPlayer(item);
    BindTexts(item, item.Rank > LastMedalRank ? QString::number(item.Rank) : QString());
    setShown(img1, item.Rank == 1);
    setShown(img2, item.Rank == 2);
    setShown(img3, item.Rank == 3);
    setShown(img4, item.Rank == LastMedalRank || item.Rank < 1);
}

void LeaderboardItemTop::BindUI(const LeaderBoardModel& item) {
    BindPlayer(item);
    if (item.Rank <= LastMedalRank)
        BindTexts(item, {});
}

void Leaderboard::BindLeaderboards() {
    Clear();
    MorvaneService::instance->GetLeaderBoards(Reading([this](const auto& records) {
        if (records)
            Draw(*records);
        return records.has_value();
    }));
}

void Leaderboard::OnHidden() {
    RemotePage::OnHidden();
    Clear();
}

void Leaderboard::Clear() {
    for (QQuickItem* parent : {parentLeaderbord, parentLeaderbordN1, parentLeaderbordN23})
        destroyChildren(parent);
    hide(parentLeaderbordNPlusList);
}

void Leaderboard::Draw(const QList<LeaderBoardModel>& records) {
    const std::array podium{templateLeaderbordN1, templateLeaderbordN1N2, templateLeaderbordN1N3};
    for (size_t place = 0; const LeaderBoardModel& record : records) {
        if (place < podium.size())
            AddRow<LeaderboardItemTop>(podium[place], place == 0 ? parentLeaderbordN1 : parentLeaderbordN23)
                .BindUI(record);
        else
            AddRow<LeaderboardItem>(templateLeaderbord, parentLeaderbord).BindUI(record);
        ++place;
    }
    setShown(parentLeaderbordNPlusList, records.size() > std::ssize(podium));
}

} // namespace Dravelin
