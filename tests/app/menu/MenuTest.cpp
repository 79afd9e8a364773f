#include "app/menu/board/MessageBoardManager.h"
#include "app/menu/settings/Resolution.h"
#include "settings/Dal.h"
#include "settings/GameState.h"
#include "shell/UIManager.h"
#include "shell/audio/FxPlayer.h"
#include "tests/support/walk/ClientWalk.h"

#include <QBuffer>

namespace Dravelin {
namespace {

using Menu = ClientWalk;

TEST_F(Menu, FollowsTheAccountAndTheBackendsSwitches) {
    LaunchToMainPage();
    GameState& state = *GameState::instance;
    state.baseINFO.EnableFriend = false;
    state.baseINFO.EnableMMBazpors = false;
    state.baseINFO.KeyMatchmaker = 7;
    state.baseINFO.messages = {{.IDmsg = -1}};
    state.CashUserData->DisplayName =
        "<img src='https://example.org/x.png'><b>" + QString("نام بسیار بلند ").repeated(7);
    UIManager::instance->BindMainUIText();
    EXPECT_FALSE(FindShown("rooms")->isEnabled());
    EXPECT_TRUE(FindShown("runningGames")->isEnabled());
    EXPECT_TRUE(Shows("x7"));
    EXPECT_FALSE(FindShown("messages"));
    Picture("main-page-locked");
    Click("quickMatch");
    EXPECT_TRUE(FindShown("quickMatch1")->isEnabled());
    EXPECT_FALSE(FindShown("quickMatch2")->isEnabled());
    Key(Qt::Key_Escape);

    Click("profile");
    for (const auto& [won, lost, share] : {std::tuple{2, 1, "67%"}, {1, 2, "33%"}, {0, 0, "0%"}}) {
        state.CashUserData->Win = won;
        state.CashUserData->Loose = lost;
        UIManager::instance->BindMainUIText();
        EXPECT_EQ(textOf(FindShown("winShare")), share);
    }
}

TEST_F(Menu, EverySwitchSetsItsFlagAndOutlivesARestart) {
    const std::pair<const char*, bool GameState::*> switches[] = {
        {"autoMic", &GameState::autoMic},       {"autoConfirm", &GameState::AutoConfirmEnable},
        {"like", &GameState::ButtonLikeEnable}, {"stream", &GameState::StreamMode},
        {"battery", &GameState::BatterySave},   {"notifications", &GameState::EnableMessageNotification},
    };
    // The voice keeps these itself.
    const std::pair<const char*, bool> voiceSwitches[] = {{"gain", true}, {"btnHardwareAGC", false}};
    const auto half = [&](const char* row, bool isOn) {
        return valueOf(FindShown(row), isOn ? "first" : "second").value<QQuickItem*>();
    };
    LaunchToMainPage();
    Click("settings");
    QMap<QString, bool> chosen;
    for (const auto& [row, flag] : switches) {
        chosen[row] = !(*GameState::instance.*flag);
        Click(half(row, chosen[row]));
        EXPECT_EQ(*GameState::instance.*flag, chosen[row]) << row;
    }
    for (const auto& [row, isOn] : voiceSwitches)
        Click(half(row, isOn));
    EXPECT_EQ(stage->TargetFrameRate(), 30);
    Click(UIManager::instance->sliderFx);
    EXPECT_NEAR(Dal::getVolumeFx(1), 0.5, 0.05);
    EXPECT_TRUE(isChecked(half("resolution", true)));
    Click(half("resolution", false));

    Relaunch();
    Tap("settings");
    for (const auto& [row, flag] : switches) {
        EXPECT_EQ(*GameState::instance.*flag, chosen[row]) << row;
        EXPECT_TRUE(isChecked(half(row, chosen[row]))) << row;
    }
    for (const auto& [row, isOn] : voiceSwitches)
        EXPECT_TRUE(isChecked(half(row, isOn))) << row;
    EXPECT_TRUE(isChecked(half("resolution", false)));
    EXPECT_EQ(stage->TargetFrameRate(), 35);
}

TEST_F(Menu, ADraggedVolumeIsHeardAtOnceAndStoredOnce) {
    LaunchToMainPage();
    Click("settings");
    const QRectF slider = UIManager::instance->sliderFx->mapRectToItem(stage->DesignArea(),
                                                                       UIManager::instance->sliderFx->boundingRect());
    const float before = Dal::getVolumeFx(1);
    Press(slider.center());
    MoveTo(slider.center() + QPointF(slider.width() / 4, 0));
    const float heard = FxPlayer::instance->player.Volume();
    EXPECT_NE(heard, before);
    EXPECT_EQ(Dal::getVolumeFx(1), before);
    Release();
    EXPECT_EQ(Dal::getVolumeFx(1), heard);
}

TEST_F(Menu, ADragOverAVolumeScrollsThePage) {
    LaunchToMainPage();
    Click("settings");
    QQuickItem* slider = UIManager::instance->sliderFx;
    const float before = Dal::getVolumeFx(1);
    const QPointF place = centreOf(slider);
    Drag(place, place - QPointF(30, 300));
    EXPECT_LT(centreOf(slider).y(), place.y() - 100);
    EXPECT_EQ(numberOf(slider), before);
    EXPECT_EQ(Dal::getVolumeFx(1), before);
}

TEST_F(Menu, AMaximisedWindowIsRestoredForItsNewSize) {
    QQuickWindow* window = stage->Window();
    window->showMaximized();
    Dal::SetResolationIndex(0);
    ApplyStoredResolution();
    Expect("the small window", [&] { return window->height() == 720; });
}

TEST_F(Menu, AWindowShrinksIfItOpensOnALowerDisplay) {
    QQuickWindow* window = stage->Window();
    ShrinkWhereItOpens();
    window->resize(1080, 1920);
    emit window->screenChanged(window->screen());
    Expect("the whole window", [&] { return window->height() < window->screen()->availableSize().height(); });
}

TEST(Resolution, IsTheBaseOrSeventyPercentOfItButStaysReadable) {
    EXPECT_EQ(ChosenResolution({1080, 2400}, true), QSize(1080, 2400));
    EXPECT_EQ(ChosenResolution({1080, 2400}, false), QSize(756, 1680));
    EXPECT_EQ(ChosenResolution({576, 1024}, false), QSize(405, 720));
    EXPECT_EQ(ChosenResolution({396, 704}, false), QSize(396, 704));
    EXPECT_EQ(ChosenResolution({1, 1}, false), QSize(1, 1));
}

class MessageBoard : public ClientWalk {
protected:
    MessageBoard() {
        Https().Route("GET", "board/{id}", [](const Local::Request&) {
            QImage picture(8, 8, QImage::Format_RGB32);
            picture.fill(Qt::red);
            QBuffer file;
            picture.save(&file, "PNG");
            return Local::Response::Bytes(file.data());
        });
        LaunchToMainPage();
    }

