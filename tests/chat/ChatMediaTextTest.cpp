#include "chat/privatechat/session/ChatMediaText.h"
#include "chat/privatechat/PrivateChatOptions.h"

#include <gmock/gmock.h>

namespace Dravelin::PrivateChat {
namespace {

TEST(ChatMediaText, OnlyAWholeTagIsAPicture) {
    const auto keyOf = [](const QString& text) {
        const auto media = ChatMediaText::TryParse(text);
        return media ? media->AssetKey : QString();
    };
    EXPECT_EQ(keyOf(ChatMediaText::Emoji(0)), "emoji-playback/0");
    EXPECT_EQ(keyOf("[drv-chat:v1:emoji:999999]"), "emoji-playback/999999");
    EXPECT_EQ(keyOf(ChatMediaText::Sticker(12, "sticker/12/wave")), "sticker/12/wave");
    const QString longestKey = "sticker/1/" + QString(182, 'a');
    EXPECT_EQ(keyOf(ChatMediaText::Sticker(1, longestKey)), longestKey);
    for (const QString& text : {
             QString(),
             QString("[drv-chat:v1:emoji:007]"),
             QString("[drv-chat:v1:emoji:1000000]"),
             QString("[drv-chat:v1:emoji:۷]"),
             QString("[drv-chat:v1:emoji:7:sticker/7/a]"),
             QString("[drv-chat:v1:Emoji:7]"),
             QString(" [drv-chat:v1:emoji:7]"),
             QString("[drv-chat:v1:emoji:7]\n"),
             QString("[drv-chat:v1:sticker:12]"),
             QString("[drv-chat:v1:sticker:12:sticker/13/wave]"),
             QString("[drv-chat:v1:sticker:0:sticker/0/a]"),
             QString("[drv-chat:v1:sticker:12:sticker/12/Wave]"),
         })
        EXPECT_EQ(keyOf(text), QString()) << text.toStdString();
    EXPECT_THROW(ChatMediaText::Sticker(1, longestKey + "a"), std::invalid_argument);
    EXPECT_THROW(ChatMediaText::Emoji(1'000'000), std::out_of_range);
}

TEST(ChatMediaText, ATextTravelsWholeOrNotAtAll) {
    const QString text = "سلام 👋";
    EXPECT_EQ(ChatMediaText::Decode(ChatMediaText::Encode(text)), text);
    EXPECT_EQ(ChatMediaText::Decode({}), "");
    EXPECT_EQ(ChatMediaText::Encode(QString(65536, 'a')).size(), 65536);
    EXPECT_THROW(ChatMediaText::Encode(QString(65537, 'a'), 100'000), std::invalid_argument);
    EXPECT_THROW(ChatMediaText::Encode(QString(1001, 'a'), 1000), std::invalid_argument);
    EXPECT_THROW(ChatMediaText::Encode(" \n"), std::invalid_argument);
    EXPECT_THROW(ChatMediaText::Encode(text.chopped(1)), std::invalid_argument) << "half an emoji";
    for (const QByteArray& payload : {QByteArray("a\x80"), QByteArray("a\xD8"), QByteArray(65537, 'a')})
        EXPECT_EQ(ChatMediaText::Decode(payload), "متن پیام قابل نمایش نیست.");
}

TEST(PrivateChatOptions, OnlyAPlainSecureAddressIsUsedAndNamesTheStore) {
    for (const QString& address : {"ws://chat.example/ws", "wss://me:word@chat.example/ws", "wss://chat.example/ws?a=b",
                                   "wss://chat.example/ws#a", "/ws"})
        EXPECT_THROW(PrivateChatOptions{.ServerUrl = address}.Validate(), std::runtime_error) << address.toStdString();
    PrivateChatOptions options{.ServerUrl = "wss://chat.example/ws"};
    EXPECT_NO_THROW(options.Validate());
    const QString path = options.DatabasePath("/data", 7);
    EXPECT_THAT(path.toStdString(), testing::MatchesRegex("/data/PrivateChat/[0-9A-F]{64}/user-7.sqlite"));
    EXPECT_THROW(options.DatabasePath("/data", 0), std::out_of_range);
    options.CacheEpoch = "2";
    EXPECT_NE(options.DatabasePath("/data", 7), path);
}

} // namespace
} // namespace Dravelin::PrivateChat
