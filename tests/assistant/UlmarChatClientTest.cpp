#include "assistant/UlmarChatClient.h"

#include "assistant/AssistantSettings.h"
#include "core/Setting.h"
#include "tests/assistant/ChatClientTest.h"
#include "tests/assistant/ScriptedService.h"

namespace Dravelin::Assistant {
namespace {

using testing::ElementsAre;

class UlmarChatClientTest : public ChatClientTest {
public:
    ~UlmarChatClientTest() override { ResetSettings(); }

    void Enter() {
        Setting<AssistantSettings>() = {.addresses = {service.Address()}, .allowInsecureLoopback = true};
        client = std::make_unique<UlmarChatClient>();
        Listen(*client);
        client->ConnectAsync();
        ASSERT_TRUE(service.Meet());
        service.Welcome();
        service.Say(Answer("identified", service.Hear()));
        ASSERT_TRUE(WaitToHear("welcome"));
        told.clear();
    }

    Service service{*this};
    std::unique_ptr<UlmarChatClient> client;
};

TEST_F(UlmarChatClientTest, AFrameTellsOnlySoMuch) {
    Enter();
    for (size_t count = 0; count < UlmarChatClient::MaximumQueuedCallbacks; ++count)
        client->SendMessageAsync(count % 2 ? "\a" : "");
    EXPECT_TRUE(told.isEmpty());
    for (size_t frame = 1; frame <= 8; ++frame) {
        Frames();
        EXPECT_EQ(told.size(), frame * UlmarChatClient::CallbacksPerFrame);
    }
    EXPECT_EQ(told[0], "error: لطفاً متن پیام یا یک دستور را وارد کنید.");
    EXPECT_EQ(told[1023], "error: نویسه کنترلی نامعتبر در پیام وجود دارد.");
    EXPECT_TRUE(client->IsConnected());
}

TEST_F(UlmarChatClientTest, AFloodEndsTheConnection) {
    for (const bool endsWithinIt : {false, true}) {
        Enter();
        for (size_t count = 0; count <= UlmarChatClient::MaximumQueuedCallbacks; ++count)
            client->SendMessageAsync("");
        if (endsWithinIt)
            client->DisconnectAsync();
        Frames(2);
        EXPECT_THAT(told, ElementsAre("error: صف دریافت پیام پر شد و اتصال بسته شد؛ دوباره متصل شوید.",
                                      endsWithinIt ? "disconnected: اتصال پایان یافت."
                                                   : "disconnected: اتصال توسط کلاینت قطع شد."));
        EXPECT_FALSE(client->IsConnected());
    }
}

TEST_F(UlmarChatClientTest, WhoeverHearsTheClientMayDeleteIt) {
    Enter();
    QObject::connect(client.get(), &ChatClient::Error, [this] { client.reset(); });
    client->SendMessageAsync("");
    client->SendMessageAsync("");
    Frames(2);
    EXPECT_EQ(told.size(), 1);
}

} // namespace
} // namespace Dravelin::Assistant
