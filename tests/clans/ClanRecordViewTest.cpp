#include "clans/records/ClanRecordView.h"
#include "clans/records/ClanReadableText.h"
#include "tests/support/core/CoreTest.h"

namespace Dravelin::Clans {
namespace {

ClanRecordView Show(ClanSection section, Json data) {
    return ClanRecordView::Of({.Data = std::move(data), .Id = 7, .UserId = 0, .Key = "7"}, section);
}

/// With the gaps between the words as they were written.
QString DetailOf(const ClanRecordView& view) {
    return QString(view.detail).replace(" &nbsp;", " ").replace("  ", " ");
}

TEST(ClanReadableText, OnlyAGapBesideALetterGrows) {
    const struct {
        const char* text;
        const char* plain;
        const char* rich;
    } texts[] = {
        {"شب و روز", "شب  و  روز", "شب  و  روز"},
        {"شب  روز", "شب  روز", "شب  روز"},
        {"12 34 شب", "12 34  شب", "12 34  شب"},
        {"می‌شود", "می  شود", "می  شود"},
        {"خانهٔ", "خانه", "خانهٔ"},
        {"<b>Ali</b> 12", "<b>Ali</b>  12", "<b>Ali</b>  12"},
        {"12 <b>Ali</b>", "12  <b>Ali</b>", "12  <b>Ali</b>"},
        {"> 1 <", "> 1 <", "> 1 <"},
    };
    for (const auto& [text, plain, rich] : texts) {
        EXPECT_EQ(ClanReadableText::DisplaySource(text, false), plain);
        EXPECT_EQ(ClanReadableText::DisplaySource(text, true), rich);
    }
    EXPECT_EQ(ClanReadableText::StyledSource("Ali <img src=x>\n1"), "Ali &nbsp;<br>1");
}

TEST(ClanRecordView, AnEventNamesWhoeverTookPart) {
    const std::string when = "2026-03-01T10:00:00Z";
    const Json gift{{"EventType", "MemberTransfer"},
                    {"ActorUserId", 5},
                    {"ActorDisplayName", "سارا"},
                    {"TargetUserId", 6},
                    {"Amount", -1500},
                    {"CreatedAtUtc", when}};
    const ClanRecordView view = Show(ClanSection::Events, gift);
    EXPECT_EQ(view.heading, "انتقال الماس به عضو");
    EXPECT_TRUE(DetailOf(view).startsWith("\u200Fسارا \u200F← کاربر \u200E#6 \u200F• -1,500<br>2026/03/01 "))
        << view.detail.toStdString();
    const ClanRecordView unknown = Show(ClanSection::Events, {{"EventType", "Moon"}, {"CreatedAtUtc", when}});
    EXPECT_EQ(unknown.heading, "رویداد کلن: Moon");
    EXPECT_TRUE(DetailOf(unknown).startsWith("\u200Fسیستم<br>"));

    for (const auto& [amount, heading] : {std::pair(500, "واریز به خزانه: 500 الماس"),
                                          {-500, "انتقال به عضو: 500 الماس"},
                                          {0, "انتقال به عضو: 0 الماس"}})
        EXPECT_EQ(Show(ClanSection::Treasury, {{"Amount", amount}, {"CreatedAtUtc", when}}).heading, heading);
}

TEST(ClanRecordView, AnAchievementShowsWhatItPaysUntilItIsClaimed) {
    Json row{{"Title", "پاتوق"},
             {"Code", "clan.minutes.12"},
             {"Progress", 900},
             {"RequiredValue", 1800},
             {"CanClaim", false},
             {"Rewards", Json::array({{{"RewardType", 1}, {"Amount", 400}, {"Title", "الماس"}},
                                      {{"RewardType", 3}, {"Amount", 2}},
                                      {{"RewardType", 4}, {"Amount", 1}, {"Title", "افسانه"}}})}};
    ClanRecordView view = Show(ClanSection::Achievements, row);
    EXPECT_EQ(view.artwork, "clan-achievement-card/12");
    EXPECT_EQ(view.diamonds, "400");
    EXPECT_EQ(view.progress, 0.5);
    EXPECT_EQ(DetailOf(view), "900 / 1,800 دقیقه\nپاداش: 2 سهمیه ویژه\nعنوان: افسانه");

    row["ClaimId"] = 3;
    row["ClaimedAtUtc"] = "2026-03-01T10:00:00Z";
    view = Show(ClanSection::Received, row);
    EXPECT_TRUE(view.isClaimed && !view.canClaim);
    EXPECT_TRUE(DetailOf(view).contains("\nپاداش: 400 الماس\n"));
    for (const char* code : {"clan.minutes.13", "clan.minutes.0", "clan.minutes.x", "other.1"}) {
        row["Code"] = code;
        EXPECT_EQ(Show(ClanSection::Achievements, row).artwork, "");
    }
    row.erase("ClaimId");
    row.erase("Progress");
    EXPECT_THROW(Show(ClanSection::Achievements, row), JsonError);
}

TEST(ClanRecordView, TheOverviewSaysWhatIsNotKnown) {
    const QList<ClanRecordView> rows = OverviewRows(
        {.GameSeconds = 3'659'999, .GamesPerActiveDay = 3.456, .AverageGameMinutes = 40.0, .RatingVoteCount = 0.0});
    ASSERT_EQ(rows.size(), 18);
    const std::pair<int, const char*> details[] = {{0, "0"},   {6, "60,999"},     {11, "3.46"},
                                                   {12, "40"}, {13, "بدون داده"}, {14, "0"}};
    for (const auto& [row, detail] : details)
        EXPECT_EQ(rows[row].detail, detail);
}

} // namespace
} // namespace Dravelin::Clans
