#include "results/report/ResultsPresentation.h"

#include "api/ApiResult.h"
#include "tests/support/core/CoreTest.h"

namespace Dravelin::Results::ResultsPresentation {
namespace {

TEST(ResultsPresentation, CleansWhatServersSend) {
    const std::pair<QString, QString> texts[] = {{"<b>نام</b>", "نام"},
                                                 {"a>b", "ab"},
                                                 {"a<b c>d", "ad"},
                                                 {"a\tb\nc\x01", "a b c"},
                                                 {"\u202Ea\u2066b", "ab"},
                                                 {"<i></i>\u202A", "—"},
                                                 {"", "—"},
                                                 {QString(500, 'a'), QString(160, 'a')},
                                                 {QString(159, 'a') + "🌙🌙", QString(159, 'a') + "🌙"}};
    for (const auto& [text, clean] : texts)
        EXPECT_EQ(Clean(text), clean);
}

TEST(ResultsPresentation, ShortensByWhatAReaderCounts) {
    const QString marked = "بِ";
    EXPECT_EQ(Short(marked.repeated(48), 48), marked.repeated(48));
    EXPECT_EQ(Short(marked.repeated(49), 48), marked.repeated(48) + "…");
}

TEST(ResultsPresentation, NamesWhatItKnowsAndTheRest) {
    EXPECT_EQ(QStringList({Duration(59), Duration(754), Duration(3600)}), QStringList({"0:59", "12:34", "60:00"}));
    EXPECT_EQ(QStringList({Side(0), Side(-1), Side(3)}), QStringList({"شهر", "بدون ساید", "بدون ساید"}));
    EXPECT_EQ(QStringList({Scenario(18), Scenario(19), Scenario(-1)}), QStringList({"زیو", "سناریو 19", "سناریو -1"}));
    EXPECT_EQ(QStringList({Ability(0, "Nato"), Ability(0, "nato")}),
              QStringList({"ناتویی", "استفادهٔ موفق از قابلیت نقش"}));
    EXPECT_EQ(Error(ApiError(ApiErrorKind::Auth), true), Error(ApiError(ApiErrorKind::Http, {}, 401), false));
    EXPECT_NE(Error(ApiError(ApiErrorKind::Http, {}, 403), true), Error(ApiError(ApiErrorKind::Http, {}, 403), false));
}

} // namespace
} // namespace Dravelin::Results::ResultsPresentation
