#include "account/ShopCatalogPolicy.h"
#include "chat/privatechat/window/PrivateChatWindow.h"
#include "localserver/realtime/RealtimeService.h"
#include "tests/protocol/ResultSamples.h"
#include "tests/support/walk/RoomsClient.h"

namespace Dravelin {
namespace {

/// No number of a scene holds it.
constexpr qint64 LargeId = (1LL << 53) + 1;
constexpr int Friend = 900'043;

struct Place {
    const char* name;
    /// They lead to what has that id, and do something with it.
    QStringList taps;
    bool (*isDone)(RoomsClient&);
};

class LargeIdsWalk : public RoomsClient, public testing::WithParamInterface<Place> {};

TEST_P(LargeIdsWalk, AreKeptWhole) {
    Local::MessageArchive& archive = servers->Get<Local::RealtimeService>().archive;
    archive.conversations.clear();
    Local::MessageArchive::Conversation& talk = archive.Between(Friend, ServerAccount().profile.ID);
    talk.id = LargeId;
    archive.Add(talk, Friend, {.ClientMessageId = "1", .Payload = "سلام"});
    ServerAccount().Grant(CustomizationGroup::Frame, 5);
    ServerAccount().items.last().id = LargeId;
    const auto answer = [](const Json& json) { return Local::Fault::Answer(Local::Response::FromJson(json)); };
    Https().SetFault("games/mine", answer({{"code", "Ok"}, {"data", ToJson(Results::SampleHistory(1, LargeId))}}));
    Https().SetFault("Social/PendingRequestsMore", answer({{"items",
                                                            {{{"requestId", LargeId},
                                                              {"requesterId", Friend},
                                                              {"requesterDisplayName", ""},
                                                              {"requesterAvatar", "1"},
                                                              {"sentAt", "2026-01-02T20:00:00Z"}}}},
                                                           {"hasMore", false},
                                                           {"nextLastId", nullptr},
                                                           {"nextLastCreatedAt", nullptr}}));
    Https().KeepRequests();

    LaunchToMainPage();
    for (const QString& tap : GetParam().taps) {
        Tap(tap);
        Advance(0.3);
    }
    Expect("the effect", [this] { return GetParam().isDone(*this); });
}

const Place places[] = {
    {"AConversation",
     {"quickAccess", "privateChatButton", "conversation" + QString::number(Friend)},
     [](RoomsClient& client) { return client.Find<PrivateChat::PrivateChatWindow>()->canSend; }},
    {"AFriendRequest",
     {"friends", "پذیرش"},
     [](RoomsClient& client) { return !client.Https().Requests("Social/RespondFriendRequest").isEmpty(); }},
    {"AnOwnItem",
     {"profile", "ownCard", "آیتم‌ها", "collectionFilters", "قاب", "فعال کردن"},
     [](RoomsClient& client) { return client.ServerAccount().items.last().isActive; }},
    {"APastGame",
     {"profile", "history", "ownResults", "بازی دوستانه · بازیکن"},
     [](RoomsClient& client) { return client.Https().Requests("games").size() > 1; }},
};
INSTANTIATE_TEST_SUITE_P(Of, LargeIdsWalk, testing::ValuesIn(places),
                         [](const auto& info) { return std::string(info.param.name); });

} // namespace
} // namespace Dravelin
