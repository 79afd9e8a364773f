#include "clans/window/ClanMemberActionDialog.h"
#include "tests/support/SceneTest.h"

namespace Dravelin::Clans {
namespace {

class MemberActions : public SceneTest {
public:
    MemberActions() { Load("import Dravelin.Clans; ClanWindow {}"); }

    void Open(bool title, const std::optional<ClanOperation>& operation = {}) {
        ClanMember member;
        member.Id = 4;
        member.UserId = 9;
        member.ClanId = 3;
        member.Name = "نگار";
        Dialog().Show(member, title, operation, {});
        Dialog().Permissions(true, true, true);
        Frames();
    }
    ClanMemberActionDialog& Dialog() { return *Find<ClanMemberActionDialog>(); }
};

TEST_F(MemberActions, AnAmountIsAWholeNumberThatAWalletHolds) {
    const std::pair<const char*, std::optional<int>> cases[] = {
        {" ۱۲۰ ", 120},     {"٣٤", 34},    {"2147483647", 2147483647},
        {"2147483648", {}}, {"0", {}},     {"-5", {}},
        {"+5", {}},         {"1,000", {}}, {"", {}},
        {" ", {}},
    };
    for (const auto& [input, amount] : cases)
        EXPECT_EQ(ClanMemberActionDialog::TryAmount(input), amount) << input;
}

TEST_F(MemberActions, WhatIsTypedIsDescribedBeforeItCanBeConfirmed) {
    Open(false);
    EXPECT_FALSE(Dialog().Review());
    EXPECT_EQ(Dialog().problem, "تعداد الماس را با عدد صحیح مثبت وارد کنید.");
    Fill("rewardGems", "۱۲۰۰");
    EXPECT_TRUE(Dialog().Review());
    EXPECT_EQ(Dialog().preview, "انتقال 1,200 الماس از خزانه کلن \u200E#3 به کاربر \u200E#9");
    Picture("clan-reward-reviewed");
    Click("leaveReward");
    EXPECT_FALSE(Dialog().reviewed);
    Click("leaveReward");
    EXPECT_FALSE(Dialog().IsOpen());

    Open(true);
    Fill("responsibility", "<b>مسئول</b>");
    EXPECT_FALSE(Dialog().Review());
    Fill("responsibility", "  ");
    EXPECT_TRUE(Dialog().Review());
    EXPECT_EQ(Dialog().preview, "عنوان نهایی: بدون مسئولیت");
}

TEST_F(MemberActions, OnlyAnEligibleMemberGetsAFreeQuota) {
    Open(false);
    Dialog().Choose(true);
    EXPECT_FALSE(Dialog().canConfirm);
    Dialog().Eligibility(true, {});
    EXPECT_FALSE(Dialog().canConfirm);
    Dialog().SetQuotas({{.Data = {{"SourceType", "Achievement"}}, .Id = 3'000'000'000}}, true, true);
    EXPECT_TRUE(Dialog().canConfirm);
    EXPECT_TRUE(Dialog().Review());
    EXPECT_EQ(Dialog().preview, "اعطای کاربر ویژه از سهمیه \u200E#3000000000 کلن \u200E#3 به کاربر \u200E#9");
    Picture("clan-reward-vip");
}

TEST_F(MemberActions, APendingRewardCanOnlyBeFollowedUpWhileItIsPending) {
    const ClanOperation operation{QUuid::createUuid(), ClanOperationKind::Transfer, 7, 3, 9, 50};
    Open(false, operation);
    Dialog().InvalidateFinishedOperation(operation);
    EXPECT_TRUE(Dialog().canConfirm && Dialog().canRecover);
    Picture("clan-reward-pending");
    Dialog().InvalidateFinishedOperation({});
    EXPECT_FALSE(Dialog().canConfirm || Dialog().canRecover);
}

} // namespace
} // namespace Dravelin::Clans
