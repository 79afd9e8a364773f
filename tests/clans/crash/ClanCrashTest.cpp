#include "app/startup/SettingsFile.h"
#include "clans/window/ClanFeaturesController.h"
#include "core/Files.h"
#include "localserver/clans/ClanHall.h"
#include "settings/Dal.h"
#include "tests/support/walk/RoomsClient.h"

#include <QProcess>

#include <csignal>
#include <sys/syscall.h>
#include <unistd.h>

namespace {

/// Where the giving client dies: before or after its order for a reward is written down, or before that is forgotten.
constexpr auto Death = "CLAN_GIVER_DIES";
constexpr auto Unwritten = "unwritten";
constexpr auto Unsent = "unsent";
constexpr auto Unanswered = "unanswered";
constexpr auto Uncleared = "uncleared";

void DieIf(const char* moment, const char* path) {
    const QByteArrayView file(path);
    if (file.contains("/ClanOperations/") && file.endsWith(".json") && qgetenv(Death) == moment)
        std::raise(SIGKILL);
}

} // namespace

// They stand in for the system's own, which the client's libraries call.
extern "C" __attribute__((visibility("default"))) int rename(const char* from, const char* to) noexcept {
    DieIf(Unwritten, to);
    const auto result = int(syscall(SYS_rename, from, to));
    DieIf(Unsent, to);
    return result;
}

extern "C" __attribute__((visibility("default"))) int unlink(const char* path) noexcept {
    DieIf(Uncleared, path);
    return int(syscall(SYS_unlink, path));
}

namespace Dravelin::Clans {
namespace {

using Local::ClanHall;
using Local::Fault;

constexpr int Gems = 50;
constexpr auto Transfers = "clan-achievements/treasury/transfers";
constexpr auto SettingsName = "/servers.json";
constexpr auto Folder = "CLAN_GIVER_FOLDER";

class ClanRewards : public RoomsClient {
public:
    void OpenClan() {
        QQuickItem* window = instantiate("Clans/window/ClanWindow", stage->SafeArea());
        auto* controller = componentOf<ClanFeaturesController>(window);
        actions = controller->actions;
        controller->OpenClan(ClanHall::ReadyClanId);
        Expect("the clan", [&] { return !controller->busy; });
    }
    void Await() {
        Expect("the answer", [&] { return !actions->dialog->busy; });
    }

    QPointer<ClanMemberActions> actions;
};

/// No test by itself: the client that `AClientThatDiesPaysOnce` starts, and whose death it awaits.
TEST_F(ClanRewards, DISABLED_Give) {
    const QString folder = qEnvironmentVariable(Folder);
    SetDataFolder(folder);
    Restart();
    ApplySettings(ParseJson(ReadFile(folder + SettingsName, 1 << 20).value()));
    Dal::setFirstRun(1);
    Dal::SetLastMessageBoardIndex(std::numeric_limits<int>::max());
    LaunchToMainPage();
    OpenClan();
    actions->SelectMember(actions->pages->Rows().last());
    actions->OpenMemberAction(false);
    Await();
    Fill("rewardGems", QString::number(Gems));
    Click("confirmReward");
    Click("confirmReward");
    Await();
    FAIL() << "The client has outlived the reward.";
}

class DyingClient : public ClanRewards, public testing::WithParamInterface<const char*> {};

INSTANTIATE_TEST_SUITE_P(Clans, DyingClient, testing::Values(Unwritten, Unsent, Unanswered, Uncleared));

TEST_P(DyingClient, PaysOnce) {
    const QByteArray moment = GetParam();
    const qint64& treasury = servers->Get<ClanHall>().Find(ClanHall::ReadyClanId)->diamonds;
    const qint64 before = treasury;
    if (moment == Unanswered)
        Https().SetFault(Transfers, Fault::Late(), 1);

    Json settings = servers->clientSettings;
    settings["api"] = ToJson(PatientApiOptions());
    ASSERT_TRUE(ReplaceFile(dataFolder.path() + SettingsName, WriteJson(settings)));
    QProcess giver;
    QProcessEnvironment environment = QProcessEnvironment::systemEnvironment();
    environment.insert(Death, moment);
    environment.insert(Folder, dataFolder.path());
    giver.setProcessEnvironment(environment);
    giver.setProcessChannelMode(QProcess::MergedChannels);
    giver.start(QCoreApplication::applicationFilePath(),
                {"--gtest_filter=ClanRewards.DISABLED_Give", "--gtest_also_run_disabled_tests"});
    ASSERT_TRUE(WaitFor([&] {
        if (Https().LateAnswerCount() > 0)
            giver.kill();
        return giver.state() == QProcess::NotRunning;
    }));
    ASSERT_EQ(giver.exitStatus(), QProcess::CrashExit) << giver.readAll().toStdString();
    const bool isPaid = moment == Unanswered || moment == Uncleared;
    EXPECT_EQ(treasury, before - (isPaid ? Gems : 0));

    Restart();
    Launch();
    ReachMainPage();
    OpenClan();
    EXPECT_EQ(actions->hasPendingReward, moment != Unwritten);
    EXPECT_EQ(Https().Requests(Transfers).size(), isPaid);
    if (moment == Unwritten)
        return;
    actions->OpenPendingReward();
    Click(moment == Uncleared ? "recoverReward" : "confirmReward");
    Await();
    EXPECT_FALSE(actions->hasPendingReward);
    EXPECT_EQ(treasury, before - Gems);
}

} // namespace
} // namespace Dravelin::Clans
