/*
 * Checks the clan client against scripted backend answers, covering the requests it sends, the
 * replies it accepts and the input it refuses before sending. The fixture holds one backend and a
 * client built on it; the read helpers script an answer, then await the matching call. Free
 * functions build JSON that is valid by default, so a test can break one detail at a time. Some
 * refusals depend on what was asked, so the same page can pass under one sort order or cursor and
 * fail under another.
 */
#include "clans/client/ClanClient.h"
#include "tests/support/ScriptedBackend.h"
#include "tests/support/core/CoreTest.h"

namespace Dravelin::Clans {
namespace {

class ClanContract : public CoreTest {
public:
    // The answer has to be scripted before the call that consumes it. The clan is fixed at 3, the
    // ClanId that Member writes.
    auto ReadMembers(const QString& answer, ClanMemberSort sort = ClanMemberSort::Role,
                     std::optional<QString> after = {}) {
        service->Answer(answer);
        return Await(client.Members(3, sort, after));
    }
    auto ReadPage(ClanSection section, const QString& answer, const ClanPageQuery& query = {}) {
        service->Answer(answer);
        return Await(client.Page(3, section, query));
    }

    // Must stay declared before the client: members are initialised in declaration order, and the
    // client's initialiser reads this pointer.
    std::shared_ptr<ScriptedBackend> service = std::make_shared<ScriptedBackend>();
    ClanClient client{{service, "to&ken"}};
};

// UserId is the id plus 100, so Member(5, 0) is user 105 and the two ids can't be mistaken for
// each other.
QString Member(int id, int rank, const QString& title = {}) {
    return QString(R"({"Id":%1,"ClanId":3,"UserId":%2,"UserType":%3,"JoinedRequested":1,"DisplayName":"x",)"
                   R"("Avatar":null,"ResponsibilityTitle":"%4","RoomCreated":0,"CanCreateRoom":false})")
        .arg(id)
        .arg(id + 100)
        .arg(rank)
        .arg(title);
}

/// `rights`: to edit, transfer and assign.
QString MembersPage(const QStringList& members, const QString& viewer = "null", std::array<bool, 3> rights = {},
                    const QString& end = R"("HasMore":false)") {
    const auto flag = [](bool value) { return value ? "true" : "false"; };
    // The closing fields go in as raw JSON, which lets a caller pair HasMore and NextCursor in
    // ways that contradict each other.
    return QString(R"({"Revision":1,"VipAssignmentEnabled":true,"CanEditResponsibilities":%1,"CanTransferTreasury":%2,)"
                   R"("CanAssignVip":%3,"ViewerMembership":%4,"Items":[%5],%6})")
        .arg(flag(rights[0]), flag(rights[1]), flag(rights[2]), viewer, members.join(','), end);
}

TEST_F(ClanContract, EveryCallHasItsAddress) {
    // Drops the call's result, since only the request it left behind is compared.
    const auto asked = [&](auto task) {
        Await(std::move(task));
        return service->LastRequest();
    };
    const QString page = "clan-achievements/3/";
    EXPECT_EQ(asked(client.Members(3, ClanMemberSort::Legacy, "a b")),
              "clans/3/members?sort=legacy&count=32&cursor=a%20b");
    EXPECT_EQ(asked(client.Page(3, ClanSection::Achievements, {.LastId = 8})), page + "catalog");
    EXPECT_EQ(asked(client.Page(3, ClanSection::Quotas, {.AvailableOnly = true})),
              page + "quotas?count=30&lastId=-1&availableOnly=true");
    EXPECT_EQ(asked(client.Page(3, ClanSection::Daily, {.BeforeDate = "2026-01-02"})),
              page + "daily?count=30&beforeDate=2026-01-02");
    EXPECT_EQ(asked(client.Page(3, ClanSection::Activity,
                                {.AsOfDate = "2026-01-02", .Metric = 4, .Days = 7, .AfterValue = 9, .AfterUserId = 5})),
              page + "members?count=30&metric=4&days=7&afterValue=9&afterUserId=5&asOfDate=2026-01-02");
    EXPECT_EQ(asked(client.Badges(3)), "services/GetClanAchievements?clanId=3&lastAchievementId=-1");
    // With no rank the call removes the member; with one, as below, it becomes a POST that changes
    // the rank. The token's & must be escaped, or it would start a new parameter.
    EXPECT_EQ(asked(client.ChangeMembership(3, 5, {})),
              "services/RemoveMemberFromClan?clanId=3&userId=5&TokenUser=to%26ken");
    EXPECT_EQ(asked(client.ChangeMembership(3, 5, 2)),
              "POST services/ChangeUserType?clanId=3&userId=5&newUserType=2&TokenUser=to%26ken");
    // The title is trimmed before it is sent, and the third argument, 5, does not appear in the
    // request.
    EXPECT_EQ(asked(client.Responsibility(3, 4, 5, " داور ")),
              R"(POST clans/3/members/4/responsibility {"ResponsibilityTitle":"داور"})");

    // Emptied so that the last check proves the refused calls sent nothing. An empty cursor is
    // refused, unlike an absent one, and so is AfterValue without AfterUserId.
    service->requests.clear();
    EXPECT_TRUE(Await(client.ChangeMembership(3, 5, 0)).IsFailure());
    EXPECT_TRUE(Await(client.Members(3, ClanMemberSort::Role, "")).IsFailure());
    EXPECT_TRUE(Await(client.Page(3, ClanSection::Overview, {})).IsFailure());
    EXPECT_TRUE(Await(client.Page(3, ClanSection::Activity, {.AfterValue = 9})).IsFailure());
    EXPECT_TRUE(Await(client.Responsibility(3, 4, 5, "<b>")).IsFailure());
    EXPECT_TRUE(service->requests.isEmpty());
}

TEST_F(ClanContract, AMembersPageThatBreaksItIsRefusedWhole) {
    const auto viewer = [](int rank, int joined = 1) {
        return QString(R"({"Id":1,"UserId":9,"UserType":%1,"JoinedRequested":%2})").arg(rank).arg(joined);
    };
    const QString more = R"("HasMore":true,"NextCursor":"b")";

    // Role order puts rank 0 before rank 3, with ids rising within a rank. Ranks 3 then 0 pass
    // only under the legacy sort.
    EXPECT_EQ(ReadMembers(MembersPage({Member(5, 0), Member(2, 3), Member(4, 3)})).Value().Items.last().Id, 4);
    EXPECT_TRUE(ReadMembers(MembersPage({Member(2, 3), Member(4, 0)}), ClanMemberSort::Legacy).IsSuccess());
    EXPECT_EQ(ReadMembers(MembersPage({}, viewer(1), {true})).Value().Viewer->UserType, 1);
    // A viewer who has not joined reads as no viewer, yet the same viewer with an edit right
    // spoils the page below.
    EXPECT_FALSE(ReadMembers(MembersPage({}, viewer(0, 0))).Value().Viewer);
    EXPECT_EQ(ReadMembers(MembersPage({Member(5, 0)}, viewer(0), {true, true, true}, more)).Value().Cursor, "b");

    // Each page breaks one rule: order, duplicate id, rank range, title text, rights beyond the
    // viewer's rank, cursor and HasMore disagreeing, a missing key, trailing text or another
    // clan's member.
    for (const QString& broken :
         {MembersPage({Member(2, 3), Member(4, 0)}), MembersPage({Member(2, 3), Member(2, 3)}),
          MembersPage({Member(2, 6)}), MembersPage({Member(2, 3, "<b>")}), MembersPage({}, viewer(1), {false, true}),
          MembersPage({}, viewer(0, 0), {true}), MembersPage({}, "null", {}, more),
          MembersPage({}, "null", {}, R"("HasMore":false,"NextCursor":"b")"),
          MembersPage({}).replace("ViewerMembership", "Viewer"), MembersPage({}) + "1",
          MembersPage({Member(2, 3).replace(R"("ClanId":3)", R"("ClanId":4)")})})
        EXPECT_EQ(ReadMembers(broken).Error().Message, ClanClient::InvalidResponse) << broken.toStdString();
    // The next cursor equals the one just used, so following it would ask for the same page
    // forever.
    EXPECT_TRUE(ReadMembers(MembersPage({Member(5, 0)}, "null", {}, more), ClanMemberSort::Role, "b").IsFailure());
}

TEST_F(ClanContract, EachSectionGoesOnWhereItsLastPageEnded) {
    const auto event = [](int id, const QString& amount) {
        return QString(R"({"Id":%1,"EventType":"Spent","CreatedAtUtc":"2026-01-02T03:04:05Z","Amount":%2})")
            .arg(id)
            .arg(amount);
    };
    // Events run from the highest id down, and a null amount is allowed. After LastId 7, an event
    // with id 7 is a repeat and fails.
    const auto events = ReadPage(ClanSection::Events, '[' + event(7, "-5") + ',' + event(6, "null") + ']');
    EXPECT_EQ(events.Value().first().OptionalNumber("amount"), -5);
    EXPECT_TRUE(ReadPage(ClanSection::Events, '[' + event(6, "1") + ',' + event(7, "1") + ']').IsFailure());
    EXPECT_TRUE(ReadPage(ClanSection::Events, '[' + event(7, "1") + ']', {.LastId = 7}).IsFailure());
    // The offset names the same instant, but only the Z form is accepted.
    EXPECT_TRUE(ReadPage(ClanSection::Events, '[' + event(7, "1").replace("05Z", "05+00:00") + ']').IsFailure());

    const auto day = [](const QString& date) {
        return QString(R"([{"BusinessDate":"%1","GameCount":1,"GameSeconds":60}])").arg(date);
    };
    // A midnight time is cut from the key, while noon is refused. BeforeDate is exclusive, so the
    // same day fails.
    EXPECT_EQ(ReadPage(ClanSection::Daily, day("2026-01-02T00:00:00")).Value().first().Key, "2026-01-02");
    EXPECT_TRUE(ReadPage(ClanSection::Daily, day("2026-01-02T12:00:00")).IsFailure());
    EXPECT_TRUE(ReadPage(ClanSection::Daily, day("2026-01-02"), {.BeforeDate = "2026-01-02"}).IsFailure());

    const QString active = R"([{"UserId":5,"SortValue":9,"AsOfDate":"2026-01-02","IsCurrentMember":true}])";
    // Ties on the value continue by user id: (9, 5) follows (9, 4) but not itself. The row's date
    // must also match the one asked for.
    EXPECT_TRUE(ReadPage(ClanSection::Activity, active, {.AfterValue = 9, .AfterUserId = 4}).IsSuccess());
    EXPECT_TRUE(ReadPage(ClanSection::Activity, active, {.AfterValue = 9, .AfterUserId = 5}).IsFailure());
    EXPECT_TRUE(ReadPage(ClanSection::Activity, active, {.AsOfDate = "2026-01-01"}).IsFailure());
}

TEST_F(ClanContract, AResponsibilityIsOneLineOfPlainText) {
    // The limit of 80 applies after trimming, so these 84 characters pass.
    EXPECT_TRUE(ValidResponsibility("  " + QString(80, 'x') + "  "));
    // A zero-width non-joiner inside a Persian word and an emoji stored as a surrogate pair are
    // both valid; a joiner alone or half a pair, below, is not.
    EXPECT_TRUE(ValidResponsibility(QString::fromUtf8("می\u200cداند 🎲")));
    for (const QString& refused : {QString(81, 'x'), QString("a\nb"), QString("<b>"), QString(QChar(0x200D)),
                                   QString(QChar(0xD83C)), QString(QChar(0x2028))})
        EXPECT_FALSE(ValidResponsibility(refused)) << refused.toStdString();
}

} // namespace
} // namespace Dravelin::Clans
