#include "api/GemTurn.h"
#include "app/startup/GameManager.h"
#include "assets/AssetDeliveryService.h"
#include "core/Files.h"
#include "game/board/GamePlayManager.h"
#include "rooms/lobby/CustomRoomManager.h"
#include "services/hub/ServiceHub.h"
#include "settings/AccountMark.h"
#include "settings/Dal.h"
#include "shell/UIManager.h"
#include "shell/audio/MusicPlayer.h"
#include "tests/support/walk/ClientWalk.h"
#include "ui/dialogs/ConfirmManager.h"

#include <QQuickWindow>

namespace Dravelin {
namespace {

using Local::Fault;

const QString TokenSignIn = "services/LoginByToken2";
const QString OwnedItems = "user-customizations/users";
const QString Clans = "services/GetUserClans2";
const QString EndSessions = "services/LogoutEverywhere";

class AccountEntry : public ClientWalk {
protected:
    AccountEntry() {
        Dal::SetUserName(Local::AccountStore::ReadyUsername);
        Dal::SetTokenDB(token);
    }

    void Enter() {
        Launch();
        ReachMainPage();
    }

    static void LeaveAGame() {
        Dal::SetLastGameInfo(LastGameinfo{.username = Local::AccountStore::ReadyUsername});
        Dal::SetBackToGameActivated(true);
    }

    void AwaitLateAnswer() {
        Expect("the held request", [&] { return Https().LateAnswerCount() > 0; });
    }

    bool Reload() {
        std::optional<bool> outcome;
        GameManager::instance->ReloadMainDataAndRefreshMainPage([&](bool isOk) { outcome = isOk; });
        Expect("the reload", [&] { return outcome.has_value(); });
        return *outcome;
    }

