#include "clans/client/ClanRights.h"
#include "tests/support/core/CoreTest.h"

namespace Dravelin::Clans {
namespace {

using enum ClanMembership::Rank;

ClanMembership Ranked(int rank, int user = 9) {
    return {.Id = user, .UserId = user, .UserType = rank, .JoinedRequested = ClanMembership::Accepted};
}

TEST(ClanRights, NobodyTouchesTheCreatorOrAHigherRank) {
    const ClanRights creator{Ranked(Creator, 1)};
    const ClanRights leader{Ranked(Leader, 1)};
    const ClanRights staff{{}, true};
    EXPECT_TRUE(creator.CanRemove(Ranked(Leader)) && creator.CanChangeRank(Ranked(Leader)));
    EXPECT_FALSE(creator.CanRemove(Ranked(Creator, 1)));
    EXPECT_FALSE(leader.CanRemove(Ranked(OrdinaryMember)));
    EXPECT_TRUE(leader.CanChangeRank(Ranked(CoLeader)));
    EXPECT_FALSE(leader.CanChangeRank(Ranked(Leader)));
    EXPECT_FALSE(ClanRights{Ranked(CoLeader, 1)}.CanChangeRank(Ranked(OrdinaryMember)));
    EXPECT_TRUE(staff.CanRemove(Ranked(Leader)) && staff.CanChangeRank(Ranked(Leader)));
    EXPECT_FALSE(staff.CanRemove(Ranked(Creator)) || staff.CanChangeRank(Ranked(Creator)));
    EXPECT_FALSE((ClanRights{Ranked(Leader, 1), true}.CanChangeRank(Ranked(Leader, 1))));
    EXPECT_FALSE(ClanRights().CanRemove(Ranked(OrdinaryMember)));
}

TEST(ClanRights, AnUnknownOutcomeIsNeverCalledAFailure) {
    ApiError lost(ApiErrorKind::Network, "CLAN_UNAVAILABLE");
    const QString failed = ErrorText(lost);
    lost.OperationMayHaveCompleted = true;
    EXPECT_NE(ErrorText(lost), failed);
    EXPECT_TRUE(RemovalStatus(lost).startsWith("نتیجهٔ اخراج مشخص نیست"));
    EXPECT_EQ(ErrorText({ApiErrorKind::Http, "QUOTA_UNAVAILABLE", 401}), "نشست معتبر نیست؛ دوباره وارد حساب شوید.");
    EXPECT_EQ(RemovalStatus(ApiResult<int>::Ok(-9)), "سرویس اخراج عضو را تأیید نکرد. کد -9");
}

} // namespace
} // namespace Dravelin::Clans
