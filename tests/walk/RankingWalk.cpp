#include "results/ranking/LeaderboardPanel.h"
#include "tests/support/walk/RoomsClient.h"

namespace Dravelin {
namespace {

class RankingWalk : public RoomsClient {
public:
    Ranking::LeaderboardPanel& Page() { return *Find<Ranking::LeaderboardPanel>(); }
    /// Pulls the list upwards until it has no more pages.
    void PullToEnd() {
        QQuickItem* list = Reach("rankingList");
        const QRectF box = boundsOf(list);
        for (int pull = 0; pull < 40 && Page().Pages()->CanLoadMore(); ++pull) {
            Drag({box.center().x(), box.bottom() - 20}, {box.center().x(), box.top() + 20});
            Expect("the list's rest",
                   [&] { return !Page().Pages()->IsLoading() && !valueOf(list, "moving").toBool(); });
        }
        EXPECT_FALSE(Page().Pages()->CanLoadMore());
        EXPECT_GT(Page().count, 40);
    }
    void Open(const char* tab) {
        Click(tab);
        Expect(tab, [&] { return !Page().Pages()->IsLoading() && Page().count > 0; });
    }
};

TEST_F(RankingWalk, ThroughTheFourBoardsAndTheArchive) {
    LaunchToMainPage();
    Tap("leaderboard");
    Reach("place1");
    Look("ranking-hosts");
    PullToEnd();
    Look("ranking-hosts-end");
    Open("بازیکنان");
    Look("ranking-players");
    PullToEnd();

    Open("رسمی");
    Look("ranking-official");
    Click("selectPeriod");
    Tap("هفتگی");
    Expect("the week", [&] { return !Page().Pages()->IsLoading() && Page().periodLabel == "هفتگی"; });
    Click("selectBoard");
    Look("ranking-competitions");
    Click("پایان‌یافته");
    Reach("جام هفتهٔ 27");
    Look("ranking-archive");
    Tap("moreChoices");
    Expect("the archive's end", [&] {
        Wheel(centreOf(FindShown("choiceList")), -3);
        return FindShown("جام هفتهٔ 1") != nullptr;
    });
    Tap("جام هفتهٔ 1");
    Expect("the finished competition", [&] { return Page().Pages()->Status().startsWith("جام هفتهٔ 1 "); });
    PullToEnd();

    Open("عمومی");
    Look("ranking-public");
    Click("selectBoard");
    Tap("رضایت بازیکنان");
    Expect("the satisfaction", [&] { return !Page().Pages()->IsLoading() && Page().metricTitle == "میانگین از ۵"; });
    Look("ranking-satisfaction");
    Click("place1");
    Reach("cardName");
    Key(Qt::Key_Escape);
    Key(Qt::Key_Escape);
    ReachMainPage();
}

} // namespace
} // namespace Dravelin
