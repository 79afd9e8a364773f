#include "competitions/judging/JudgeSheet.h"

#include "tests/competitions/judging/JudgingBackend.h"
#include "tests/support/core/CoreTest.h"

namespace Dravelin::Competitions {
namespace {

class JudgeSheetTest : public CoreTest {
public:
    using Fate = JudgingBackend::Fate;

    void Step(double seconds) override {
        CoreTest::Step(seconds);
        if (sheet)
            sheet->Tick();
    }
    std::unique_ptr<JudgeSheet> NewSheet() const {
        return std::make_unique<JudgeSheet>(CompetitionClient({backend, "token"}, account.Token()), SampleCompetition);
    }
    /// The ballots that were sent, in order.
    QList<Json> Ballots() const {
        QList<Json> ballots;
        for (const auto& request : backend->requests)
            if (!request.body.is_null())
                ballots.append(request.body);
        return ballots;
    }
    void Load() {
        Advance(0.1);
        ASSERT_TRUE(sheet->Editable()) << sheet->Status().toStdString();
    }
    /// A draft whose answer the network has swallowed.
    void LoseDraft(Fate fate) {
        Load();
        sheet->Select(3, 9);
        backend->fate = fate;
        Advance(0.5);
        ASSERT_TRUE(sheet->HasPending());
        EXPECT_EQ(
            sheet->Status(),
            "وضعیت ذخیره هنوز قطعی نیست؛ همان درخواست پیگیری می‌شود.");
    }