    MessageBoardManager& Open(const QList<int>& ids, int lastSeen, const QString& link = {}) {
        auto& messages = GameState::instance->baseINFO.messages;
        messages.clear();
        for (const int id : ids)
            messages.append({Https().BaseUrl() + QString("board/%1").arg(id), id, link});
        Dal::SetLastMessageBoardIndex(lastSeen);
        Find<MessageBoardManager>()->OpenAfter(lastSeen);
        return *Find<MessageBoardManager>();
    }
};

TEST_F(MessageBoard, ShowsTheUnseenMessagesInOrder) {
    const std::tuple<QList<int>, int, QList<int>> cases[] = {
        {{3, 5, 9}, -1, {3, 5, 9}}, {{3, 5, 9}, 5, {9}},  {{3, 5, 9}, 9, {}},
        {{7, 2}, 4, {7}},           {{3, -1, 9}, 0, {3}}, {{1, 1, 2}, -1, {1, 1, 2}},
    };
    for (const auto& [ids, lastSeen, expected] : cases) {
        const MessageBoardManager& board = Open(ids, lastSeen);
        QList<int> shown;
        while (board.IsActive() && shown.size() < ids.size()) {
            Reach("messagePicture");
            EXPECT_FALSE(FindShown("viewMessage"));
            shown += board.CurentId;
            Click("closeMessage");
        }
        EXPECT_EQ(shown, expected);
        EXPECT_FALSE(board.IsActive());
        EXPECT_EQ(Dal::GetLastMessageBoardIndex(), expected.isEmpty() ? lastSeen : expected.last());
    }
}

TEST_F(MessageBoard, AMessageWhosePictureFailsCountsAsUnseen) {
    for (const Local::Fault& fault : {Local::Fault::Status(404), Local::Fault::Rubbish()}) {
        Https().SetFault("board", fault, 1);
        Open({3}, -1);
        Reach("closeMessage");
        EXPECT_TRUE(Shows("تصویر این پیام دریافت نشد."));
        Click("closeMessage");
        EXPECT_EQ(Dal::GetLastMessageBoardIndex(), -1);
    }
}

TEST_F(MessageBoard, OpensOnlyItsOwnLinkAndOnlyOfAKnownScheme) {
    for (const char* link : {"https://example.org/news", "file:///bin/sh"}) {
        Open({3}, -1, link);
        Tap("viewMessage");
    }
    EXPECT_THAT(phone->opened, testing::ElementsAre(QUrl("https://example.org/news")));
}

} // namespace
} // namespace Dravelin
