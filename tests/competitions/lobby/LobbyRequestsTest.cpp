#include "competitions/lobby/PublicLobbyBridge.h"
#include "localserver/competitions/CompetitionDesk.h"
#include "localserver/rooms/GameServers.h"
#include "localserver/rooms/Lobby.h"
#include "tests/support/walk/RoomsClient.h"

namespace Dravelin::Competitions {
namespace {

using Fault = Local::CompetitionDesk::Fault;
using Replies = QList<Completion<LobbyReply>>;

class LobbyRequestsTest : public RoomsClient {
public:
    void Enter() {
        LaunchToRoomList();
        Expect("what the lobby offers", [] { return Bridge().ServerId > 0; });
    }

    static PublicLobbyBridge& Bridge() { return *PublicLobbyBridge::Active; }
    Local::CompetitionDesk& Desk() { return servers->Get<Local::CompetitionDesk>(); }

    Completion<LobbyReply> Send(const QUuid& id = QUuid::createUuid()) {
        return Share(Bridge().Client.Send("cards", {{"page", 1}}, {}, id));
    }
    /// The reply's code or the failure's; empty while the request waits.
    static QString Outcome(const Completion<LobbyReply>& reply) {
        if (!reply.IsDone())
            return {};
        try {
            return reply.Result().Code;
        } catch (const std::exception& failure) {
            return PublicPrizeDraft::CodeOf(failure);
        }
    }
    void Tell(const LobbyReply& reply) {
        Games().LobbyServer().Broadcast(Message::Create(MessageType::PublicLobbyReply, LobbyWire::Encode(reply)));
        driver.Settle();
        Frames();
    }
};

TEST_F(LobbyRequestsTest, EightMayWaitEachForItsTime) {
    Enter();
    Desk().SetFault("cards", Fault::Dropped(), 8);
    const QUuid id = QUuid::createUuid();
    Replies waiting{Send(id)};
    EXPECT_EQ(Outcome(Send(id)), "Busy");
    while (waiting.size() < 8)
        waiting.append(Send());
    EXPECT_EQ(Outcome(Send()), "Busy");
    driver.Settle();
    EXPECT_EQ(Desk().CountOf("cards"), 8);

    Advance(PublicLobbyClient::AnswerSeconds - 1, 0.1);
    EXPECT_EQ(Outcome(waiting.first()), "");
    Advance(1.5, 0.1);
    for (const auto& reply : std::as_const(waiting))
        EXPECT_EQ(Outcome(reply), "Pending");
    const auto repeated = Send(id);
    Expect("the answer to the same request", [&] { return repeated.IsDone(); });
    EXPECT_EQ(Outcome(repeated), "Ok");
}

TEST_F(LobbyRequestsTest, OnlyTheReplyToARequestEndsIt) {
    Enter();
    Desk().SetFault("cards", Fault::Dropped());
    const QUuid id = QUuid::createUuid();
    const auto reply = Send(id);
    const LobbyReply fitting{.Version = 1, .RequestId = id, .Operation = "cards", .Code = "Ok", .Data = Json::object()};
    LobbyReply other = fitting;
    other.Operation = "Cards";
    Tell(other);
    other = fitting;
    other.Version = 2;
    Tell(other);
    other = fitting;
    other.RequestId = QUuid::createUuid();
    Tell(other);
    Games().LobbyServer().Broadcast(Message::Create(MessageType::PublicLobbyReply, QString("?")));
    driver.Settle();
    EXPECT_EQ(Outcome(reply), "");

    Tell(fitting);
    other = fitting;
    other.Code = "Refused";
    Tell(other);
    EXPECT_EQ(Outcome(reply), "Ok");
}

TEST(LobbyReplies, SayYesOnlyWithACodeForItAndData) {
    const Json data{{"a", 1}};
    for (const auto& [code, content, failure] : {std::tuple<const char*, Json, const char*>{"Ok", data, ""},
                                                 {"Created", data, ""},
                                                 {"Created", {}, "Created"},
                                                 {"Pending", data, "Pending"},
                                                 {"Unavailable", data, "Unavailable"},
                                                 {"StateConflict", data, "StateConflict"},
                                                 {"", {}, "InvalidResponse"}}) {
        QString problem;
        try {
            EXPECT_EQ(PublicLobbyClient::Require({.Code = code, .Data = content}), data);
        } catch (const std::exception& error) {
            problem = error.what();
        }
        EXPECT_EQ(problem, failure);
    }
}

TEST_F(LobbyRequestsTest, ACutLinkEndsThemAndAsksAnewWhatTheLobbyOffers) {
    Enter();
    Desk().SetFault("cards", Fault::Late());
    const auto reply = Send();
    driver.Settle();
    Games().LobbyServer().CutAll();
    ASSERT_TRUE(WaitFor([&] { return reply.IsDone(); }));
    EXPECT_EQ(Outcome(reply), "Pending");
    EXPECT_FALSE(Bridge().isPublicEnabled);
    EXPECT_EQ(Outcome(Send()), "NotConnected");

    Desk().capabilities["maxPlayers"] = 10;
    Expect("the next connection", [] { return Bridge().isPublicEnabled; });
    EXPECT_EQ(Bridge().MaximumPlayers, 10);
    EXPECT_EQ(Desk().CountOf("capabilities"), 2);
}

TEST_F(LobbyRequestsTest, WhatTheLobbyOffersIsReadWithCare) {
    struct Offer {
        Json change;
        bool isPublic = true, starts = true, isOfficial = true, hasNewChairs = true;
        int players = 16;
    };
    const Json known = Desk().capabilities;
    Enter();
    for (const Offer& offer : {Offer{.change = {{"maxPlayers", 20}}},
                               {.change = {{"maxPlayers", nullptr}, {"chairCatalogVersion", 1}}, .hasNewChairs = false},
                               {.change = {{"chairCatalogVersion", "2.1"}}, .hasNewChairs = false},
                               {.change = {{"publicEndVersion", 2}}, .starts = false},
                               {.change = {{"officialContractVersion", nullptr}}, .isOfficial = false},
                               {.change = {{"enabled", nullptr}}, .isPublic = false, .starts = false}}) {
        Desk().capabilities = known;
        Desk().capabilities.update(offer.change);
        Games().LobbyServer().CutAll();
        Expect("the end of the link", [] { return Bridge().ServerId == 0; });
        Expect("the offer", [] { return Bridge().ServerId > 0; });
        const std::string name = offer.change.dump();
        EXPECT_EQ(Bridge().isPublicEnabled, offer.isPublic) << name;
        EXPECT_EQ(Bridge().isStartEnabled, offer.starts) << name;
        EXPECT_EQ(Bridge().isOfficialEnabled, offer.isOfficial) << name;
        EXPECT_EQ(Bridge().SupportsNewChairs(), offer.hasNewChairs) << name;
        EXPECT_EQ(Bridge().MaximumPlayers, offer.players) << name;
    }

    Desk().capabilities["serverId"] = "1";
    Games().LobbyServer().CutAll();
    Expect("the end of the link", [] { return Bridge().ServerId == 0; });
    const int asked = Desk().CountOf("capabilities");
    Expect("the question", [&] { return Desk().CountOf("capabilities") > asked; });
    Desk().capabilities = known;
    Advance(29, 0.1);
    EXPECT_EQ(Desk().CountOf("capabilities"), asked + 1);
    Expect("the next question", [] { return Bridge().isPublicEnabled; });
}

} // namespace
} // namespace Dravelin::Competitions
