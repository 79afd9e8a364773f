#include "chat/assistant/images/UlmarChatImageDownload.h"
#include "chat/assistant/row/UlmarChatMessageItem.h"
#include "chat/privatechat/window/ChatMessageRow.h"
#include "tests/support/assets/SampleArt.h"
#include "tests/support/local/LocalServersTest.h"
#include "ui/chat/UlmarChatTheme.h"

namespace Dravelin::Assistant {
namespace {

using Local::Fault;
using Local::Response;

constexpr auto ToReload = "برای مشاهده دوباره، تصویر را دریافت کنید.";
constexpr auto Ready = "تصویر آماده است.";

class MessageRow : public LocalServersTest {
public:
    MessageRow() {
        m_scene = Load(R"(import Dravelin.Chat
            import Dravelin.Ui
            Item {
                property Component template: MessageRow { theme: colours }
                anchors.fill: parent
                UlmarChatTheme { id: colours }
                UlmarChatBackdrop { anchors.fill: parent; isDark: colours.isDark }
                ScrollPane { objectName: "pane"; anchors.fill: parent; spacing: 0 }
            })");
        const QByteArray png = PngOf(SamplePortrait(1, 256).copy(0, 60, 256, 100));
        Https().Route("GET", "picture", [png](const Local::Request&) { return Response::Bytes(png); });
    }

