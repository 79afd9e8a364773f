#include "core/Contract.h"
#include "tests/support/core/CoreTest.h"

namespace Dravelin {
namespace {

enum class Side { City, Independent };
constexpr std::array<std::string_view, 2> NamesOf(Side) {
    return {"city", "independent"};
}

struct Prize {
    int rank = 0;
    std::optional<qint64> gems;
    QString title;
    RECORD(rank | Within(1, 16), gems | AtLeast(0), title | OrDefault())
};

struct Report {
    QUuid gameId;
    QString name;
    Side side = Side::City;
    QDateTime endedAt;
    std::optional<int> next;
    QList<Prize> prizes;
    QStringList tags;

    static void Fields(auto& self, auto&& field) {
        field("gameGuid", self.gameId | Filled());
        field("displayName", self.name | Filled() | UpTo(3));
        field("side", self.side);
        field("endedAt", self.endedAt | InUtc());
        field("next", self.next | Present());
        field("prizes", self.prizes | UpTo(2) | Distinct(&Prize::rank));
        field("tags", self.tags | OrDefault() | Each(OneOf("new", "hot")));
    }

    std::string_view Contradiction() const { return next && prizes.isEmpty() ? "leads on from nothing" : ""; }
};

/// A sound report with some of its members replaced, or left out for an absent value.
QString ReportWith(const Json& changes) {
    Json report{{"gameGuid", "3F2504E04F8941D39A0C0305E82C3301"},
                {"displayName", "ت🌙"},
                {"side", "independent"},
                {"endedAt", "2026-01-02T03:04:05.1234567Z"},
                {"next", nullptr},
                {"prizes", {{{"rank", 1}, {"gems", 5}}, {{"rank", 2}, {"title", nullptr}}}}};
    report.update(changes);
    return QString::fromUtf8(WriteJson(report));
}

TEST(Contracts, ReadAndWriteWhatKeepsThem) {
    const Report report = Contract().Read<Report>(ReportWith({{"NAME", "passed over"}}));
    EXPECT_EQ(WriteRecord(report), R"({"gameGuid":"3f2504e0-4f89-41d3-9a0c-0305e82c3301","displayName":"ت🌙",)"
                                   R"("side":"independent","endedAt":"2026-01-02T03:04:05.123Z","next":null,)"
                                   R"("prizes":[{"rank":1,"gems":5,"title":""},{"rank":2,"gems":null,"title":""}],)"
                                   R"("tags":[]})");
}

TEST(Contracts, NameTheMemberThatBreaksThem) {
    const Json prize{{"rank", 1}};
    const std::pair<Json, const char*> cases[] = {
        {{{"displayName", "abcd"}}, R"("displayName" is too long.)"},
        {{{"displayName", ""}}, R"("displayName" must not be empty.)"},
        {{{"displayName", nullptr}}, R"("displayName" must be a text.)"},
        {{{"displayName", 7}}, R"("displayName" must be a text.)"},
        {{{"side", "moon"}}, R"("side" is none of the known texts.)"},
        {{{"side", 1}}, R"("side" must be a text.)"},
        {{{"gameGuid", "00000000-0000-0000-0000-000000000000"}}, R"("gameGuid" must not be empty.)"},
        {{{"gameGuid", "3f2504e0-4f89"}}, R"("gameGuid" must be a GUID.)"},
        {{{"endedAt", "2026-01-02T03:04:05+03:30"}}, R"("endedAt" must be a UTC date.)"},
        {{{"endedAt", "2026-02-30T03:04:05Z"}}, R"("endedAt" must be a UTC date.)"},
        {{{"prizes", {prize, prize}}}, R"("prizes" has two entries of one key.)"},
        {{{"prizes", {1, 2, 3}}}, R"("prizes" is too long.)"},
        {{{"prizes", {{{"rank", 17}}}}}, R"("prizes[0].rank" is out of range.)"},
        {{{"prizes", {{{"rank", 1.0}}}}}, R"("prizes[0].rank" must be a whole number.)"},
        {{{"prizes", {{{"gems", 5}}}}}, R"("prizes[0].rank" is missing.)"},
        {{{"prizes", {{{"rank", 1}, {"gems", -1}}}}}, R"("prizes[0].gems" is out of range.)"},
        {{{"tags", {"hot", "old"}}}, R"("tags" is none of the known texts.)"},
        {{{"next", 1}, {"prizes", Json::array()}}, "The document leads on from nothing."},
    };
    for (const auto& [changes, message] : cases)
        EXPECT_THAT([&] { Contract().Read<Report>(ReportWith(changes)); },
                    testing::ThrowsMessage<JsonError>(testing::StrEq(message)));
    EXPECT_THAT([&] { Contract().Read<Report>(ReportWith(Json::object()).replace("next", "last")); },
                testing::ThrowsMessage<JsonError>(testing::StrEq(R"("next" is missing.)")));
}

TEST(Contracts, TakeNamesInAnyCaseOrExactly) {
    const auto reads = [](const Contract& contract, const QString& text) {
        try {
            return contract.Read<Prize>(text).rank == 1;
        } catch (const JsonError&) {
            return false;
        }
    };
    EXPECT_TRUE(reads({}, R"({"Rank":1})"));
    EXPECT_FALSE(reads({}, R"({"Rank":1,"rank":1})"));
    EXPECT_FALSE(reads({.exactNames = true}, R"({"Rank":1})"));
    EXPECT_TRUE(reads({.exactNames = true}, R"({"Rank":1,"rank":1})"));
    EXPECT_FALSE(reads({.maxLength = 9}, R"({"rank":1})"));
}

TEST(Contracts, GiveOneMemberAtATime) {
    const Json row = ParseJson(R"({"Amount":-3,"Note":null})");
    EXPECT_EQ(Contract().Member<qint64>(row, "amount"), -3);
    EXPECT_EQ(Contract().Member<std::optional<int>>(row, "note"), std::nullopt);
    EXPECT_THROW(Contract().Member<qint64>(row, "amount", AtLeast(0)), JsonError);
    EXPECT_THROW(Contract().Member<qint64>(Json(3), "amount"), JsonError);
}

struct Notice {
    int Version = 1;
    QString Text = "none";
    RECORD(Version, Text)
};

TEST(Records, InPacketsKeepTheDefaultOfWhatIsMissing) {
    EXPECT_EQ(WriteRecord(FromJson<Notice>(ParseJson(R"({"text":null})"), Binding::Packet)),
              R"({"Version":1,"Text":""})");
    EXPECT_THROW(FromJson<Notice>(ParseJson(R"({"Version":null})"), Binding::Packet), JsonError);
    EXPECT_THROW(FromJson<Notice>(ParseJson(R"({"Version":"1"})"), Binding::Packet), JsonError);
}

} // namespace
} // namespace Dravelin
