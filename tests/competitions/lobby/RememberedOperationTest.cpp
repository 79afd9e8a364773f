#include "competitions/lobby/MoneyOperations.h"
#include "competitions/official/OfficialCompetitionClient.h"
#include "tests/support/SceneTest.h"

namespace Dravelin::Competitions {
namespace {

constexpr auto Area = "test.";
constexpr int Server = 3;
constexpr int User = 7;

class RememberedOperationTest : public SceneTest {
public:
    template <class Record>
    bool CanRead(const Json& stored) {
        Preferences::Device().Set(OperationKey(Area, Server, User), QString::fromUtf8(WriteJson(stored)),
                                  Preferences::Enciphered);
        RememberedOperation<Record> operation(Area);
        operation.Bind(Server, User);
        EXPECT_TRUE(operation.Exists());
        return !operation.IsUnreadable();
    }

    const PendingMoney edit{.RequestId = QUuid::createUuid(),
                            .PreparationId = QUuid::createUuid(),
                            .RoomId = QUuid::createUuid(),
                            .Operation = PendingMoney::EditCommit,
                            .Body = {{"quoteId", 1}}};
};

TEST_F(RememberedOperationTest, WaitsForItsAccountOnItsServer) {
    RememberedOperation<PendingMoney> operation(Area);
    EXPECT_THROW(operation.Remember(edit), std::runtime_error) << "Nobody is signed in.";
    operation.Bind(Server, User);
    operation.Remember(edit);
    Restart();
    for (const auto& [server, user] : {std::pair(Server, User + 1), {Server + 1, User}}) {
        operation.Bind(server, user);
        EXPECT_FALSE(operation.Exists());
    }
    operation.Bind(Server, User);
    ASSERT_TRUE(operation.Is(edit.RequestId));
    EXPECT_EQ(operation.Get()->Body, edit.Body);

    PendingMoney newer = edit;
    newer.RequestId = QUuid::createUuid();
    operation.Remember(newer);
    operation.Forget(edit.RequestId);
    EXPECT_TRUE(operation.Is(newer.RequestId)) << "A late reply is about the one before.";
    operation.Forget(newer.RequestId);
    operation.Bind(Server, User);
    EXPECT_FALSE(operation.Exists());
}

TEST_F(RememberedOperationTest, OutlivesAnUpdate) {
    Preferences::Device().Set(
        "test.4125548F0CBFF3F67A2C9B354117C9CC663DBAAF34725D59B64F5059238BA518",
        QString(R"({"RequestId":"11111111-1111-1111-1111-111111111111",)"
                R"("PreparationId":"22222222-2222-2222-2222-222222222222",)"
                R"("RoomId":"00000000-0000-0000-0000-000000000000","Operation":"create","Body":null})"),
        Preferences::Enciphered);
    RememberedOperation<PendingMoney> operation(Area);
    operation.Bind(Server, User);
    EXPECT_TRUE(operation.Get());
}

TEST_F(RememberedOperationTest, IsUnreadableWhenAnythingIsWrongWithIt) {
    const Json good = ToJson(edit);
    EXPECT_TRUE(CanRead<PendingMoney>(good));
    const Json null = ToJson(QUuid());
    for (const auto& [member, value] : {std::pair<const char*, Json>{"RequestId", null},
                                        {"PreparationId", null},
                                        {"RoomId", null},
                                        {"Operation", "prepare"},
                                        {"Body", nullptr},
                                        {"Body", {{"a", std::string(24'000, 'a')}}},
                                        {"Extra", 1}}) {
        Json broken = good;
        broken[member] = value;
        EXPECT_FALSE(CanRead<PendingMoney>(broken)) << member;
        broken = good;
        if (broken.erase(member))
            EXPECT_FALSE(CanRead<PendingMoney>(broken)) << member;
    }

    const Json creation = ToJson(PendingCreation{.RequestId = QUuid::createUuid(),
                                                 .ServerId = Server,
                                                 .UserId = User,
                                                 .CompetitionId = 1,
                                                 .Definition = {.PasswordHash = Hash({})}});
    EXPECT_TRUE(CanRead<PendingCreation>(creation));
    for (const auto& [member, value] : {std::pair<const char*, Json>{"UserId", User + 1},
                                        {"ServerId", Server + 1},
                                        {"CompetitionId", 0},
                                        {"Definition", ToJson(LobbyDefinition())}}) {
        Json broken = creation;
        broken[member] = value;
        EXPECT_FALSE(CanRead<PendingCreation>(broken)) << member;
    }
}

} // namespace
} // namespace Dravelin::Competitions
