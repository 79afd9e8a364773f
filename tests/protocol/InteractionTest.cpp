/*
 * Puts the interaction and room management records through their codec, mostly by damage. A sound
 * record is turned into JSON, one member is changed or removed, and the result is sealed as Base64
 * and decoded, which must either succeed or throw a JsonError naming the problem. Accepted changes
 * stand beside refused ones, so each table marks both sides of a rule. Other tests cover the raw
 * envelope, round trips, exact output and the counting of characters as a reader sees them.
 */
#include "protocol/interaction/InteractionRoomSettingsSnapshot.h"
#include "protocol/management/RoomManagement.h"
#include "protocol/management/TextElements.h"
#include "protocol/messages/WireJson.h"
#include "tests/protocol/InteractionSamples.h"
#include "tests/support/core/CoreTest.h"

namespace Dravelin::NewScenariosClient {
namespace {

using testing::HasSubstr;
using testing::ThrowsMessage;

// Seals bytes without checking them, so a test can send JSON that the encoder would never write.
QString Sealed(const QByteArray& json) {
    return QString::fromLatin1(json.toBase64());
}

/// Removes the member instead of changing it.
const Json Gone(Json::value_t::discarded);

/// What is wrong with a sound document once this member has changed, or nothing.
struct Change {
    // A JSON pointer such as /Scenario/Id; numbers in it are list positions.
    const char* path;
    Json value;
    // Part of the expected error text. Empty means the changed document must still decode.
    const char* problem;
};

template <class Record>
void ExpectProblems(const Record& sound, std::initializer_list<Change> changes) {
    // Each change starts from a fresh copy of the record, so rows don't add up and their order is
    // free.
    for (const auto& [path, value, problem] : changes) {
        Json document = ToJson(sound);
        // Assigning through a pointer also creates members that are not there yet, which is how
        // unknown and optional members get in.
        const Json::json_pointer place(path);
        if (!value.is_discarded())
            document[place] = value;
        else
            document[place.parent_pointer()].erase(place.back());
        const QString encoded = Sealed(WriteJson(document));
        // Kept as a callable because the matcher has to run it and catch the exception itself.
        const auto decode = [&] {
            InteractionCodec::Decode<Record>(encoded, InteractionCodec::MaximumProjectionBytes);
        };
        // An empty text is contained in any message, so matching on it would prove nothing; it
        // selects the opposite expectation instead.
        if (*problem)
            EXPECT_THAT(decode, ThrowsMessage<JsonError>(HasSubstr(problem))) << path;
        else
            EXPECT_NO_THROW(decode()) << path;
    }
}

TEST(InteractionCodec, TakesOnlyOneWholeObjectOfBoundedSize) {
    const auto decode = [](const QString& encoded) { return InteractionCodec::DecodeObject(encoded, 16); };
    // Exactly 16 bytes of JSON, the limit given above; one more digit, as in the refused list,
    // makes 17. The limit applies to the JSON, not to its longer Base64 form.
    EXPECT_EQ(decode(Sealed(R"({"a":"12345678"})")), Json({{"a", "12345678"}}));
    // Names that differ only in case clash within one object, but not across nested ones as here.
    // The closing line break is allowed as well.
    EXPECT_EQ(decode(Sealed("{\"a\":{\"A\":1}}\n")), Json({{"a", {{"A", 1}}}}));
    for (const QByteArray json :
         {R"({"a":"123456789"})", R"({"a":1,"A":2})", "{}{}", "{}/**/", "[]", "", "{\"a\":\"\xff\"}"})
        EXPECT_THROW(decode(Sealed(json)), JsonError) << json.data();
    // The Base64 is read strictly: blanks, line breaks, missing padding and foreign characters are
    // refused, not skipped.
    for (const char* encoded : {"e30 =", "e30=\n", "e3", "e30*", "ھ30="})
        EXPECT_THROW(decode(encoded), JsonError) << encoded;
    // As long as the limit allows, so it is the unclosed nesting that fails and not the size.
    EXPECT_THROW(InteractionCodec::DecodeObject(Sealed(QByteArray(100, '[')), 100), JsonError);
    // Four letters of two bytes each and two quotes make at least 10 bytes, so encoding keeps to
    // the limit too.
    EXPECT_THROW(InteractionCodec::Encode(QString("سلام"), 9), JsonError);
}

TEST(InteractionCodec, GivesBackAStateAsItWasSent) {
    // Scenario 18 instead of the default 8, because a state of scenario 8 may not carry microphone
    // indicators.
    InteractionProjection state = SampleState(18);
    state.PublicState.Details = {{"Midday", {{"Origin", 3}}}};
    state.PublicState.Ui = InteractionDayUi{.VotersByTarget = {{3, {1, 2}}}, .VoteStatus = {{3, VoteOutcome::Exit}}};
    state.Private->Domain.Actions = Json::array({{{"Ability", "heal"}}});
    state.Private->Domain.Controls = InteractionControls{.Id = 1, .Revision = 1, .Commands = {"control.skip"}};
    // HasMore needs BeforeId beside it; without one the page is refused.
    state.Journal =
        InteractionJournalPage{.AudienceKey = "all", .Entries = {{.Id = 1}}, .BeforeId = 1, .HasMore = true};
    state.Inquiry = InteractionInquiry{.Id = 1, .Counts = QMap<QString, int>{{"شهروندان", 3}}};
    // Must be set for the result below to be accepted: a game that goes on may not have one.
    state.PublicState.Finished = true;
    state.Result = InteractionGameResult{.Winner = "City", .Winners = {1}, .PageCount = 1};
    // Bit n stands for seat n: 5 shows seats 0 and 2, and 4 opens seat 2. Open seats must be among
    // the visible ones.
    state.MicrophoneIndicators = InteractionMicrophoneIndicators{.VisibleMask = 5, .OpenMask = 4};
    const InteractionProjection back = InteractionCodec::DecodeProjection(Encoded(state));
    // Compared as written text, so a member lost or altered on the way shows up wherever it sits
    // in the record.
    EXPECT_EQ(WriteRecord(back), WriteRecord(state));
    EXPECT_TRUE(back.MicrophoneIndicators->MayDisplay(2));
    EXPECT_FALSE(back.MicrophoneIndicators->MayDisplay(1));
    // Seats end at 15, so 16 must give false and not reach past the mask.
    EXPECT_FALSE(back.MicrophoneIndicators->MayDisplay(16));
}

TEST(InteractionCodec, RefusesAnImpossibleState) {
    // 2 opens seat 1, while 5 shows only seats 0 and 2.
    const Json masks{{"VisibleMask", 5}, {"OpenMask", 2}};
    const Json notice{{"Id", 1}, {"Category", ""}, {"Header", ""}, {"Body", ""}, {"DurationMs", 60'000}};
    // Takes the object by value, so the shared notice stays as it is for the next row.
    const auto with = [](Json object, const char* name, const Json& value) {
        object[name] = value;
        return object;
    };
    // Several rows mark limits that are easy to tighten by mistake. A Revision of 0 passes but a
    // missing one does not; DisplayName may be null but Key may not; Defenders may repeat a seat
    // but not exceed 16 entries. Offer ids are compared with case, so "Player" can stand beside
    // "player". Unknown members and unknown event kinds are passed over, while unknown texts in
    // TimerMode, VoteStatus or Commands are refused.
    ExpectProblems(
        SampleState(),
        {
            {"/Version", 2, "range"},
            {"/Version", "1", "whole number"},
            {"/GameInstanceId", QUuid().toString(QUuid::WithoutBraces), "empty"},
            {"/Sequence", 0, "range"},
            {"/Revision", 0, ""},
            {"/Revision", Gone, "missing"},
            {"/Scenario/Id", 7, "range"},
            {"/Scenario/Key", nullptr, "null"},
            {"/Scenario/DisplayName", nullptr, ""},
            {"/PublicState", nullptr, "null"},
            {"/PublicState/Players", Gone, ""},
            {"/PublicState/Players", nullptr, "must be a list"},
            {"/PublicState/Players/0/Seat", 3, "two entries"},
            {"/PublicState/Players/0/Seat", 16, "range"},
            {"/PublicState/Players/0", nullptr, "object"},
            {"/PublicState/RemainingMs", -1, "range"},
            {"/PublicState/Microphones", {17}, ""},
            {"/PublicState/Defenders", {3, 3}, ""},
            {"/PublicState/Defenders", {16}, "range"},
            {"/PublicState/Defenders", std::vector(17, 1), "too long"},
            {"/PublicState/TimerMode", "Running", "known texts"},
            {"/PublicState/Votes", {{"x", 1}}, "name"},
            {"/PublicState/Ui", {{"Threshold", 257}}, "range"},
            {"/PublicState/Ui", {{"OrderId", std::string(129, 'a')}}, "too long"},
            {"/PublicState/Ui", {{"VoteStatus", {{"3", "Exit"}}}}, "known texts"},
            {"/PublicState/Ui", {{"VotersByTarget", {{"3", std::vector(17, 1)}}}}, "too long"},
            {"/PublicState/Ui", {{"DangChoices", {{"16", 1}}}}, "range"},
            {"/Private/Domain", nullptr, "null"},
            {"/Private/Domain/Offers/0/Id", "player", "two entries"},
            {"/Private/Domain/Offers/0/Id", "Player", ""},
            {"/Private/Domain/Controls", {{"Id", 1}, {"Revision", 1}, {"Commands", {"control.kick"}}}, "known texts"},
            {"/Private/Domain/Controls", {{"Id", 0}, {"Revision", 1}}, "range"},
            {"/MicrophoneIndicators", masks, "opens what is hidden"},
            {"/MicrophoneIndicators", Json::object(), "scenario does not know"},
            {"/Event", {{"Kind", "Unheard"}, {"Recipients", nullptr}}, ""},
            {"/Notice", notice, ""},
            {"/Notice", with(notice, "DurationMs", 60'001), "range"},
            {"/Notice", with(notice, "Header", nullptr), "null"},
            {"/OneShot", {{"Id", 1}, {"SoundEffect", 1}}, "range"},
            {"/Presentation", {{"Voices", nullptr}}, "must be a list"},
            {"/PresentationSequence", {{{"StartsAtMs", 5}}}, "missing"},
            {"/Journal", {{"AudienceKey", ""}}, "empty"},
            {"/Journal", {{"AudienceKey", "a"}, {"HasMore", true}}, "what comes before"},
            {"/Result", {{"PageCount", 1}}, "goes on"},
            {"/Unknown", 1, ""},
        });
}

TEST(InteractionCodec, RefusesAnOfferThatNobodyCouldAnswer) {
    // Left out, differentFrom becomes a JSON null: the field depends on no other.
    const auto field = [](const char* id, const char* kind, const Json& differentFrom = {}) {
        return Json{{"Id", id}, {"Kind", kind}, {"DifferentFromField", differentFrom}};
    };
    // Json::array is named outright so that a form of one field is still a list.
    const auto form = [](const auto&... fields) { return Json::array({fields...}); };
    // The sample asks for at least 1 selection, so a maximum of 0 contradicts it, and 2 is over
    // the bound. A field may differ only from another field present in the form: Origin may name
    // Target, but Target may name neither itself nor an absent Origin. The field's id also fixes
    // its kind, so a Choice of kind player is refused.
    ExpectProblems(SampleOffer("a", OfferMode::Form),
                   {
                       {"/MaximumSelections", 2, "range"},
                       {"/MaximumSelections", 0, "more selections"},
                       {"/Trigger", Gone, "missing"},
                       {"/Layout", nullptr, "null"},
                       {"/Lifetime", Gone, ""},
                       {"/ImageLayers", std::vector(9, 1), "too long"},
                       {"/ImageLayers", {-1}, "range"},
                       {"/Options", {{{"Id", std::string(65, 'a')}}}, "too long"},
                       {"/Options", {{{"Id", "a"}}, {{"Id", "A"}}}, ""},
                       {"/Fields", form(field("Target", "player"), field("Origin", "player", "Target")), ""},
                       {"/Fields", form(field("Choice", "player")), "wrong kind"},
                       {"/Fields", form(field("Target", "player", "Target")), "depends on no other"},
                       {"/Fields", form(field("Target", "player", "Origin")), "depends on no other"},
                       {"/Fields", form(field("Target", "player"), field("Target", "player")), "two entries"},
                   });
}

TEST(InteractionCodec, WritesEveryMemberOfAReplyInOrder) {
    const InteractionReply reply{.GameInstanceId = SampleGame, .CommandId = SampleGame, .OfferId = "a", .Target = 3};
    // Compares the whole text, which pins names, order and defaults. Members without a value are
    // written as null and not left out.
    EXPECT_EQ(WriteRecord(reply),
              R"({"Version":1,"GameInstanceId":"00000001-0002-0003-0405-060708090a0b",)"
              R"("CommandId":"00000001-0002-0003-0405-060708090a0b","OfferId":"a","OfferRevision":1,"WindowId":1,)"
              R"("Target":3,"Origin":null,"Choice":null})");
    ExpectProblems(reply, {{"/Target", 16, "range"}, {"/Choice", std::string(65, 'a'), "too long"}});
    ExpectProblems(InteractionReceipt{.CommandId = SampleGame, .Code = "Accepted"},
                   {{"/Accepted", nullptr, "null"}, {"/Code", "", "empty"}});
}

TEST(InteractionCodec, RefusesCapabilitiesThatContradictThemselves) {
    const auto entries = [](std::initializer_list<int> ids) {
        Json list = Json::array();
        for (const int id : ids)
            list.push_back({{"ScenarioId", id}});
        return list;
    };
    // One entry for each scenario from 0 up. They share DisplayIndex 0, so equal indexes are
    // allowed.
    Json order = Json::array();
    for (int id = 0; id <= GameMode::LastNewer; ++id)
        order.push_back({{"ScenarioId", id}, {"DisplayIndex", 0}});
    Json shortOrder = order;
    // Position equals scenario id here, so this takes out scenario 3 alone.
    shortOrder.erase(3);

    // An order must cover the scenarios completely or be empty; one with a gap is refused.
    const InteractionCapabilityResponse general{.Accepted = true, .Features = {Feature::DisplayOrder.toString()}};
    ExpectProblems(general, {
                                {"/Features", Gone, "missing"},
                                {"/Scenarios", entries({8, 18}), ""},
                                {"/Scenarios", entries({8, 8}), "two entries"},
                                {"/Scenarios", entries({7}), "does not belong"},
                                {"/Scenarios", {{{"ScenarioId", 8}, {"PlayerCounts", {17}}}}, "range"},
                                {"/Scenarios", {{{"ScenarioId", 8}, {"DisplayIndex", -1}}}, "range"},
                                {"/ScenarioDisplayOrder", order, ""},
                                {"/ScenarioDisplayOrder", shortOrder, "display order"},
                                {"/ScenarioDisplayOrder", Json::array(), ""},
                            });
    // This record is unsound before any change: it has an order of one default entry and announces
    // no feature. The row sets Error only because a decode needs a row to run.
    ExpectProblems(InteractionCapabilityResponse{.ScenarioDisplayOrder = {{}}}, {{"/Error", "", "display order"}});

    // A settings-only answer speaks for the one classic scenario that was asked for. It must
    // announce PilotSettings, and listing scenario 4 when 3 was requested is refused.
    const InteractionCapabilityResponse settings{
        .RequestedScenarioId = 3, .SettingsOnly = true, .Features = {Feature::PilotSettings.toString()}};
    ExpectProblems(settings, {
                                 {"/Scenarios", entries({3}), ""},
                                 {"/Scenarios", entries({4}), "does not belong"},
                                 {"/Features", Json::array(), "no classic scenario"},
                                 {"/RequestedScenarioId", 8, "no classic scenario"},
                             });
}

// Room settings are stricter than the game state: a member the reader doesn't know is an error
// here, and so is a missing one.
TEST(RoomSettings, AreReadStrictly) {
    const InteractionRoomSettingsSnapshot snapshot{
        .ScenarioId = 9, .Numbers = {{"timing.talkMs", 30'000}}, .Rules = {{"self-heal", true}}};
    EXPECT_EQ(InteractionRoomSettingsSnapshot::Decode(snapshot.Encode()), snapshot);

    Json full = ToJson(InteractionRoomSettingsSnapshot());
    // 128 entries are still accepted. The single rule added afterwards makes 129, so numbers and
    // rules count towards one limit.
    for (int index = 0; index < 128; ++index)
        full["Numbers"]["n" + std::to_string(index)] = 1;
    EXPECT_NO_THROW(InteractionRoomSettingsSnapshot::Decode(Sealed(WriteJson(full))));
    full["Rules"]["r"] = true;

    const auto with = [](const char* name, const Json& value) {
        Json changed = ToJson(InteractionRoomSettingsSnapshot());
        changed[name] = value;
        return changed;
    };
    // Values must have the exact type: 1.0 is no whole number and 1 is no truth value. Names may
    // contain dots and hyphens, as the snapshot above shows, but no underscore, and 97 characters
    // are too many.
    for (const Json& broken :
         {full, with("More", 1), with("Version", 2), with("Version", "1"), with("ScenarioId", 19),
          with("Rules", nullptr), with("Numbers", {{"a", 1.0}}), with("Numbers", {{"a", 5'000'000'000}}),
          with("Numbers", {{"a_b", 1}}), with("Numbers", {{std::string(97, 'a'), 1}}), with("Rules", {{"a", 1}}),
          Json{{"Version", 1}}})
        EXPECT_THROW(InteractionRoomSettingsSnapshot::Decode(Sealed(WriteJson(broken))), JsonError) << broken;
}

TEST(RoomManagement, RefusesAnImpossibleState) {
    using namespace RoomManagement;
    // Merges the given members over a valid game, so a row names only what differs. The total is
    // 10 ms, which makes 10 remaining acceptable and 11 too much.
    const auto game = [](const Json& change) {
        Json state = ToJson(RoomManagementGameState{.GameId = SampleGame, .TotalMs = 10});
        state.update(change);
        return state;
    };
    const auto limits = [](int one, int other) { return Json{{"Limits", {{{"Seat", one}}, {{"Seat", other}}}}}; };
    // One letter with two marks is three code units but a single element. 72 of them are 216 units
    // and still fit, so the limit on the pinned message counts elements.
    const auto text = [](int elements) { return QString("بَّ").repeated(elements).toStdString(); };
    const Json notice{{"Id", GuidText(SampleGame)}, {"Text", ""}};
    // The last row creates a notice holding nothing but RemainingMs, so it fails for what it lacks
    // and not for the 3001.
    ExpectProblems(RoomManagementState{.Sequence = 1},
                   {
                       {"/Kind", Gone, ""},
                       {"/Kind", "lobby", "known texts"},
                       {"/Rooms", nullptr, "must be a list"},
                       {"/Rooms", {{{"RoomNameId", 3}}}, "missing"},
                       {"/PinnedMessage", text(72), ""},
                       {"/PinnedMessage", text(73), "too long"},
                       {"/ChairIndices", {3, 3}, ""},
                       {"/ChairIndices", nullptr, ""},
                       {"/Game", game({{"WindowId", nullptr}, {"RemainingMs", 10}}), ""},
                       {"/Game", game({{"WindowId", 0}}), "range"},
                       {"/Game", game({{"RemainingMs", 11}}), "more time"},
                       {"/Game", game(limits(4, 5)), ""},
                       {"/Game", game(limits(4, 4)), "two entries"},
                       {"/Game", game(limits(4, 16)), "range"},
                       {"/Notice", notice, ""},
                       {"/Notice/RemainingMs", 3001, "missing"},
                   });
    // Repeated chairs pass in the table above; they are refused once the state announces a lobby
    // controls version.
    ExpectProblems(RoomManagementState{.Sequence = 1, .LobbyControlsVersion = 1},
                   {{"/ChairIndices", {3}, ""}, {"/ChairIndices", {3, 3}, "lobby controls"}});
}

TEST(TextElements, AreWhatAReaderCounts) {
    EXPECT_EQ(CountTextElements(u""), 0);
    // Two letters carry a mark each and add nothing for it: four letters, a space and an emoji
    // make 6.
    EXPECT_EQ(CountTextElements(u"سَلّام 😀"), 6);
    // The zero-width non-joiner counts by itself: five letters and the joiner make 6. A splitter
    // that attaches it to the letter before would give 5.
    EXPECT_EQ(CountTextElements(u"می\u200cروم"), 6);
    // A mark with no letter before it still counts as one.
    EXPECT_EQ(CountTextElements(u"\u064e"), 1);
}

} // namespace
} // namespace Dravelin::NewScenariosClient
