#include "core/Record.h"
#include "tests/support/core/CoreTest.h"

#include <QRandomGenerator>

namespace Dravelin {
namespace {

using Duplicates = JsonOptions::Duplicates;

TEST(JsonReader, HoldsADocumentToItsOptions) {
    const struct {
        QByteArray text;
        JsonOptions options;
        const char* read;
    } cases[] = {
        {R"({"b":1,"a":[true,null,1.5]})", {}, R"({"b":1,"a":[true,null,1.5]})"},
        {R"({"a":1,"a":2})", {}, nullptr},
        {R"({"a":1,"a":2})", {.duplicates = Duplicates::LastWins}, R"({"a":2})"},
        {R"({"a":1,"A":2})", {}, R"({"a":1,"A":2})"},
        {R"({"a":1,"A":2})", {.duplicates = Duplicates::RejectedIgnoringCase}, nullptr},
        {"[[1]]", {.maxDepth = 2}, "[[1]]"},
        {"[[[1]]]", {.maxDepth = 2}, nullptr},
        {QByteArray(1'000'000, '['), {}, nullptr},
        {"[1,2]", {.maxBytes = 4}, nullptr},
        {"/* note */ 1", {}, nullptr},
        {"/* note */ 1", {.allowComments = true}, "1"},
        {"{} {}", {}, nullptr},
        {QByteArray("{}\0{}", 5), {}, nullptr},
        {"\"\xff\"", {}, nullptr},
        {"1e999", {}, nullptr},
        {"", {}, nullptr},
    };
    for (const auto& [text, options, read] : cases) {
        SCOPED_TRACE(text.left(30).toStdString());
        if (read)
            EXPECT_EQ(WriteJson(ParseJson(text, options)), read);
        else
            EXPECT_THROW(ParseJson(text, options), JsonError);
    }
}

struct Host {
    QString Name = "default";
    quint16 Port = 0;
    RECORD(Name, Port)
};

struct Sample {
    enum class Mode { First, Second };

    bool Flag = false;
    float Share = 0;
    Mode Kind = Mode::First;
    std::optional<QDateTime> When;
    QList<Host> Hosts;
    QMap<QString, int> Counts;
    RECORD(Flag, Share, Kind, When, Hosts, Counts)
};

constexpr auto FullSample = R"({"Flag":true,"Share":0.1,"Kind":1,"When":"2026-01-02T03:04:05.000Z",)"
                            R"("Hosts":[{"Name":"تهران","Port":443}],"Counts":{"a":1}})";

TEST(Records, ComeBackAsTheyWereWritten) {
    EXPECT_EQ(WriteRecord(ParseRecord<Sample>(FullSample).value()), FullSample);
}

TEST(Records, TolerateWhatOlderServersSend) {
    const Sample sample =
        ParseRecord<Sample>(
            R"({"flag":"True","new":[],"hosts":[null,{"name":null,"port":"80"},{"Name":7,"Port":8.0}]})")
            .value();
    EXPECT_TRUE(sample.Flag);
    EXPECT_EQ(WriteRecord(sample.Hosts), R"([{"Name":"default","Port":80},{"Name":"7","Port":8}])");

    for (const char* text : {"null", "[]", R"({"Port":65536})", R"({"Port":-1})", R"({"Port":1.5})", R"({"Name":{}})"})
        EXPECT_FALSE(ParseRecord<Host>(text)) << text;
}

TEST(Records, ReadATimeThatTheClocksHereSkip) {
    const QByteArray zone = qgetenv("TZ");
    const auto setZone = [](const QByteArray& name) {
        name.isEmpty() ? qunsetenv("TZ") : qputenv("TZ", name);
        tzset();
    };
    const auto restore = qScopeGuard([&] { setZone(zone); });
    setZone("IRST-3:30IRDT,J81/0,J265/0");
    const Sample sample = ParseRecord<Sample>(R"({"When":"2021-03-22T00:30:00.5"})").value();
    EXPECT_EQ(sample.When, QDateTime({2021, 3, 22}, {1, 30, 0, 500}));
    for (const char* text : {"", "2021-03-32T00:30:00", "2021-03-22T24:30:00", "soon"})
        EXPECT_FALSE(ParseRecord<QDateTime>('"' + QString(text) + '"')) << text;
}

TEST(Records, ReadExactlyNameWhatIsWrong) {
    const std::pair<const char*, const char*> cases[] = {
        {R"({"Hosts":[{},{"Port":"80"}]})", R"("Hosts[1].Port" must be a whole number.)"},
        {R"({"flag":true})", R"("flag" is not known.)"},
        {R"({"Flag":null})", R"("Flag" must be true or false.)"},
        {"[]", "The document must be an object."},
    };
    for (const auto& [text, message] : cases)
        EXPECT_THAT([&] { FromJson<Sample>(ParseJson(text), Binding::Exact); },
                    testing::ThrowsMessage<JsonError>(testing::StrEq(message)));
}

TEST(Records, SurviveDamagedText) {
    QRandomGenerator random(7);
    for (int round = 0; round < 5000; ++round) {
        QByteArray text = FullSample;
        for (int hits = random.bounded(1, 4); hits > 0; --hits)
            text[random.bounded(text.size())] = "{}[]\",:0-e.n\\"[random.bounded(13)];
        EXPECT_NO_THROW(ParseRecord<Sample>(QString::fromUtf8(text))) << text.toStdString();
    }
}

} // namespace
} // namespace Dravelin
