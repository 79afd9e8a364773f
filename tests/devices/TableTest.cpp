#include "localserver/backend/SampleData.h"
#include "localserver/rooms/GameServers.h"
#include "localserver/rooms/Room.h"
#include "protocol/AccessType.h"
#include "tests/support/local/LocalServersTest.h"
#include "tests/support/sound/SoundServer.h"
#include "tests/support/sound/Speech.h"

#include <QDeadlineTimer>

namespace Dravelin {
namespace {

/// Two clients at one table, each a process with a sound server of its own. Time passes as it does outside.
class TableTest : public LocalServersTest, public testing::WithParamInterface<bool> {
public:
    struct Player {
        SoundServer sound;
        QProcess client;
        QString said;
        std::vector<float> heard;

        ~Player() {
            client.closeWriteChannel();
            client.waitForFinished();
        }
    };

    TableTest() {
        // A quota would close the microphones of ordinary players.
        for (Local::Account* account :
             {&servers->Accounts().Ready(), &servers->Accounts().Create("guest", "dravelin", "مهمان")})
            account->profile.AccType = AccessType::Observer;
        servers->clientSettings["api"] = ToJson(PatientApiOptions());
        QFile settings(dataFolder.filePath("settings.json"));
        EXPECT_TRUE(settings.open(QFile::WriteOnly));
        settings.write(QByteArray::fromStdString(servers->clientSettings.dump()));
        settings.close();
        Start(player, "player", settings.fileName());
        Start(guest, "guest", settings.fileName());
    }

    [[nodiscard]] bool Await(const std::function<bool()>& condition) {
        for (const QDeadlineTimer deadline(std::chrono::minutes(3)); !condition();) {
            if (deadline.hasExpired())
                return false;
            QCoreApplication::processEvents(QEventLoop::WaitForMoreEvents);
            MainThread::RunArrivals();
            const double seconds = std::exchange(m_passed, 0);
            Advance(seconds, seconds);
            for (Player* each : {&player, &guest}) {
                each->said += each->client.readAllStandardOutput();
                const std::vector<float> heard = each->sound.Hear();
                each->heard.insert(each->heard.end(), heard.begin(), heard.end());
            }
        }
        return true;
    }
    bool AwaitState(Player& who, const QString& state) {
        return Await([&] { return who.said.trimmed().endsWith(state); });
    }
    /// These return once it is so.
    bool OpenMicrophone(Player& who) { return who.client.write("open\n") > 0 && AwaitState(who, "open"); }
    bool CloseMicrophone(Player& who) { return who.client.write("close\n") > 0 && AwaitState(who, "closed"); }

    /// Has one say the line until the other has heard all of it. On a busy machine parts get lost each time.
    bool IsHeard(Player& speaker, Player& listener, const std::vector<float>& line) {
        listener.heard.clear();
        for (int attempt = 0; attempt < 15; ++attempt) {
            speaker.sound.Say(line);
            const size_t end = listener.heard.size() + line.size() + 2 * Speech::SampleRate;
            if (!Await([&] { return listener.heard.size() >= end; }))
                return false;
            if (Speech::IsFound(line, listener.heard))
                return true;
        }
        return false;
    }

    Player player;
    Player guest;
    Local::Room& room =
        Games().OpenRoom({.record = {.name = "شب یلدا", .CreatorUsername = "host"}, .hasOlderVoice = GetParam()});

private:
    void Start(Player& who, const QString& username, const QString& settings) {
        QProcessEnvironment environment = QProcessEnvironment::systemEnvironment();
        environment.insert("PULSE_SERVER", who.sound.Address());
        who.client.setProcessEnvironment(environment);
        who.client.setProcessChannelMode(QProcess::ForwardedErrorChannel);
        who.client.start(QCoreApplication::applicationDirPath() + "/table_client",
                         {settings, username, Local::SampleData::Servers(0, 0).first().ServerName,
                          QString::number(room.Record().id)});
    }

    double m_passed = 0;
    const Ticker m_ticker{[this](double seconds) { m_passed += seconds; }};
};

TEST_P(TableTest, PlayersHearEachOtherWithoutEchoUntilTheRightIsTaken) {
    const std::vector<float> line = Speech::Make(
        "به نظر من بازیکن شماره سه دروغ می‌گوید، و باید رأی بیاورد.");
    const std::vector<float> answer =
        Speech::Make("من دیشب خواب بودم! چرا به من شک داری؟ شهروند ساده‌ام.");
    ASSERT_TRUE(AwaitState(player, "seated"));
    ASSERT_TRUE(AwaitState(guest, "seated"));
    ASSERT_TRUE(OpenMicrophone(player));
    EXPECT_TRUE(IsHeard(player, guest, line));
    ASSERT_TRUE(OpenMicrophone(guest));
    EXPECT_TRUE(IsHeard(guest, player, answer));

    // From now on the player's microphone hears nothing but the speakers.
    player.sound.SetMicrophone(SoundServer::Echo);
    double reduction = 0;
    for (int opening = 0; opening < 3 && reduction < 20; ++opening) {
        ASSERT_TRUE(CloseMicrophone(player));
        ASSERT_TRUE(OpenMicrophone(player));
        player.heard.clear();
        guest.heard.clear();
        while (player.heard.size() < 10 * Speech::SampleRate) {
            guest.sound.Say(answer);
            const size_t end = player.heard.size() + answer.size();
            ASSERT_TRUE(Await([&] { return player.heard.size() >= end; }));
        }
        const auto energyFromSecond5 = [](const std::vector<float>& heard) {
            return Speech::Energy(std::span(heard).subspan(std::min(heard.size(), 5 * Speech::SampleRate)));
        };
        reduction = 10 * std::log10(energyFromSecond5(player.heard) / (energyFromSecond5(guest.heard) + 1e-6));
    }
    EXPECT_GE(reduction, 20);

    player.sound.SetMicrophone(SoundServer::Mouth);
    room.LetSpeak(room.MemberNamed("player")->user.IdInRoom, false);
    ASSERT_TRUE(AwaitState(player, "closed"));
    guest.heard.clear();
    player.sound.Say(line);
    EXPECT_TRUE(IsHeard(guest, player, answer));
    // What the microphone gave before may arrive late, but it was not this.
    EXPECT_FALSE(Speech::IsFound(line, guest.heard));
}

INSTANTIATE_TEST_SUITE_P(Voices, TableTest, testing::Values(false, true),
                         [](const auto& info) { return info.param ? "Older" : "Shared"; });

} // namespace
} // namespace Dravelin
