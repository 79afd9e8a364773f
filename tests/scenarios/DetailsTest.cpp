#include "scenarios/catalog/ScenarioCatalogState.h"
#include "scenarios/details/InteractionDetailsFormatter.h"
#include "tests/protocol/InteractionSamples.h"
#include "tests/support/core/CoreTest.h"

namespace Dravelin::NewScenariosClient {
namespace {

using testing::ElementsAre;
using testing::IsEmpty;

/// A game whose details are given as JSON, and what is made of them, as "label = text".
class DetailsTest : public testing::Test {
protected:
    DetailsTest() {
        catalog.Apply({.Accepted = true,
                       .Features = {"ordered-state", "generic-ability", "dynamic-panel"},
                       .Scenarios = {{.ScenarioId = 8}, {.ScenarioId = 17, .Roles = {{{.Id = 4, .Name = "پابلو"}}}}}});
    }

    InteractionDetailsDocument Format(const InteractionProjection& state) const {
        return InteractionDetailsFormatter::Format(state, catalog);
    }
    static QStringList Texts(const QList<InteractionDetailRow>& rows) {
        QStringList texts;
        for (const InteractionDetailRow& row : rows)
            texts += row.Label + " = " + row.Text;
        return texts;
    }
    QStringList Public(int scenarioId, const char* details) {
        InteractionProjection state = SampleState(scenarioId);
        state.PublicState.Details = ParseJson(details);
        return Take(state, &InteractionDetailsDocument::Public);
    }
    QStringList Private(int scenarioId, const char* details) {
        InteractionProjection state = SampleState(scenarioId);
        state.Private->Domain.KnownRoles.clear();
        state.Private->Domain.Details = ParseJson(details);
        return Take(state, &InteractionDetailsDocument::Private);
    }

    ScenarioCatalogState catalog;
    int omitted = 0;

private:
    QStringList Take(const InteractionProjection& state,
                     QList<InteractionDetailRow> InteractionDetailsDocument::* rows) {
        const InteractionDetailsDocument document = Format(state);
        omitted = document.OmittedUnknownRecords;
        return Texts(document.*rows);
    }
};

TEST_F(DetailsTest, TellWhatTheTableKnows) {
    InteractionProjection state = SampleState(13);
    state.PublicState.Defenders = {0, 15};
    state.PublicState.Votes = {{1, 1}};
    state.PublicState.RevealedSides = {{4, "City"}, {5, "unknown"}, {16, "City"}};
    EXPECT_THAT(Texts(Format(state).Public), ElementsAre("حاضران در دفاعیه = بازیکن 1، بازیکن 16", "آرا = بازیکن 2: 1",
                                                         "ساید اعلام‌شده = بازیکن 5: رعایا"));
    state = SampleState(13);
    state.PublicState.Ui = InteractionDayUi{.Votes = {{3, 2}, {4, 0}}, .VotersByTarget = {{3, {4, 1, 4}}, {4, {}}}};
    EXPECT_THAT(Texts(Format(state).Public),
                ElementsAre("آرا = بازیکن 4: 2; رأی دهندگان: 2، 5", "آرا = بازیکن 5: 0; رأی دهندگان: هیچ کس"));
}

TEST_F(DetailsTest, TellWhatThisPlayerKnowsInScenarioEight) {
    InteractionProjection state = SampleState(8);
    InteractionDomain& domain = state.Private->Domain;
    domain.Details = {{"Actions", {{{"Ability", "heal"}, {"Target", 1}}}}};
    domain.Actions =
        ParseJson(R"([{"Ability":"heal","Actor":0,"Target":3,"Clockwise":true,"Role":null,"Guess":"doctor"},
                                   {"Ability":"unheard"}, {"AbilityId":"shadow"}, 5])");
    domain.InquiryResults = ParseJson(R"([{"Target":2,"IsDeraz":true,"Night":1},{"Target":2,"IsDeraz":true,"Night":1},
                                          {"Target":16,"IsDeraz":true}])");
    domain.Report = {{"Target", 7}};
    const InteractionDetailsDocument document = Format(state);
    EXPECT_THAT(
        Texts(document.Private),
        ElementsAre(
            "نقش شناخته‌شده = بازیکن 4: پزشک",
            "انتخاب ثبت‌شده — نجات پزشک = مجری: بازیکن 1؛ هدف: بازیکن 4؛ ساعتگرد؛ حدس ثبت‌شده: پزشک",
            "نتیجه استعلام شب 1 = بازیکن 3: مثبت", "گزارش جاری درباره = بازیکن 8"));
    EXPECT_EQ(document.OmittedUnknownRecords, 1);
}

