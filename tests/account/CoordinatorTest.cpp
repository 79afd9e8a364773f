#include "account/ShopCatalogPolicy.h"
#include "api/GemTurn.h"
#include "tests/account/AccountTest.h"

namespace Dravelin {
namespace {

using namespace CustomizationGroup;
using enum ApiErrorKind;
using Local::Fault;

constexpr auto ItemsPath = "user-customizations/users/";
constexpr auto PurchasePath = "services/UpdateCustomizationNew";

class CoordinatorTest : public AccountTest {
public:
    CoordinatorTest() {
        QObject::connect(coordinator.get(), &CustomizationSessionCoordinator::AppearanceCommitted,
                         [this](const SessionPtr&, qint64 version) { commits += version; });
    }

    ApiResult<bool> EnsureReady() { return Await(coordinator->EnsureReadyAsync(session)); }
    MemoryOwnershipView View() { return coordinator->Read(session).Value(); }
    ShopChangeResult Buy(int group, int item) { return Await(coordinator->BuyOrActivateAsync(session, group, item)); }
    bool WaitForHeldAnswer() {
        return WaitFor([this] { return Https().LateAnswerCount() == 1; });
    }

    QList<qint64> commits;
};

TEST_F(CoordinatorTest, AllAskersShareOneLoadOfEveryPage) {
    for (int item = 100; account.items.size() < 450; ++item)
        account.Grant(Avatar, item);
    EXPECT_EQ(coordinator->Read(session).Error().Kind, Busy);

    auto other = coordinator->EnsureReadyAsync(session);
    EXPECT_EQ(coordinator->State(), CustomizationLoadState::Loading);
    EXPECT_TRUE(EnsureReady().IsSuccess());
    EXPECT_TRUE(Await(std::move(other)).IsSuccess());
    EXPECT_TRUE(EnsureReady().IsSuccess());

    EXPECT_EQ(Https().Requests(ItemsPath).size(), 3);
    EXPECT_EQ(View().Count(), 450);
    EXPECT_EQ(View().OwnershipOf(Avatar, 100), OwnershipKnowledge::Owned);
    EXPECT_EQ(View().ActivationOf(Avatar, 100), ActivationKnowledge::Inactive);
    EXPECT_EQ(View().OwnershipOf(Frame, 100), OwnershipKnowledge::NotOwned);
}

TEST_F(CoordinatorTest, AnUnsoundPageFailsTheLoadAndTheNextTryRecovers) {
    const auto page = [&](const QString& ids, const QString& rest, int userOffset = 0) {
        QStringList rows;
        for (const QString& id : ids.split(',', Qt::SkipEmptyParts))
            rows += R"({"groupId": 0, "itemId": 1, "isActive": true, "id": )" + id + "}";
        return Fault::Status(200, QString(R"({"targetUserId": %1, "items": [%2], %3})")
                                      .arg(QString::number(session->UserId + userOffset), rows.join(','), rest));
    };
    for (const auto& [fault, kind] : {std::pair{page("2", R"("hasMore": false)", 1), Parse},
                                      {page("1,2", R"("hasMore": false)"), Parse},
                                      {page("null", R"("hasMore": false)"), Parse},
                                      {page("2", R"("hasMore": true, "nextLastId": 2)"), Parse},
                                      {page("", R"("hasMore": true, "nextLastId": 2)"), Parse},
                                      {page("2", R"("hasMore": true, "hasMore": false)"), Parse},
                                      {Fault::Rubbish(), Parse},
                                      {Fault::Status(401), Http}}) {
        Https().SetFault(ItemsPath, fault);
        EXPECT_EQ(EnsureReady().Error().Kind, kind) << fault.answer.body.toStdString();
        EXPECT_EQ(coordinator->State(), CustomizationLoadState::Failed);
        EXPECT_EQ(coordinator->Read(session).Error().Kind, kind);
    }
    Https().ClearFaults();
    EXPECT_TRUE(EnsureReady().IsSuccess());
}

TEST_F(CoordinatorTest, MoreItemsThanTheLimitAreRefused) {
    while (account.items.size() <= 100'000)
        account.items.append({.id = account.items.size() + 1, .itemId = int(account.items.size())});
    EXPECT_EQ(EnsureReady().Error().Kind, LimitExceeded);
}

TEST_F(CoordinatorTest, ANewSessionEndsTheOldOneAndIgnoresItsLateAnswer) {
    account.Grant(Hand, 3);
    int endings = 0;
    const auto kept = session->RegisterEnded([&] {
        ++endings;
        EXPECT_EQ(coordinator->State(), CustomizationLoadState::SignedOut);
        throw std::runtime_error("a feature's own trouble");
    });
    session->RegisterEnded([&] { endings += 10; }).reset();
    Https().SetFault(ItemsPath, Fault::Late(), 1);
    auto loading = coordinator->EnsureReadyAsync(session);
    ASSERT_TRUE(WaitForHeldAnswer());

    const SessionPtr old = session;
    session = Begin(servers->Accounts().Create("other", "password", "other"));
    Https().ReleaseLateAnswers();
    EXPECT_EQ(endings, 1);
    EXPECT_EQ(Await(std::move(loading)).Error().Kind, SessionChanged);
    EXPECT_EQ(coordinator->State(), CustomizationLoadState::NotLoaded);
    ASSERT_TRUE(EnsureReady().IsSuccess());
    EXPECT_EQ(View().OwnershipOf(Hand, 3), OwnershipKnowledge::NotOwned);
    EXPECT_EQ(coordinator->Read(old).Error().Kind, SessionChanged);

    const MemoryOwnershipView view = View();
    coordinator->Dispose();
    EXPECT_EQ(view.OwnershipOf(Hand, 0), OwnershipKnowledge::Unknown);
    EXPECT_THROW(Begin(account), std::logic_error);
}

TEST_F(CoordinatorTest, BuyingPaysOnceAndWearingAgainIsFree) {
    ASSERT_TRUE(EnsureReady().IsSuccess());
    const MemoryOwnershipView before = View();
    const int gems = account.profile.Gem;

    const ShopChangeResult bought = Buy(Avatar, 41);
    EXPECT_TRUE(bought.OperationSucceeded() && bought.OwnershipReady());
    EXPECT_EQ(bought.ConfirmedGem, gems - 20);
    EXPECT_EQ(bought.ConfirmedAvatar, 41);
    EXPECT_EQ(commits, QList{account.profile.SyncVersion});
    EXPECT_FALSE(before.IsCurrent());
    EXPECT_EQ(View().ActiveItems(Avatar), QList{41});

    EXPECT_EQ(Buy(Avatar, 0).ConfirmedGem, gems - 20);
    EXPECT_EQ(View().ActiveItems(Avatar), QList{0});
    EXPECT_EQ(Https().Requests(PurchasePath).size(), 1);

    ASSERT_TRUE(EmojiAccess::CanSend(View(), 1));
    EXPECT_TRUE(Await(coordinator->SetOwnedActiveAsync(session, Emoji, 1, false)).OperationSucceeded());
    EXPECT_FALSE(EmojiAccess::CanSend(View(), 1));
}

TEST_F(CoordinatorTest, AFailedPurchaseSaysWhetherItMayHaveHappened) {
    ASSERT_TRUE(EnsureReady().IsSuccess());
    account.profile.Gem = 20;
    const ApiError tooDear = Buy(Avatar, 44).OperationError.value();
    EXPECT_EQ(tooDear.ServiceCode, -5);
    EXPECT_FALSE(tooDear.OperationMayHaveCompleted);
    for (const auto& [fault, mayHave] :
         {std::pair{Fault::Status(400), false}, {Fault::Status(503), true}, {Fault::Rubbish(), true}}) {
        Https().SetFault(PurchasePath, fault, 1);
        EXPECT_EQ(Buy(Avatar, 41).OperationError.value().OperationMayHaveCompleted, mayHave);
    }
    EXPECT_TRUE(commits.isEmpty());

    Https().SetFault(PurchasePath, Fault::Lost(), 1);
    const ShopChangeResult lost = Buy(Avatar, 41);
    EXPECT_TRUE(lost.OperationError.value().OperationMayHaveCompleted);
    EXPECT_EQ(lost.ConfirmedGem, 0);
    EXPECT_EQ(View().OwnershipOf(Avatar, 41), OwnershipKnowledge::Owned);
    EXPECT_EQ(commits.size(), 1);
}

TEST_F(CoordinatorTest, WhenTheItemsCannotBeReadAfterAChangeNothingStaleIsShown) {
    ASSERT_TRUE(EnsureReady().IsSuccess());
    Https().SetFault(ItemsPath, Fault::Status(500), 1);
    const ShopChangeResult result = Buy(Frame, 2);
    EXPECT_TRUE(result.OperationSucceeded());
    EXPECT_FALSE(result.OwnershipReady());
    EXPECT_TRUE(coordinator->Read(session).IsFailure());

    ASSERT_TRUE(EnsureReady().IsSuccess());
    EXPECT_EQ(View().ActiveItems(Frame), QList{2});
}

TEST_F(CoordinatorTest, ImpossibleChangesAreRefusedUnsent) {
    EXPECT_EQ(Buy(Avatar, 41).OperationError.value().ToString(), "Busy: Ownership is not ready.");
    account.Grant(RoomBackground, 3);
    account.Grant(Avatar, 2940);
    ASSERT_TRUE(EnsureReady().IsSuccess());
    Https().KeepRequests();

    for (const auto& [group, item] : QList<std::pair<int, int>>{
             {8, 0}, {Avatar, -1}, {Avatar, 2940}, {Frame, 186}, {RoomBackground, 4}, {RoomBackground, 3}})
        EXPECT_EQ(Buy(group, item).OperationError.value().Kind, InvalidRequest) << group << '/' << item;
    EXPECT_EQ(Await(coordinator->SetOwnedActiveAsync(session, Frame, 0, false)).OperationError.value().Kind,
              InvalidRequest);
    const CancellationSource cancelled;
    cancelled.Cancel();
    EXPECT_EQ(Await(coordinator->BuyOrActivateAsync(session, Frame, 1, cancelled.Token())).OperationError.value().Kind,
              Cancelled);
    EXPECT_TRUE(Https().Requests().isEmpty());
}

TEST_F(CoordinatorTest, APurchaseWaitsForWhatElseMovesGems) {
    ASSERT_TRUE(EnsureReady().IsSuccess());
    GemTurn other = NextGemTurn().Result();
    auto purchase = coordinator->BuyOrActivateAsync(session, Avatar, 41);
    EXPECT_TRUE(Await(transport->GetAsync("services/GetVersion", session->Token, {})).IsSuccess());
    EXPECT_TRUE(Https().Requests(PurchasePath).isEmpty());
    Https().SetFault("user-customizations/items/change-state", Fault::Late(), 1);
    other.reset();
    ASSERT_TRUE(WaitForHeldAnswer());
    EXPECT_FALSE(NextGemTurn().IsDone()) << "The gems that are left are still being read.";
    Https().ReleaseLateAnswers();
    EXPECT_TRUE(Await(std::move(purchase)).OperationSucceeded());

    other = NextGemTurn().Result();
    auto wearing = coordinator->SetOwnedActiveAsync(session, Avatar, 41, true);
    EXPECT_TRUE(Await(transport->GetAsync("services/GetVersion", session->Token, {})).IsSuccess());
    EXPECT_TRUE(Https().Requests("user-customizations/items/set-active").isEmpty());
    other.reset();
    EXPECT_TRUE(Await(std::move(wearing)).OperationSucceeded());
}

TEST_F(CoordinatorTest, OneChangeRunsAtATimeAndMayOutliveTheCoordinator) {
    ASSERT_TRUE(EnsureReady().IsSuccess());
    Https().SetFault(PurchasePath, Fault::Late());
    auto running = coordinator->BuyOrActivateAsync(session, Avatar, 41);
    ASSERT_TRUE(WaitForHeldAnswer());
    EXPECT_EQ(Buy(Avatar, 42).OperationError.value().ToString(), "Busy: Ownership is being reconciled.");

    coordinator.reset();
    const ApiError error = Await(std::move(running)).OperationError.value();
    EXPECT_EQ(error.Kind, SessionChanged);
    EXPECT_TRUE(error.OperationMayHaveCompleted);
}

} // namespace
} // namespace Dravelin
