#include "core/Scope.h"
#include "tests/support/SceneTest.h"
#include "ui/Toast.h"
#include "ui/UiAccessRules.h"
#include "ui/dialogs/ConfirmManager.h"
#include "ui/dialogs/PopupWindow.h"
#include "ui/dialogs/UiConfirmation.h"
#include "ui/dialogs/UiPageDialog.h"

#include <thread>

namespace Dravelin {
namespace {

class DialogsTest : public SceneTest {
protected:
    void SetUp() override {
        root = Load(R"(import Dravelin.Ui
            Item {
                id: root
                property int backs: 0
                anchors.fill: parent
                TitledPage { title: "اتاق‌ها"; onBack: ++root.backs }
                InputField { objectName: "behind"; y: 200 }
                ConfirmPanel {}
                ToastView {}
            })");
    }

    Task<bool> Confirm(CancellationToken token = {}) {
        return UiConfirmation::Ask(
            Toast::Instance, "حذف اتاق",
            "این اتاق برای همه بسته می‌شود. ادامه می‌دهید؟",
            [this] { return current; }, token);
    }
    Task<std::optional<int>> AskPage() {
        return UiPageDialog::Ask(Toast::Instance, 4, [this] { return current; });
    }

    QQuickItem* root = nullptr;
    bool current = true;
};

TEST_F(DialogsTest, OneConfirmationIsAskedAtATime) {
    auto first = Confirm();
    EXPECT_FALSE(Await(Confirm()));
    Picture("kit-confirmation");
    Click("yes");
    EXPECT_TRUE(Await(std::move(first)));
    EXPECT_FALSE(UiConfirmation::IsVisible());
}

TEST_F(DialogsTest, ADialogTakesTheKeysButLiesUnderANotice) {
    Fill("behind", "a");
    auto asking = Confirm();
    Key(Qt::Key_Backspace);
    EXPECT_EQ(textOf(FindShown("behind")), "a");
    Toast::Show("خبر");
    EXPECT_TRUE(isInFrontOf(FindShown("toast"), FindShown("yes")));
    Click("no");
    Await(std::move(asking));
}

TEST_F(DialogsTest, EveryOtherEndAnswersNo) {
    CancellationSource source;
    const Action endings[] = {
        [&] { Click("no"); },
        [&] { Key(Qt::Key_Escape); },
        [&] { current = false; },
        [&] { current = false, Find<UiConfirmation>()->Finish(true); },
        [&] { hide(Find<UiConfirmation>()->element()); },
        [&] { std::jthread([&] { source.Cancel(); }); },
    };
    for (const Action& end : endings) {
        current = true;
        auto asking = Confirm(source.Token());
        Frames();
        ASSERT_TRUE(UiConfirmation::IsVisible());
        end();
        EXPECT_FALSE(Await(std::move(asking)));
        EXPECT_FALSE(Find<UiConfirmation>());
    }
    EXPECT_EQ(valueOf(root, "backs"), 0);
}

TEST_F(DialogsTest, AnAskerThatIsGoneIsAskedNothing) {
    auto* asker = addComponent<PopupWindow>(root);
    const Scope scope(asker, {});
    int questions = 0;
    auto asking = UiPageDialog::Ask(asker, 4, [&] { return ++questions > 0; }, scope.Token());
    // As an answer that signs the account out, at the beginning of a frame.
    MainThread::Post([&] { destroy(asker), questions = 0; });
    stage->Frame(0);
    EXPECT_EQ(questions, 0);
    EXPECT_EQ(Await(std::move(asking)), std::nullopt);
}

TEST_F(DialogsTest, ThePageDialogStaysOpenUntilItHasANumber) {
    auto asking = AskPage();
    EXPECT_EQ(textOf(FindShown("pageNumber")), "4");
    Type("x");
    Key(Qt::Key_Return);
    EXPECT_TRUE(Shows("عدد صحیح"));
    Picture("kit-page-dialog");
    Fill("pageNumber", "۱۲");
    Click("رفتن");
    EXPECT_EQ(Await(std::move(asking)), 12);

    asking = AskPage();
    current = false;
    EXPECT_EQ(Await(std::move(asking)), std::nullopt);
}

TEST(UiPageDialogTest, ReadsPages) {
    const std::pair<QString, std::optional<int>> cases[] = {
        {" 7 ", 7}, {"٣۴", 34}, {"0", 1}, {"-5", 1}, {"99999999999", 10000}, {"1a", {}}, {"-", {}}, {"", {}}, {"²", {}},
    };
    for (const auto& [text, page] : cases)
        EXPECT_EQ(UiPageDialog::TryPage(text), page) << text.toStdString();
}

TEST_F(DialogsTest, TheOlderConfirmationMayAskAgainFromItsAnswer) {
    auto* manager = Find<ConfirmManager>();
    QString answers;
    manager->ShowConfirm([&] { manager->ShowConfirm([&] { answers += 'y'; }, [&] { answers += 'n'; }); });
    Click("yes");
    Key(Qt::Key_Escape);
    EXPECT_EQ(answers, "n");
    EXPECT_FALSE(FindShown("yes"));
}

TEST_F(DialogsTest, WhatIsAskedHoldsForOneQuestion) {
    auto* manager = Find<ConfirmManager>();
    manager->Ask(
        {.title = "حذف اتاق", .text = "4 نفر در آن نشسته‌اند.", .yes = "حذف", .isDangerous = true},
        {});
    EXPECT_TRUE(Shows("4 نفر") && FindShown("حذف") && FindShown("انصراف"));
    manager->ShowConfirm({});
    EXPECT_TRUE(Shows("آیا مطمئن هستید؟") && FindShown("بله") && FindShown("خیر"));
}

TEST_F(DialogsTest, APanelShrinksToFitButNeverGrows) {
    QQuickItem* box = Load(R"(import Dravelin.Ui
        Item { Item { objectName: "box"; width: 400; height: 400
            UiModalFit { panel: panel }
            Item { id: panel; width: 600; height: 600 } } })")
                          ->childItems()[0];
    EXPECT_DOUBLE_EQ(box->childItems()[0]->scale(), 376.0 / 600);
    box->setSize({2000, 2000});
    Frames();
    EXPECT_EQ(box->childItems()[0]->scale(), 1);
}

TEST(UiAccessRulesTest, RoomsAreDeletedByTheirCreatorOrByStaff) {
    EXPECT_TRUE(UiAccessRules::CanDeleteRoom(0, "Sara", "sARA"));
    EXPECT_TRUE(UiAccessRules::CanDeleteRoom(2, "", "sara"));
    EXPECT_FALSE(UiAccessRules::CanDeleteRoom(1, "ali", "sara"));
    EXPECT_FALSE(UiAccessRules::CanDeleteRoom(1, "", ""));
}

TEST_F(DialogsTest, OnlyASeatedPlayerInAGameMayNotChatInPrivate) {
    RoomPresence presence;
    UiAccessRules::presence.AnswerBy(root, [&] { return presence; });
    for (const auto& free : {RoomPresence{false, false, 3}, {true, true, 3}, {true, false, 16}, {true, false, {}}}) {
        presence = free;
        EXPECT_TRUE(UiAccessRules::CheckPrivateChat());
    }
    presence = {true, false, 15};
    EXPECT_FALSE(UiAccessRules::CheckPrivateChat());
    EXPECT_TRUE(Shows("چت خصوصی"));
}

} // namespace
} // namespace Dravelin