    const QString token = servers->Accounts().IssueToken(ServerAccount());
};

TEST_F(AccountEntry, ARefusedTokenIsForgottenAndLeavesThePagesToTheNextAccount) {
    ServerAccount().tokenHashes.clear();
    LaunchToLogin();
    EXPECT_EQ(Dal::GetTokenDB(), "");
    EXPECT_EQ(Dal::GetUserName(), "");
    const QPointer made = GamePlayManager::instance;
    ASSERT_TRUE(made);
    SubmitLogin();
    ReachMainPage();
    EXPECT_EQ(GamePlayManager::instance, made);
}

TEST_F(AccountEntry, ARefusedVersionOrAnUnreadableAnswerKeepsTheToken) {
    Https().SetFault(TokenSignIn, Fault::Status(403, R"({"profileContractVersion":2,"code":"ClientVersionTooOld"})"),
                     1);
    LaunchToLogin();
    EXPECT_TRUE(Shows("نسخهٔ برنامه برای ورود کافی نیست"));

    Https().SetFault(TokenSignIn, Fault::Rubbish(), 1);
    Relaunch();
    Tap("retryStart");
    ReachMainPage();
    EXPECT_EQ(Dal::GetTokenDB(), token);
}

TEST_F(AccountEntry, AMalformedAccountIsNotAccepted) {
    Https().SetFault(TokenSignIn, Fault::Status(200, R"({"LoginOk":true,"Username":"player","ID":0})"));
    LaunchToLogin();
    EXPECT_TRUE(Shows("پاسخ ورود معتبر نیست"));
    EXPECT_FALSE(GameManager::instance->CashUserData);
}

TEST_F(AccountEntry, AFailedEntryIsResumedWithoutSigningInAgain) {
    Https().SetFault(OwnedItems, Fault::Status(500), 1);
    Launch();
    Reach("retryStart");
    EXPECT_TRUE(Shows("بارگذاری اطلاعات شخصی‌سازی انجام نشد"));
    Click("retryStart");
    ReachMainPage();
    EXPECT_EQ(Https().Requests(TokenSignIn).size(), 1);
}

TEST_F(AccountEntry, ASignOutWhileThePagesAreMadeLeavesThemToTheNextAccount) {
    Dal::SetTokenDB({});
    LaunchToLogin();
    SubmitLogin();
    Expect("the first page", [] { return CustomRoomManager::instance != nullptr; });
    ASSERT_FALSE(GamePlayManager::instance);
    GameManager::instance->LogoutLocalOnly();
    SubmitLogin();
    ReachMainPage();
    EXPECT_EQ(Https().Requests(OwnedItems).size(), 1);
}

TEST_F(AccountEntry, AnAccountThatCannotBeEnteredLeavesAWayToAnother) {
    Https().SetFault(TokenSignIn, Fault::Status(401));
    Launch();
    Reach("retryStart");
    Picture("other-account");
    Click("otherAccount");
    Reach("login");
    EXPECT_EQ(Dal::GetTokenDB(), "");

    // Nor does the backup bring the account back.
    Https().ClearFaults();
    ASSERT_TRUE(ReplaceFile(dataFolder.filePath("preferences.json"), "damaged"));
    Relaunch();
    Reach("login");
}

TEST_F(AccountEntry, AnIgnoredUpdateDoesNotStayOverAResumedEntry) {
    Https().SetFault("services/GetBaseInfoGameVersion",
                     Fault::Status(200, WriteRecord(BundleBaseInfoAndGetVersion{"9.5,o", BaseInfo()})));
    Https().SetFault(OwnedItems, Fault::Status(500), 1);
    Launch();
    Tap("ignoreUpdate");
    Tap("retryStart");
    Tap("ignoreUpdate");
    ReachMainPage();
    EXPECT_FALSE(FindShown("ignoreUpdate"));
}

TEST_F(AccountEntry, TheSecondRefusalOfTheOwnedItemsSignsOut) {
    Https().SetFault(OwnedItems, Fault::Status(403));
    Launch();
    Tap("retryStart");
    EXPECT_EQ(Dal::GetTokenDB(), token);
    Reach("login");
    EXPECT_TRUE(Shows("اعتبار ورود تأیید نشد"));
    EXPECT_EQ(Dal::GetTokenDB(), "");
}

TEST_F(AccountEntry, AssetsThatFailStopAtTheInternetPanel) {
    Https().SetFault("assets", Fault::Status(404));
    Launch();
    Reach("retryStart");
    EXPECT_TRUE(Shows("دریافت فایل‌های بازی انجام نشد"));
    Https().ClearFaults();
    Click("retryStart");
    ReachMainPage();
}

TEST_F(AccountEntry, WhoHasTheArtOnDiskEntersWithoutTheAssetHost) {
    Enter();
    Https().SetFault("assets", Fault::Dropped());
    Relaunch();
    ReachMainPage();
}

TEST_F(AccountEntry, TheFirstDownloadHasABarOfItsOwn) {
    Launch();
    Expect("the download", [] {
        const auto* assets = ServiceHub::Instance ? ServiceHub::Instance->AssetDelivery() : nullptr;
        return assets && assets->Progress().DownloadedBytes > 0;
    });
    Https().SetFault("assets", Fault::Late());
    AwaitLateAnswer();
    Advance(1);
    Picture("first-download");
    const double share = numberOf(FindShown("downloadProgress"));
    EXPECT_TRUE(share > 0 && share < 1) << share;
    EXPECT_DOUBLE_EQ(numberOf(FindShown("startProgress")), 0.9 + 0.05 * share);

    Https().ClearFaults();
    Https().ReleaseLateAnswers();
    ReachMainPage();
}

TEST_F(AccountEntry, AFullDeviceIsToldAsSuchAndCanBeTriedAgain) {
    phone->freeDiskBytes = 1;
    Launch();
    Reach("retryStart");
    Picture("device-full");
    EXPECT_TRUE(Shows("حافظهٔ دستگاه پر است"));
    EXPECT_FALSE(Shows("اینترنت خود را بررسی کنید"));
    phone->freeDiskBytes = qint64(1) << 36;
    Click("retryStart");
    ReachMainPage();
}

TEST_F(AccountEntry, AnEntryThatCannotOpenTheMainPageLeavesNoBlankScreen) {
    Https().SetFault(Clans, Fault::Late(), 1);
    Launch();
    AwaitLateAnswer();
    Https().SetFault(OwnedItems, Fault::Status(500), 1);
    CustomizationSessionCoordinator& owned = *ServiceHub::Instance->Customization();
    Forget(owned.BuyOrActivateAsync(owned.Session(), 0, 1));
    ASSERT_TRUE(WaitFor([&] { return owned.State() == CustomizationLoadState::Failed; }));
    Https().ReleaseLateAnswers();
    Tap("retryStart");
    ReachMainPage();
}

TEST_F(AccountEntry, ALateAnswerAfterASignOutChangesNothing) {
    for (const QString& step : {TokenSignIn, OwnedItems, QString("assets"), Clans}) {
        SCOPED_TRACE(step.toStdString());
        Dal::SetUserName(Local::AccountStore::ReadyUsername);
        Dal::SetTokenDB(token);
        Https().SetFault(step, Fault::Late(), 1);
        Relaunch();
        AwaitLateAnswer();
        GameManager::instance->LogoutLocalOnly();
        Https().ReleaseLateAnswers();
        EXPECT_FALSE(RunUntil([&] { return FindShown("quickMatch") || FindShown("retryStart"); }, 1));
        Reach("login");
        EXPECT_FALSE(ServiceHub::Instance->Customization()->Session());
        EXPECT_EQ(Dal::GetTokenDB(), "");
    }
}

TEST_F(AccountEntry, ABanComesBeforeTheOtherPanelsAndGoesWithTheSignOut) {
    LoginData banned = ServerAccount().profile;
    banned.LoginOk = true;
    banned.Age = 0;
    banned.LastState = R"({"state":2,"BlockTill":"2031-03-21T18:30:00"})";
    LeaveAGame();
    Https().SetFault(TokenSignIn, Fault::Status(200, WriteRecord(banned)));
    Enter();
    EXPECT_TRUE(Shows("1410/01/01\t\t18:30:00"));
    EXPECT_FALSE(FindShown("age") || FindShown("backToGame"));
    Key(Qt::Key_Escape);
    Picture("ban-panel");
    for (int press = 0; press < 3; ++press) {
        Key(Qt::Key_Tab);
        EXPECT_EQ(textOf(stage->Window()->activeFocusItem()), "خروج از حساب") << "Tab went behind the panel";
    }

    Click("خروج از حساب");
    Reach("login");
    EXPECT_FALSE(isShown(UIManager::instance->panelBan));
}

TEST_F(AccountEntry, WhoseBanIsOverPlaysAgain) {
    const auto enterWithBanUntil = [this](const QDateTime& end) {
        ServerAccount().profile.LastState =
            WriteRecord(UserStateDB{.state = UserStateDB::State::Block, .BlockTill = end});
        Relaunch();
        ReachMainPage();
        return isShown(UIManager::instance->panelBan);
    };
    EXPECT_TRUE(enterWithBanUntil(Time::UtcNow().addSecs(3600)));
    EXPECT_FALSE(enterWithBanUntil(Time::UtcNow().addSecs(-1)));
}

TEST_F(AccountEntry, TheBanCheckTellsOfABanBeforeAnybodySignedIn) {
    Dal::SetTokenDB({});
    LaunchToLogin();
    Https().SetFault("services/GetIsBanned", Fault::Status(200, R"({"state":2,"BlockTill":"2031-03-21T18:30:00"})"));
    Click("banCheck");
    Fill("banMobile", Local::AccountStore::ReadyMobile);
    Click("checkBan");
    Reach("حساب محدود شده است");
    EXPECT_TRUE(Shows("1410/01/01\t\t18:30:00"));
    Picture("ban-check");
    Click("closeBan");
    EXPECT_FALSE(Shows("حساب محدود شده است"));
}

TEST_F(AccountEntry, AnAgeOutsideTheRangeIsAskedFor) {
    for (const auto [age, isAsked] : {std::pair{7, false}, {80, false}, {81, true}, {6, true}}) {
        ServerAccount().profile.Age = age;
        Relaunch();
        ReachMainPage();
        EXPECT_EQ(FindShown("age") != nullptr, isAsked) << age;
    }
    Fill("age", "200");
    Click("saveAge");
    Picture("age-panel");
    Fill("age", "۱۹");
    Click("saveAge");
    Expect("the age", [&] { return !FindShown("age"); });
    EXPECT_EQ(ServerAccount().profile.Age, 19);
    EXPECT_EQ(GameManager::instance->CashUserData->Age, 19);
}

TEST_F(AccountEntry, AnAgeCutShortByASignOutCanBeTypedAtTheNextSignIn) {
    ServerAccount().profile.Age = 0;
    Enter();
    Https().SetFault("services/UpdateAge", Fault::Late(), 1);
    Fill("age", "30");
    Click("saveAge");
    AwaitLateAnswer();
    GameManager::instance->LogoutLocalOnly();
    EXPECT_FALSE(FindShown("age"));

    ServerAccount().profile.Age = 0;
    Reach("login");
    SubmitLogin();
    Reach("age");
    Fill("age", "31");
    EXPECT_EQ(textOf(FindShown("age")), "31");
}

TEST_F(AccountEntry, ASignOutLeavesNoQuestionAndNoGameMusicBehind) {
    LeaveAGame();
    Enter();
    UIManager::instance->confirmManager->ShowConfirm({});
    MusicPlayer::instance->SetState(MusicPlayer::RoleView);
    GameManager::instance->LogoutLocalOnly();
    EXPECT_FALSE(FindShown("backToGame"));
    EXPECT_FALSE(FindShown("yes"));
    EXPECT_EQ(MusicPlayer::instance->state, MusicPlayer::Home);
}

TEST_F(AccountEntry, ARefreshDoesNotBringBackTheGemsOfBeforeAChange) {
    Enter();
    GemTurn change = NextGemTurn().Result();
    std::optional<bool> outcome;
    GameManager::instance->ReloadMainDataAndRefreshMainPage([&](bool isOk) { outcome = isOk; });
    Frames(3);
    ASSERT_TRUE(WaitFor([] { return !BackgroundWork::Any(); }));
    Frames(3);
    ServerAccount().profile.Gem = 4321;
    change.reset();
    Expect("the refresh", [&] { return outcome.has_value(); });
    EXPECT_EQ(CachedAccount().Gem, 4321);
}

TEST_F(AccountEntry, TheClanIsReadAgainAndStaysKnownWhenThatFails) {
    Enter();
    const auto clanAfter = [&](const Fault& answer) {
        Https().SetFault(Clans, answer, 1);
        bool isLoaded = false;
        GameManager::instance->LoadMyClan([&] { isLoaded = true; });
        Expect("the clans", [&] { return isLoaded; });
        return GameManager::instance->clan.value_or(Clan{.id = -1}).id;
    };
    EXPECT_EQ(clanAfter(Fault::Status(200, R"([{"id":7},{"id":8}])")), 7);
    EXPECT_EQ(clanAfter(Fault::Status(500)), 7);
    EXPECT_EQ(clanAfter(Fault::Status(200, "[]")), -1);
}

TEST_F(AccountEntry, AClanWhoseAnswerGotLostComesWithTheNextRefresh) {
    Https().SetFault(Clans, Fault::Dropped(), 1);
    Enter();
    EXPECT_TRUE(Reload());
    Expect("the clan", [] { return GameManager::instance->clan.has_value(); });

    // As if the player had joined it just now.
    GameManager::instance->clan.reset();
    Https().SetFault(Clans, Fault::Dropped(), 1);
    bool isAnswered = false;
    GameManager::instance->LoadMyClan([&] { isAnswered = true; });
    Expect("the end of the reading", [&] { return isAnswered; });
    EXPECT_TRUE(Reload());
    Expect("the clan", [] { return GameManager::instance->clan.has_value(); });
}

TEST_F(AccountEntry, ALateAnswerDoesNotBringBackAClanThatWasLeft) {
    Enter();
    int answers = 0;
    const Action answered = [&] { ++answers; };
    Https().SetFault(Clans, Fault::Late(), 1);
    GameManager::instance->LoadMyClan(answered);
    AwaitLateAnswer();
    Https().SetFault(Clans, Fault::Status(200, "[]"), 1);
    GameManager::instance->LoadMyClan(answered);
    Expect("the newer answer", [&] { return answers == 1; });
    Https().ReleaseLateAnswers();
    Expect("the older one", [&] { return answers == 2; });
    EXPECT_FALSE(GameManager::instance->clan);
}

TEST_F(AccountEntry, AnUnfinishedGameCanBeDiscarded) {
    LeaveAGame();
    Enter();
    Picture("back-to-game");
    Click("discardGame");
    EXPECT_FALSE(FindShown("backToGame"));
    EXPECT_FALSE(Dal::GetBackToGameActivated());
}

TEST_F(AccountEntry, ASignOutIsAskedAboutSentOnceAndHoldsOnlyWhenConfirmed) {
    Enter();
    Https().SetFault(EndSessions, Fault::Status(500), 1);
    for (int times = 0; times < 2; ++times) {
        Key(Qt::Key_F5);
        Click("confirmSignOut");
    }
    Reach("خروج سراسری تأیید نشد؛ دوباره تلاش کنید.");
    EXPECT_EQ(Https().Requests(EndSessions).size(), 1);
    EXPECT_EQ(Dal::GetTokenDB(), token);

    SignOut();
    EXPECT_FALSE(ServerAccount().HasToken(token));
    EXPECT_FALSE(Dal::GetLoginData());
}

TEST_F(AccountEntry, WhoWasSignedOutElsewhereIsLedToTheLogin) {
    Enter();
    for (const Fault& noRefusal : {Fault::Dropped(), Fault::Status(401), Fault::Status(200, "")}) {
        Https().SetFault(TokenSignIn, noRefusal, 1);
        EXPECT_FALSE(Reload());
        EXPECT_EQ(Dal::GetTokenDB(), token);
    }

    ServerAccount().tokenHashes.clear();
    EXPECT_FALSE(Reload());
    Reach("login");

    SubmitLogin();
    ReachMainPage();
    ServerAccount().tokenHashes.clear();
    SignOut();
}

TEST_F(AccountEntry, OnlyTheRevocationOfTheStoredSignInSignsOut) {
    Enter();
    GameManager::instance->LogoutRevokedIdentity("player", "an older token");
    GameManager::instance->LogoutRevokedIdentity("another", token);
    EXPECT_FALSE(FindShown("login"));
    GameManager::instance->LogoutRevokedIdentity("PLAYER", token);
    EXPECT_TRUE(FindShown("login"));
}

TEST_F(AccountEntry, ARefreshTakesOnlyTheSameAccount) {
    Enter();
    ServerAccount().profile.Gem = 4321;
    EXPECT_TRUE(Reload());
    EXPECT_EQ(textOf(FindShown("mainGems")), "4321");
    EXPECT_EQ(Dal::GetLoginData()->Token, token);

    Https().SetFault(TokenSignIn, Fault::Status(200, R"({"LoginOk":true,"ID":999999,"Gem":1})"));
    EXPECT_FALSE(Reload());
    EXPECT_EQ(GameManager::instance->CashUserData->Gem, 4321);
}

} // namespace
} // namespace Dravelin