    std::shared_ptr<JudgingBackend> backend = std::make_shared<JudgingBackend>();
    CancellationSource account;
    std::unique_ptr<JudgeSheet> sheet = NewSheet();
};

TEST_F(JudgeSheetTest, QuickChangesMakeOneDraft) {
    EXPECT_FALSE(sheet->Editable());
    Load();
    sheet->Select(3, 0);
    sheet->Select(3, 11);
    sheet->Select(4, 5);
    sheet->Clear(3);
    Advance(1);
    EXPECT_TRUE(Ballots().isEmpty());

    sheet->Select(7, 4);
    sheet->Select(3, 9);
    sheet->Select(7, 10);
    Advance(0.3);
    EXPECT_TRUE(Ballots().isEmpty());
    Advance(0.1);
    ASSERT_EQ(Ballots().size(), 1);
    EXPECT_EQ(Ballots()[0]["ratings"], Json::parse(R"([{"userId":3,"value":9},{"userId":7,"value":10}])"));
    EXPECT_EQ(sheet->Status(), "انتخاب‌ها ذخیره شدند.");
}

TEST_F(JudgeSheetTest, AChangeDuringASaveIsSavedNext) {
    Load();
    backend->travelSeconds = 0.2;
    sheet->Select(3, 9);
    Advance(0.4);
    ASSERT_TRUE(sheet->Busy());
    sheet->Clear(3);
    Advance(0.3);
    EXPECT_EQ(sheet->Status(), "تغییر بعدی در انتظار ذخیره است…");
    Advance(1);
    ASSERT_EQ(Ballots().size(), 2);
    EXPECT_EQ(Ballots()[1]["expectedDraftRevision"], 1);
    EXPECT_TRUE(backend->sheet.ratings.empty());
}

TEST_F(JudgeSheetTest, AFinalSheetTakesNoMoreChanges) {
    Load();
    sheet->Select(5, 2);
    sheet->RequestFinal();
    EXPECT_FALSE(sheet->Editable());
    Advance(0.1);
    ASSERT_EQ(Ballots().size(), 1);
    EXPECT_TRUE(backend->sheet.isFinal);
    EXPECT_EQ(sheet->Status(), "برگهٔ شما نهایی شده است.");
    sheet->Select(5, 3);
    Advance(5);
    EXPECT_EQ(Ballots().size(), 1);
    EXPECT_EQ(sheet->Choices(), (QMap<int, int>{{5, 2}}));
}

TEST_F(JudgeSheetTest, ADraftWhoseAnswerIsLostIsSavedOnce) {
    LoseDraft(Fate::AnswerLost);
    Advance(2);
    EXPECT_FALSE(sheet->HasPending());
    EXPECT_EQ(sheet->Status(), "انتخاب‌های ثبت‌شده به‌روز هستند.");
    EXPECT_EQ(Ballots().size(), 1);
}

TEST_F(JudgeSheetTest, ADraftThatNeverArrivedIsSentAgainAsItWas) {
    LoseDraft(Fate::Unheard);
    sheet->Select(7, 1);
    Advance(1.2);
    ASSERT_GE(Ballots().size(), 2);
    EXPECT_EQ(Ballots()[0], Ballots()[1]);
    Advance(1);
    EXPECT_EQ(backend->sheet.revision, 2);
    EXPECT_EQ(sheet->Choices(), (QMap<int, int>{{3, 9}, {7, 1}}));
}

TEST_F(JudgeSheetTest, WhatNeverArrivedIsGivenUpWhenTheRoundIsJudged) {
    Load();
    Advance(59.4, 0.1);
    sheet->Select(3, 9);
    backend->fate = Fate::Unheard;
    Advance(2);
    EXPECT_TRUE(sheet->HasPending());
    backend->sheet.state = "ResultResolved";
    Advance(1);
    EXPECT_FALSE(sheet->HasPending());
    EXPECT_TRUE(sheet->Choices().isEmpty());
}

TEST_F(JudgeSheetTest, TheMinuteNeverGrows) {
    backend->travelSeconds = 2;
    Advance(2.1);
    // The backend's answer may have been on its way for the whole two seconds.
    EXPECT_NEAR(sheet->Remaining(), 56, 0.2);
    const double remaining = sheet->Remaining();
    backend->travelSeconds = 0;
    Time::Skip(-3600);
    Advance(4);
    EXPECT_NEAR(sheet->Remaining(), remaining - 4, 0.1);
    Advance(60, 0.1);
    EXPECT_EQ(sheet->Remaining(), 0);
    EXPECT_FALSE(sheet->Editable());
    EXPECT_EQ(
        sheet->Status(),
        "مهلت داوری بسته است؛ آخرین انتخاب‌های دریافت‌شدهٔ وب ملاک‌اند.");
}

TEST_F(JudgeSheetTest, AnotherDevicesSheetReplacesThisOne) {
    Load();
    backend->sheet.revision = 5;
    backend->sheet.ratings = Json::parse(R"([{"userId":8,"value":6}])");
    Advance(2.2);
    EXPECT_EQ(sheet->Status(), "نسخهٔ تازهٔ برگه از سرور دریافت شد.");
    EXPECT_EQ(sheet->Choices(), (QMap<int, int>{{8, 6}}));
}

TEST_F(JudgeSheetTest, AnotherRoundOrDeadlineIsRefused) {
    Load();
    backend->sheet.deadline += 30;
    Advance(2.2);
    EXPECT_EQ(
        sheet->Status(),
        "دریافت یا تأیید برگه انجام نشد؛ وضعیت دوباره بررسی می‌شود.");
    backend->sheet.deadline -= 30;
    backend->sheet.round = QUuid::createUuid();
    Advance(2.2);
    EXPECT_EQ(sheet->State()->Round, SampleRound);
    EXPECT_LT(sheet->Remaining(), 60);
}

TEST_F(JudgeSheetTest, ARefusalSaysWhatToDo) {
    const std::tuple<int, const char*, bool> refusals[] = {
        {401, "ورود حساب معتبر نیست.", true},
        {403, "این حساب اجازهٔ داوری این بازی را ندارد.", true},
        {409, "برگه تغییر کرده است؛ نسخهٔ وب باید دوباره دریافت شود.", false},
        {400, "ثبت انتخاب‌ها رد شد؛ دوباره بررسی کنید.", false}};
    for (const auto& [status, notice, isDenied] : refusals) {
        backend->sheet = {};
        sheet = NewSheet();
        Load();
        sheet->Select(3, 9);
        backend->refusal = status;
        Advance(0.5);
        EXPECT_EQ(sheet->Status(), notice);
        EXPECT_EQ(sheet->IsAccessDenied(), isDenied);
        EXPECT_FALSE(sheet->HasPending());
        const qsizetype asked = backend->requests.size();
        Advance(4);
        EXPECT_EQ(backend->requests.size() == asked, isDenied);
        Await(sheet->Pump(true));
        EXPECT_TRUE(sheet->Editable());
    }
}

TEST_F(JudgeSheetTest, TheAccountsEndEndsIt) {
    Load();
    sheet->Select(3, 9);
    backend->travelSeconds = 1;
    Advance(0.5);
    account.Cancel();
    Advance(2);
    EXPECT_FALSE(sheet->Editable() || sheet->Busy());
    EXPECT_EQ(sheet->Status(), "نشست حساب تغییر کرده است.");
    EXPECT_EQ(Ballots().size(), 1);
}

} // namespace
} // namespace Dravelin::Competitions
