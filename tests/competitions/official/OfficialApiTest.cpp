#include "competitions/official/OfficialApi.h"

#include "tests/support/ScriptedBackend.h"

namespace Dravelin::Competitions {
namespace {

Json Row(int user, int rank) {
    return {{"CompetitionId", 7}, {"PeriodType", 0}, {"PeriodKey", "TOTAL"}, {"UserId", user},       {"Rank", rank},
            {"Avatar", 3},        {"GamesCount", 4}, {"TotalScore", -5},     {"DisplayName", "آوا"}, {"other", {}}};
}

Json Rows(int count) {
    Json rows = Json::array();
    for (int rank = 1; rank <= count; ++rank)
        rows.push_back(Row(100 + rank, rank));
    return rows;
}

class OfficialApiTest : public testing::Test {
public:
    ApiResult<QList<OfficialRank>> Read(const QString& answer, int cursor = -1, bool winners = false) {
        backend->Answer(answer);
        return Share(OfficialApi({backend, "token"}).Rankings(7, cursor, winners)).Result();
    }
    auto Read(const Json& answer, int cursor = -1, bool winners = false) {
        return Read(QString::fromUtf8(WriteJson(answer)), cursor, winners);
    }
    /// A page of one row, of which one member is another.
    bool Accepts(const char* member, const Json& value) {
        Json row = Row(1, 1);
        row[member] = value;
        return Read(Json::array({row})).IsSuccess();
    }

    std::shared_ptr<ScriptedBackend> backend = std::make_shared<ScriptedBackend>();
};

TEST_F(OfficialApiTest, ReadsARankingPageByPageAndTheWinnersAtOnce) {
    const auto page = Read(Rows(20), 0).Value();
    EXPECT_EQ(backend->LastRequest(),
              "competitive/7/leaderboard/more?periodType=0&periodKey=TOTAL&lastRank=0&pageSize=20");
    EXPECT_EQ(page.last().UserId, 120);
    EXPECT_EQ(page.last().Score, -5);
    EXPECT_FALSE(page.last().Prize);
    EXPECT_TRUE(Read(Rows(21)).IsFailure());

    EXPECT_EQ(Read(Rows(2048), -1, true).Value().size(), 2048);
    EXPECT_EQ(backend->LastRequest(), "competitive/7/winners");
    EXPECT_TRUE(Read(Rows(2049), -1, true).IsFailure());
}

TEST_F(OfficialApiTest, RefusesWhateverIsNotTheBoardThatWasAskedFor) {
    EXPECT_TRUE(Accepts("PrizeSnapshotJson", nullptr));
    EXPECT_TRUE(Accepts("PrizeSnapshotJson", "{}"));
    const std::pair<const char*, Json> broken[] = {{"CompetitionId", 8},
                                                   {"PeriodType", 1},
                                                   {"PeriodKey", "total"},
                                                   {"UserId", 0},
                                                   {"Rank", 0},
                                                   {"Avatar", -1},
                                                   {"TotalScore", 1.5},
                                                   {"DisplayName", nullptr},
                                                   {"PrizeSnapshotJson", 3},
                                                   {"userid", 2},
                                                   {"DisplayName", std::string(201, 'a')}};
    for (const auto& [member, value] : broken)
        EXPECT_FALSE(Accepts(member, value)) << member;

    EXPECT_TRUE(Read(Json::array({Row(1, 5), Row(2, 5)})).IsFailure());
    EXPECT_TRUE(Read(Json::array({Row(1, 5), Row(1, 6)})).IsFailure());
    EXPECT_TRUE(Read(Json::array({Row(1, 5)}), 5).IsFailure());
    EXPECT_TRUE(Read(QString("[][]")).IsFailure());
    EXPECT_TRUE(Read(QString("{}")).IsFailure());
}

} // namespace
} // namespace Dravelin::Competitions
