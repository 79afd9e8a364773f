#include "tests/services/legacy/ServiceTest.h"

#include "localserver/backend/SampleData.h"
#include "services/legacy/CustomizationManager.h"
#include "settings/Dal.h"

namespace Dravelin {
namespace {

struct EconomyCallsTest : ServiceTest {
    EconomyCallsTest() {
        OnServer().Gem = 100;
        OnServer().Key = 5;
        SignIn();
    }

    void ExpectEverywhere(int gems, int keys) {
        for (const LoginData& account : {Cached(), OnServer(), Dal::GetLoginData().value()})
            EXPECT_EQ(std::pair(account.Gem, account.Key), std::pair(gems, keys));
    }

    void SwitchAccount() { game->CashUserData = std::make_shared<LoginData>(LoginData{.Token = "other", .ID = 9}); }

    /// An award that the player can collect.
    int ReachedAward() {
        for (const AchivementModel& award : Local::SampleData::Achievements(servers->Accounts().Ready()))
            if (award.curent >= award.total && !award.isUsed)
                return award.id;
        throw std::runtime_error("There is none.");
    }

    CustomizationManager& LoadShop() {
        service->GetCustomizationServer(
            [](const auto& items) { CustomizationManager::instance->Customizes = items.value(); });
        Settle();
        return *CustomizationManager::instance;
    }
};

TEST_F(EconomyCallsTest, ChangesRunInTurnEachFromTheTotalBefore) {
    service->UpdateGem(-60, Hear());
    service->UpdateGem(-60, Hear());
    service->ConvertGemToKey(30, 3, Hear());
    service->UpdateKey(-8, Hear());
    service->UpdateGem(0, Hear());
    service->UpdateGem(std::numeric_limits<int>::max(), Hear());
    service->UpdateCup(-OnServer().Cup - 1, Hear());
    Settle();
    EXPECT_EQ(heard.join(','), "true true,true true,false false,true true,true true,false false,true true");
    ExpectEverywhere(10, 0);
    EXPECT_EQ(OnServer().Cup, -1);
    EXPECT_EQ(Sent("UpdateGem").size(), 2);
}

TEST_F(EconomyCallsTest, AFailedChangeLeavesTheBalanceAndTheQueueGoesOn) {
    Answer("UpdateGemKey", "false");
    Https().SetFault("services/UpdateKey", Local::Fault::Dropped(), 1);
    service->ConvertGemToKey(101, 1, Hear());
    service->ConvertGemToKey(50, 1, Hear());
    service->UpdateKey(1, Hear());
    service->UpdateGem(1, [](bool, bool) { throw std::runtime_error("from the caller"); });
    service->UpdateGem(1, Hear());
    Settle();
    EXPECT_EQ(heard.join(','), "false false,true false,true false,true true");
    ExpectEverywhere(102, 5);
}

TEST_F(EconomyCallsTest, AChangeStartsFromWhatTheBackendHolds) {
    OnServer().Gem = 250;
    service->UpdateGem(-60, Hear());
    service->ConvertGemToKey(150, 1, Hear());
    Settle();
    ExpectEverywhere(40, 6);

    Https().SetFault("services/getBaseData", Local::Fault::Dropped(), 2);
    service->UpdateGem(-10, Hear());
    service->ConvertGemToKey(10, 1, Hear());
    Settle();
    EXPECT_EQ(heard.join(','), "true true,true true,false false,false false");
    ExpectEverywhere(40, 6);
}

TEST_F(EconomyCallsTest, WhatALostAnswerHasMovedIsReadAsOftenAsItTakes) {
    OnServer().Win = 1000;
    const auto loseTheReadingToo = [this](auto...) {
        Https().SetFault("services/getBaseData", Local::Fault::Dropped(), 1);
    };
    const std::pair<const char*, Action> changes[] = {
        {"UpdateGem", [&] { service->UpdateGem(-10, loseTheReadingToo); }},
        {"UpdateGemKey", [&] { service->ConvertGemToKey(10, 1, loseTheReadingToo); }},
        {"UpdateCustomizationNew", [&] { service->UpdateCustomizationNew(0, 11, loseTheReadingToo); }},
        {"UpdateAchivementNew", [&] { service->UpdateAchivementNew(ReachedAward(), loseTheReadingToo); }},
    };
    for (const auto& [method, change] : changes) {
        SCOPED_TRACE(method);
        const int gems = OnServer().Gem;
        Https().SetFault(QString("services/") + method, Local::Fault::Lost(), 1);
        change();
        Settle();
        EXPECT_NE(OnServer().Gem, gems);
        EXPECT_EQ(Cached().Gem, gems);
        Advance(6);
        Settle();
        ExpectEverywhere(OnServer().Gem, OnServer().Key);
    }
    const auto awards = ParseRecord<QList<Achivement>>(Cached().AchivementModelStr).value();
    EXPECT_TRUE(std::ranges::any_of(awards, &Achivement::isUsed));
}

TEST_F(EconomyCallsTest, ReadingTheGemsAgainHoldsUpNoCallThatMovesThem) {
    const int gems = Cached().Gem;
    OnServer().Gem = gems + 5;
    Hold("getBaseData", [&] { service->RefreshBalance(); });
    EXPECT_TRUE(NextGemTurn().IsDone());
    Release();
    Settle();
    EXPECT_EQ(Cached().Gem, gems) << "The answer may be older than what that call has changed.";
    Advance(6);
    Settle();
    EXPECT_EQ(Cached().Gem, gems + 5);
}

TEST_F(EconomyCallsTest, OnlyOneCallMovesGemsAtATime) {
    Hold("UpdateAchivementNew", [&] { service->UpdateAchivementNew(1, {}); });
    service->UpdateGem(-1, {});
    service->UpdateCustomizationNew(0, 11, {});
    Frames(3);
    EXPECT_TRUE(Sent("getBaseData").isEmpty() && Sent("UpdateCustomizationNew").isEmpty());
    Release();
    Settle();
    EXPECT_EQ(Sent("UpdateGem").size(), 1);
    EXPECT_EQ(Sent("UpdateCustomizationNew").size(), 1);
}

TEST_F(EconomyCallsTest, EachCallThatMovesOrBringsGemsKeepsItsTurnUntilItsAnswer) {
    OnServer().Gem = Cached().Gem = 500;
    const std::pair<const char*, Action> calls[] = {
        {"UpdateGem", [&] { service->UpdateGem(-1, {}); }},
        {"UpdateGemKey", [&] { service->ConvertGemToKey(1, 1, {}); }},
        {"UpdateCustomizationNew", [&] { service->UpdateCustomizationNew(0, 11, {}); }},
        {"UpdateAchivementNew", [&] { service->UpdateAchivementNew(1, {}); }},
        {"getAchivementBaseData", [&] { service->getAchivementBaseData(Cached().Token, Cached().Username, {}); }},
        {"UpdateDispalyName",
         [&] {
             setText(ui->txtProfileNewDisplayname, "another name");
             service->UpdateDisplayName();
         }},
        {"AddClan", [&] { service->AddClan({.name = "owls"}, {}); }},
        {"EditClan", [&] { service->EditClan({.id = 1, .name = "owls"}, {}); }},
    };
    for (const auto& [method, call] : calls) {
        Hold(method, call);
        EXPECT_FALSE(NextGemTurn().IsDone()) << method;
        Release();
    }
}

TEST_F(EconomyCallsTest, WaitingForATurnHoldsBackFurtherClicks) {
    GemTurn other;
    WithGemTurn([&](GemTurn turn) { other = std::move(turn); });
    service->UpdateGem(1, Hear());
    EXPECT_TRUE(ui->GetLoaderVisible());
    other.reset();
    Settle();
    EXPECT_EQ(heard, QStringList{"true true"});
    EXPECT_FALSE(ui->GetLoaderVisible());
}

TEST_F(EconomyCallsTest, SigningOutEmptiesTheQueue) {
    Hold("UpdateGem", [&] { service->UpdateGem(1, Hear()); });
    service->UpdateKey(1, Hear());
    service->CancelRequestsForLogout();
    Release();
    service->UpdateCup(1, Hear());
    Settle();
    EXPECT_EQ(heard, QStringList{"true true"});
    EXPECT_TRUE(Sent("UpdateKey").isEmpty());
}

TEST_F(EconomyCallsTest, ChangesOfOneAccountNeverReachAnother) {
    Hold("UpdateGem", [&] { service->UpdateGem(1, {}); });
    service->UpdateKey(1, Hear());
    SwitchAccount();
    Release();
    EXPECT_EQ(Cached().Gem, 0);
    EXPECT_EQ(heard, QStringList{"false false"});
}

TEST_F(EconomyCallsTest, AnAwardIsMarkedInTheAccountThatIsCachedWhenTheReplyComes) {
    Hold("UpdateAchivementNew", [&] { service->UpdateAchivementNew(1, Hear()); });
    game->CashUserData = std::make_shared<LoginData>(Cached());
    Cached().AchivementModelStr = R"([{"id":2},{"id":1,"curent":70},{"id":1}])";
    Release();
    EXPECT_EQ(
        Dal::GetLoginData()->AchivementModelStr,
        R"([{"id":2,"curent":0,"isUsed":false},{"id":1,"curent":70,"isUsed":true},{"id":1,"curent":0,"isUsed":false}])");

    service->UpdateAchivementNew(1, Hear());
    Settle();
    Hold("UpdateAchivement", [&] { service->UpdateAchivement("[]", Hear()); });
    SwitchAccount();
    Release();
    EXPECT_EQ(heard.join(' '), "true false true");
    EXPECT_EQ(Cached().AchivementModelStr, "");
    EXPECT_EQ(Dal::GetLoginData()->ID, OnServer().ID);
}

TEST_F(EconomyCallsTest, AShopRowWithoutAPictureGetsItsGroupsPlaceholder) {
    Answer("GetCustomizationList",
           R"([{"Category":0,"source":7},{"Category":1,"source":9999},{"Category":9,"source":-1}])");
    QStringList pictures;
    for (const Customize& item : LoadShop().Customizes + MorvaneService::GenerateBuyAvatars({{0, 12}, {0, 9999}}))
        pictures += item.source;
    EXPECT_EQ(pictures, (QStringList{"avatar/7", "frame/0", "", "avatar/12", "avatar/0"}));
}

TEST_F(EconomyCallsTest, BuyingAnItemReadsTheAccountAgainAndKeepsItsToken) {
    const QString token = Cached().Token;
    LoadShop().SetActiveCustomization(0, 11, false, false, Hear());
    Settle();
    EXPECT_EQ(heard, QStringList{"true"});
    EXPECT_EQ(Cached().Avatar, 11);
    ExpectEverywhere(80, 5);
    EXPECT_EQ(Cached().Token, token);
    EXPECT_EQ(Dal::GetLoginData()->Token, token);
}

TEST_F(EconomyCallsTest, AnItemThatCannotBeBoughtSaysWhy) {
    CustomizationManager& shop = LoadShop();
    const auto buy = [&](int item, bool owned) {
        shop.SetActiveCustomization(0, item, false, owned, Hear());
        Settle();
        return Notice();
    };
    const QString failed = "خطا در عملیات مجددا اقدام نمایید!";
    Cached().Gem = OnServer().Gem = 0;
    EXPECT_EQ(buy(9999, false), failed);
    EXPECT_EQ(buy(11, false), "الماس ناکافی!");
    EXPECT_TRUE(Sent("UpdateCustomizationNew").isEmpty());
    EXPECT_EQ(buy(11, true), "الماس کافی ندارید!");
    Answer("UpdateCustomizationNew", "<html>");
    EXPECT_EQ(buy(11, true), failed);
    EXPECT_EQ(heard.join(' '), "false false false false");
}

TEST_F(EconomyCallsTest, AnAccountReadAgainDoesNotReplaceANewerSignIn) {
    CustomizationManager& shop = LoadShop();
    Hold("getBaseData", [&] { shop.SetActiveCustomization(0, 11, false, false, {}); });
    SwitchAccount();
    Release();
    EXPECT_EQ(Cached().ID, 9);
    EXPECT_EQ(Dal::GetLoginData()->Gem, 100);
}

} // namespace
} // namespace Dravelin