TEST_F(DetailsTest, TellWhatEachScenarioAnnounces) {
    EXPECT_THAT(Public(9, R"({"Duel":{"First":1,"Second":2,"Votes":{"5":1,"4":1,"x":1,"6":2,"7":16}}})"),
                ElementsAre("دوئل اعلام‌شده = بازیکن 2 و بازیکن 3",
                            "آرای دوئل = بازیکن 2: 2؛ رأی دهندگان: 5، 6", "آرای دوئل = بازیکن 3: 1؛ رأی دهندگان: 7"));
    EXPECT_THAT(Public(17, R"({"Gun":{"Actor":1,"Target":2,"Real":false},"RevealedRoles":{"3":4,"5":99},
                               "Card":{"Revealed":true,"Name":"دال","ImageLayers":[3,-1,"x",4],"Outcome":"a","Target":0}})"),
                ElementsAre("شلیک اعلام‌شده = بازیکن 2 به بازیکن 3 شلیک کرد.",
                            "نوع تفنگ اعلام‌شده = مشقی",
                            "نقش اعلام‌شده = بازیکن 4: پابلو", "کارت حرکت آخر = دال",
                            "هدف اعلام‌شده کارت = بازیکن 1"));
    EXPECT_THAT(Public(15, R"({"Offices":[{"Index":0,"Holder":3},{"Index":2,"Holder":4}],"ExitVotes":{"1":2}})"),
                ElementsAre("نماینده 1 = بازیکن 4", "آرای خروج = بازیکن 3: 1؛ رأی دهندگان: 2"));
    EXPECT_THAT(Public(18, R"({"RevealedRoles":{"3":8,"4":7},"Midday":{"Clockwise":false}})"),
                ElementsAre("نقش اعلام‌شده = بازیکن 4: هرکول", "جهت رأی = پادساعتگرد"));
    EXPECT_THAT(Public(8, R"({"Duel":{"First":1,"Second":2}})"), IsEmpty());
}

TEST_F(DetailsTest, TellWhatEachScenarioConfides) {
    EXPECT_THAT(Private(14, R"({"Guns":[{"Owner":1,"State":"Reserved","Used":true,"Real":true},{"State":"Burned"}]})"),
                ElementsAre("تفنگ = بازیکن 2؛ استفاده‌شده", "نوع تفنگِ مجاز به مشاهده = جنگی",
                            "تفنگ = سوخته"));
    EXPECT_THAT(Private(15, R"({"Betrayal":{"Deltas":["x",-2,3]}})"),
                ElementsAre("تغییر رأی ثبت‌شده نماینده 2 = -2"));
    EXPECT_THAT(
        Private(16, R"({"Feather":{"Choice":"Keep"},"Inquiries":[{"Target":1,"Positive":false,"Method":"inquiry-blood"},
                                {"Target":1,"Positive":false}]})"),
        ElementsAre("نتیجه استعلام خون = بازیکن 2: منفی", "پر دریافتی = هنوز تصمیمی ثبت نشده است."));
    const char* plan = R"({"First":0,"Second":1,"Origin":2,"Clockwise":true})";
    EXPECT_THAT(
        Private(18,
                QString(R"({"Hint":[3,3],"Plans":[%1,{}],"ChosenOption":1,"Gift":{"Status":4}})").arg(plan).toUtf8()),
        ElementsAre("طرح شماره 1 = بازیکن 1 و بازیکن 2، آغاز از بازیکن 3، ساعتگرد",
                    "انتخاب ثبت‌شدهٔ زیو = طرح شماره 2",
                    "تفنگ زیو = مهلت شلیک پایان یافته است."));
    EXPECT_THAT(Private(18, QString(R"({"Plans":[%1],"ChosenOption":0})").arg(plan).toUtf8()), IsEmpty());
}

