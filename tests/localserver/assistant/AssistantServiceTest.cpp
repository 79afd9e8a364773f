#include "localserver/assistant/AssistantService.h"

#include "assistant/AssistantSettings.h"
#include "assistant/UlmarChatClient.h"
#include "core/Setting.h"
#include "kept/assistant/TcpChatClient.h"
#include "localserver/service/Services.h"
#include "tests/support/core/CoreTest.h"
#include "transport/http/HttpTransport.h"
#include "transport/http/PinnedCertificateHandler.h"

namespace Dravelin::Local {
namespace {

using Assistant::AssistantSettings;
using Assistant::ChatClient;
using Assistant::WireMessage;
using testing::ElementsAre;

struct Servers : Services {
    Servers() : Services({}) { Add<AssistantService>(); }
};

class AssistantServiceTest : public CoreTest {
public:
    AssistantServiceTest() { ReadInto(servers.clientSettings["assistant"], Setting<AssistantSettings>()); }
    ~AssistantServiceTest() override { ResetSettings(); }

    void Listen(ChatClient& client) {
        QObject::connect(&client, &ChatClient::MessageReceived,
                         [this](const WireMessage& message) { heard += message; });
        QObject::connect(&client, &ChatClient::Disconnected, [this] { isOver = true; });
    }
    /// Sends the text and waits for so many messages.
    QStringList Ask(ChatClient& client, const QString& text, int answers = 1) {
        heard.clear();
        client.SendMessageAsync(text);
        EXPECT_TRUE(WaitFor([&] { return heard.size() == answers; })) << text.toStdString();
        QStringList types;
        for (const WireMessage& message : heard)
            types += message.type + message.code;
        return types;
    }

    Servers servers;
    QList<WireMessage> heard;
    bool isOver = false;
};

TEST_F(AssistantServiceTest, ASignedInPlayerGetsAnAnswerToEverything) {
    Account& player = servers.Accounts().Ready();
    Assistant::UlmarChatClient client;
    Listen(client);
    client.SetCredentials(player.profile.Username, servers.Accounts().IssueToken(player));
    client.ConnectAsync();
    ASSERT_TRUE(WaitFor([&] { return heard.size() == 1; }));
    EXPECT_EQ(heard[0].commands.size(), 5);

    EXPECT_THAT(Ask(client, "سلام"), ElementsAre("reply"));
    EXPECT_THAT(Ask(client, "/about"), ElementsAre("reply"));
    EXPECT_THAT(Ask(client, "/link"), ElementsAre("reply"));
    EXPECT_FALSE(heard[0].url.isEmpty());
    EXPECT_THAT(Ask(client, "/fault"), ElementsAre("errorfailed"));
    EXPECT_THAT(Ask(client, "/picture", 2), ElementsAre("reply", "image"));
    const auto pins = std::make_shared<PinnedCertificateHandler>("test", QStringList{servers.Pin()});
    EXPECT_TRUE(Await(SendHttp({.url = heard[1].imageUrl, .certificateHandler = pins})).body.startsWith("\x89PNG"));

    EXPECT_THAT(Ask(client, "/pause"), ElementsAre("errorrate_limited"));
    Advance(5.5);
    EXPECT_THAT(Ask(client, "سلام"), ElementsAre("reply"));
}

TEST_F(AssistantServiceTest, AForeignTokenIsSentAway) {
    Assistant::UlmarChatClient client;
    Listen(client);
    client.SetCredentials(servers.Accounts().Ready().profile.Username, "guessed");
    client.ConnectAsync();
    ASSERT_TRUE(WaitFor([&] { return isOver; }));
    EXPECT_TRUE(heard.isEmpty());
}

TEST_F(AssistantServiceTest, OverTcpNobodyIsAskedWhoTheyAre) {
    Assistant::TcpChatClient client(MainThread::Post);
    Listen(client);
    client.ConnectAsync("127.0.0.1", servers.Get<AssistantService>().TcpPort());
    ASSERT_TRUE(WaitFor([&] { return heard.size() == 1; }));
    EXPECT_EQ(heard[0].commands.size(), 4);
    EXPECT_THAT(Ask(client, "/picture"), ElementsAre("reply"));
}

} // namespace
} // namespace Dravelin::Local
