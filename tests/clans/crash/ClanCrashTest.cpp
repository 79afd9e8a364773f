#include "clans/window/ClanFeaturesController.h"
#include "localserver/clans/ClanHall.h"
#include "tests/support/walk/RoomsClient.h"
#include "tests/support/walk/SecondClient.h"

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

class ClanRewards : public RoomsClient {
public:
    void OpenClan() {
        Tap("clans");
        Tap(servers->Get<ClanHall>().Find(ClanHall::ReadyClanId)->clan.name);
        const auto* window = Find<ClanFeaturesController>();
        Expect("the clan", [&] { return window->canOpenRecords && !window->busy; });
        actions = window->actions;
    }
    void Await() {
        Expect("the answer", [&] { return !actions->dialog->busy; });
    }

    QPointer<ClanMemberActions> actions;
};

/// No test by itself: the client that `DyingClient.PaysOnce` starts, and whose death it awaits.
TEST_F(ClanRewards, DISABLED_Give) {
    qputenv(Death, SecondClient::TakeOver(*this).get<QString>().toUtf8());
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

    SecondClient giver(*this, "ClanRewards.DISABLED_Give", moment.toStdString());
    giver.AwaitDeath([&] { return Https().LateAnswerCount() > 0; });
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
    Click("pendingReward");
    Click(moment == Uncleared ? "recoverReward" : "confirmReward");
    Await();
    EXPECT_FALSE(actions->hasPendingReward);
    EXPECT_EQ(treasury, before - Gems);
}

} // namespace
} // namespace Dravelin::Clans