    UlmarChatMessageItem* AddRow() {
        auto* rows = valueOf(FindShown("pane"), "rows").value<QQuickItem*>();
        auto* from = valueOf(m_scene, "template").value<QQmlComponent*>();
        return componentOf<UlmarChatMessageItem>(instantiate(from, rows));
    }
    UlmarChatMessageItem* AddText(const QString& text, const QString& url = {},
                                  UlmarChatMessageItem::Delivery delivery = UlmarChatMessageItem::NotOurs) {
        UlmarChatMessageItem* row = AddRow();
        row->Bind("Ulmar", text, url, delivery);
        return row;
    }
    void BindPicture(UlmarChatMessageItem* row, const QString& path = "picture") {
        row->BindImage(Https().BaseUrl() + path, "photo.jpg");
    }
    UlmarChatMessageItem* AddPicture(const QString& path = "picture") {
        UlmarChatMessageItem* row = AddText({});
        BindPicture(row, path);
        return row;
    }
    bool Becomes(const UlmarChatMessageItem* row, const QString& status) {
        return WaitFor([&] { return row->imageStatus == status; });
    }

private:
    QQuickItem* m_scene;
};

TEST_F(MessageRow, Looks) {
    AddText("سلام! چه کمکی از من ساخته است؟");
    AddText("تصویر", {}, UlmarChatMessageItem::Waiting);
    AddText("راهنما", {}, UlmarChatMessageItem::Answered);
    AddText(
        "یک متن بلند که در یک خط جا نمی‌شود و باید در حباب خودش بشکند",
        {}, UlmarChatMessageItem::Refused);
    AddText("سلام", {}, UlmarChatMessageItem::Unconfirmed);
    AddText("راهنمای بازی را اینجا بخوانید.", "https://example.org/راهنما?page=1");
    ASSERT_TRUE(Becomes(AddPicture(), Ready));
    Picture("assistant-rows-dark");
    Find<UlmarChatTheme>()->Toggle();
    Picture("assistant-rows-light");
}

TEST_F(MessageRow, ShowsTextAsItIsInsideItsBubble) {
    const QString image = "<img src='" + Https().BaseUrl() + "picture'>";
    AddText(image);
    EXPECT_TRUE(FindShown(image));
    AddText(QString(16'000, 'W'));
    Frames();
    const QQuickItem* text = FindShown(QString(16'000, 'W'));
    EXPECT_LE(valueOf(text, "contentWidth").toDouble(), text->width());
    EXPECT_LT(text->width(), 1080);
    EXPECT_GT(text->height(), 10'000);
    EXPECT_TRUE(Https().Requests("picture").isEmpty());
}

TEST_F(MessageRow, ABubbleIsAsWideAsItsLongestLine) {
    const QString line = "امشب ساعت نه بازی داریم";
    AddText(line);
    AddText(line + "\nبله");
    EXPECT_EQ(FindShown(line + "\nبله")->parentItem()->width(), FindShown(line)->parentItem()->width());
}

TEST_F(MessageRow, AWordLongerThanItsBubbleBreaksAtAnyWidth) {
    const QString word = QString("ب").repeated(300);
    const auto resize = [](QQuickItem* row) {
        for (double width = 400; width < 1080; width += 7.3)
            row->setWidth(width);
    };
    resize(AddText(word, {}, UlmarChatMessageItem::Unconfirmed)->element());
    Load(R"(import Dravelin.Chat
        import Dravelin.Ui
        Item {
            UlmarChatTheme { id: colours }
            ChatMessageItem { theme: colours }
        })");
    auto* privateRow = Find<PrivateChat::ChatMessageRow>();
    privateRow->Bind({.Body = word}, 0);
    resize(privateRow->element());
}

TEST_F(MessageRow, APrivateMessageHasTheSameHeightWhateverWasMeasuredBefore) {
    Load(R"(import Dravelin.Chat
        import Dravelin.Ui
        Item {
            UlmarChatTheme { id: colours }
            ChatMessageItem { theme: colours; visible: false }
        })");
    auto* row = Find<PrivateChat::ChatMessageRow>();
    const auto measure = [row](const QString& text) {
        row->Bind({.Body = text}, 0);
        layOutNow(row->element());
        return row->element()->implicitHeight();
    };
    const QString longer = "سلام\nسلام";
    measure(longer);
    const double height = measure("سلام");
    measure(longer);
    measure("");
    EXPECT_EQ(measure("سلام"), height);
}

TEST_F(MessageRow, OnlyWebAddressesAreOfferedAndOpenWhenTapped) {
    for (const QString& url : QStringList{"", " ", "ftp://example.org/a", "javascript:alert(1)", "file:///etc/passwd",
                                          "example.org", "https://", "https://example.org/a b",
                                          "https://example.org/\u0085", "https://example.org/" + QString(4096, 'a')})
        EXPECT_EQ(AddText("a", url)->link, "") << url.toStdString();
    EXPECT_FALSE(FindShown("link"));
    AddText("a", "HTTP://Example.org/راه");
    EXPECT_TRUE(phone->opened.isEmpty());
    Click("link");
    EXPECT_EQ(phone->opened, QList<QUrl>{QUrl("http://example.org/%D8%B1%D8%A7%D9%87")});
}

TEST_F(MessageRow, FourPicturesAreHeldAtATime) {
    QList<UlmarChatMessageItem*> rows;
    for (int i = 0; i < 5; ++i) {
        rows += AddPicture();
        ASSERT_TRUE(Becomes(rows.last(), Ready));
    }
    EXPECT_EQ(rows[0]->imageStatus, ToReload);
    EXPECT_TRUE(rows[0]->Image().isNull());
    Click("reload");
    ASSERT_TRUE(Becomes(rows[0], Ready));
    EXPECT_EQ(rows[1]->imageStatus, ToReload);
    EXPECT_FALSE(rows[2]->Image().isNull());
}

TEST_F(MessageRow, AFailedPictureCanBeFetchedAgain) {
    Https().SetFault("picture", Fault::Status(404), 1);
    UlmarChatMessageItem* row = AddPicture();
    ASSERT_TRUE(Becomes(row, "دریافت تصویر ناموفق بود؛ نشانی مستقیم تصویر لازم است."));
    Click("reload");
    EXPECT_TRUE(Becomes(row, Ready));

    row->BindImage("http://example.org/a.png", "a.png");
    EXPECT_TRUE(Becomes(row, "نشانی تصویر معتبر نیست."));
    EXPECT_FALSE(row->canReload);
}

TEST_F(MessageRow, WhatArrivesForAnotherMessageOrAHiddenRowIsDropped) {
    Https().SetFault("picture", Fault::Late(), 2);
    UlmarChatMessageItem* bound = AddPicture();
    UlmarChatMessageItem* hidden = AddPicture();
    ASSERT_TRUE(WaitFor([&] { return Https().LateAnswerCount() == 2; }));
    bound->Bind("Ulmar", "متن");
    hide(hidden->element());
    Https().ReleaseLateAnswers();
    ASSERT_TRUE(Becomes(AddPicture(), Ready));
    EXPECT_EQ(bound->imageStatus, "");
    EXPECT_EQ(hidden->imageStatus, ToReload);
    EXPECT_TRUE(bound->Image().isNull() && hidden->Image().isNull());
}

TEST_F(MessageRow, APictureThatComesWhileItsWindowIsHiddenIsOffered) {
    UlmarChatMessageItem* row = AddText({});
    QQuickItem* window = FindShown("pane");
    hide(window);
    BindPicture(row);
    show(window);
    EXPECT_EQ(row->imageStatus, ToReload);
    Click("reload");
    EXPECT_TRUE(Becomes(row, Ready));
}

TEST_F(MessageRow, SavesOnceAndTellsHowItEnded) {
    UlmarChatMessageItem* row = AddPicture();
    ASSERT_TRUE(Becomes(row, Ready));
    Click("save");
    Click("save");
    EXPECT_EQ(row->imageStatus, "در حال ذخیره تصویر…");
    ASSERT_TRUE(WaitFor([&] { return phone->pictures.size() == 1; }));
    EXPECT_EQ(phone->pictures[0].fileName, "photo.png");
    phone->pictures[0].finished(PictureOutcome::Saved);
    EXPECT_TRUE(Becomes(row, "تصویر ذخیره شد."));

    Click("share");
    destroy(row->element());
    ASSERT_TRUE(WaitFor([&] { return phone->pictures.size() == 2; }));
    phone->pictures[1].finished(PictureOutcome::ShareOpened);
    Frames();
}

} // namespace
} // namespace Dravelin::Assistant