TEST_F(DetailsTest, RepeatWhatThePlayerWasTold) {
    const std::tuple<int, const char*, const char*> results[] = {
        {9, R"({"Kind":"MotSnowResult","Flag":true})",
         "پیام دریافت‌شده = نتیجه گلوله برفی: دراز"},
        {9, R"({"Kind":"MotSnowResult","Positive":false,"Target":2})",
         "پیام دریافت‌شده = بازیکن 3؛ نتیجه گلوله برفی: شهروند"},
        {11, R"({"Kind":"GunReceived","Recipient":0})",
         "پیام دریافت‌شده — بازیکن 1 = یک تفنگ جنگی دریافت کردید."},
        {12, R"({"Kind":"DetectiveResult","Target":1,"Flag":false})",
         "پیام دریافت‌شده = بازیکن 2؛ نتیجه استعلام: منفی"},
        {12, R"({"Kind":"DetectiveResult","Target":1})", ""},
        {12, R"({"Kind":"DentistError","Errors":2})",
         "پیام دریافت‌شده = تعداد خطاهای ثبت‌شده: 2"},
        {12, R"({"Kind":"DentistError"})", ""},
        {13, R"({"Kind":"DarbarTracking","Targets":[1,6]})",
         "پیام دریافت‌شده = بازیکن 2 و بازیکن 7 شب گذشته شما را هدف گرفتند."},
        {13, R"({"Kind":"DarbarTracking","Targets":[]})",
         "پیام دریافت‌شده = شب گذشته هیچ بازیکنی شما را هدف نگرفت."},
        {15, R"({"Kind":"NamGuideRevealed"})", ""},
        {17, R"({"Kind":"GeneralCode","Actor":0,"Value":2})",
         "پیام دریافت‌شده = بازیکن 1 ژنرال بناپارت است و کد دو را برای شما انتخاب کرده است."},
        {17, R"({"Kind":"RoleChanged","Value":4})",
         "پیام دریافت‌شده = نقش شما به پابلو تغییر کرد."},
        {17, R"({"Kind":"RoleChanged","Value":5})", ""},
    };
    for (const auto& [scenarioId, result, row] : results) {
        const QString details = QString(R"({"Results":[%1]})").arg(result);
        EXPECT_EQ(Private(scenarioId, details.toUtf8()).value(0), row) << result;
        EXPECT_EQ(omitted, int(QString(row).isEmpty())) << result;
    }
}

TEST_F(DetailsTest, RepeatWhatWasAnnouncedToAll) {
    const std::tuple<int, const char*, const char*> facts[] = {
        {10, R"({"Kind":"SideRevealed","Detail":"City","Target":4})", "بازیکن 5 عضو تیم شهروندان بود."},
        {16, R"({"Kind":"SideRevealed","Detail":"City","Target":4})", ""},
        {10, R"({"Kind":"KapoNotice","Detail":"KapoTargets","Targets":[1,2]})",
         "معتمد، بازیکن 2 و بازیکن 3 را به‌عنوان تارگت انتخاب کرد."},
        {10, R"({"Kind":"KapoNotice","Detail":"KapoTargets","Targets":[1]})", ""},
        {14, R"({"Kind":"KapoNotice","Detail":"FakeGun"})", ""},
        {14, R"({"Kind":"FramassonNotice","Detail":"FakeGun"})", "تفنگ مشقی بود."},
        {16, R"({"Kind":"ShahnameNotice","Detail":"LinkedDeath"})",
         "رستم به‌دلیل پیوند مرگ از بازی خارج شد."},
    };
    for (const auto& [scenarioId, fact, sentence] : facts) {
        const QStringList rows = Public(scenarioId, QString(R"({"Facts":[%1]})").arg(fact).toUtf8());
        EXPECT_EQ(rows.value(0), *sentence ? QString("اعلان ثبت‌شده = ") + sentence : QString()) << fact;
        EXPECT_EQ(omitted, int(rows.isEmpty())) << fact;
    }
}

} // namespace
} // namespace Dravelin::NewScenariosClient
