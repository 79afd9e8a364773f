#include "api/ApiOptions.h"
#include "assistant/AssistantSettings.h"
#include "chat/assistant/images/UlmarChatImageDownload.h"
#include "core/Setting.h"
#include "tests/support/assets/ErrorText.h"
#include "tests/support/assets/SampleArt.h"
#include "tests/support/local/LocalServersTest.h"

#include <QtEndian>

namespace Dravelin::Assistant {
namespace {

using Local::Fault;
using Local::Response;
namespace Download = UlmarChatImageDownload;

constexpr auto NoPicture = "فقط تصویر PNG یا JPEG با ابعاد مجاز قابل نمایش است.";
constexpr auto Damaged = "داده تصویر معتبر نیست.";
constexpr auto TooLarge = "حجم تصویر بیش از ۸ مگابایت است.";
constexpr auto NotReceived = "دریافت تصویر ناموفق بود؛ نشانی مستقیم تصویر لازم است.";

QByteArray Hex(const char* digits) {
    return QByteArray::fromHex(digits);
}

QByteArray Big(int number) {
    QByteArray bytes(4, '\0');
    qToBigEndian(number, bytes.data());
    return bytes;
}

QByteArray PngHeader(int width, int height) {
    return "\x89PNG\r\n\x1a\n" + Hex("0000000d49484452") + Big(width) + Big(height) + "\x08\x06";
}

/// `frame` is the marker of the kind of JPEG.
QByteArray JpegHeader(const char* frame, int width, int height, int bits = 8) {
    return Hex("ffd8ffe00004abcdffff01ffc40003ff") + Hex(frame) + Hex("0011") + char(bits) + Big(height).last(2) +
           Big(width).last(2) + QByteArray(10, '\0');
}

TEST(PictureHeader, TellsTheSizeOfWhatMayBeDecoded) {
    struct Case {
        QByteArray bytes;
        std::optional<QSize> size;
    };
    const QSize largest(4096, 1024);
    const std::vector<Case> cases{
        {PngHeader(4096, 1024), largest},
        {PngHeader(4096, 1025), {}},
        {PngHeader(4097, 1), {}},
        {PngHeader(-4, -4), {}},
        {PngHeader(0, 8), {}},
        {PngHeader(8, 8).replace("IHDR", "IDAT"), {}},
        {PngHeader(8, 8).first(23), {}},
        {JpegHeader("ffc0", 4096, 1024), largest},
        {JpegHeader("ffc2", 4096, 1024), largest},
        {JpegHeader("ffc2", 4096, 1025), {}},
        {JpegHeader("ffc0", 8, 8, 12), {}},
        {JpegHeader("ffc3", 8, 8), {}},
        {JpegHeader("ffc9", 8, 8), {}},
        {JpegHeader("ffda", 8, 8), {}},
        {JpegHeader("ffc0", 8, 8).first(24), {}},
        {Hex("ffd8") + QByteArray(30, '\xff'), {}},
        {Hex("ffd8ffe0ffff") + QByteArray(30, '\0'), {}},
        {Hex("ffd8ffe00000") + QByteArray(30, '\0'), {}},
        {QByteArray(30, 'G'), {}},
    };
    for (const Case& each : cases)
        EXPECT_EQ(Download::TryReadDimensions(each.bytes), each.size) << each.bytes.toHex(' ').toStdString();
}

class PictureDownload : public LocalServersTest {
public:
    QString Url(const QString& path = "picture") { return Https().BaseUrl() + path; }
    void Serve(const QByteArray& bytes) {
        Https().Route("GET", "picture", [bytes](const Local::Request&) { return Response::Bytes(bytes); });
    }
    QString ErrorOf(const QString& url) { return ErrorText(*this, Download::DownloadAsync(url, {})); }
};

TEST_F(PictureDownload, GivesThePictureAndTellsNothingOfTheAccount) {
    const QByteArray png = FlatPng(Qt::red, 30);
    Serve(png + QByteArray(Download::MaxEncodedBytes - png.size(), '\0'));
    EXPECT_EQ(Await(Download::DownloadAsync(Url(), {})).size(), QSize(30, 30));
    const auto headers = Https().Requests("picture").value(0).headers;
    EXPECT_THAT(headers.keys(), testing::UnorderedElementsAre("host", "accept", "cache-control", "pragma"));
}

TEST_F(PictureDownload, WhatIsNoSmallPictureCostsOnlyItself) {
    Https().SetFault("endless", Fault::Endless());
    Https().SetFault("moved", Fault::Answer(Response::Status(302).WithHeader("Location", Url().toUtf8())));
    Https().SetFault("missing", Fault::Status(404));

    Https().SetFault("rubbish", Fault::Rubbish());
    Serve(FlatPng(Qt::red, 30));
    EXPECT_EQ(ErrorOf("http://127.0.0.1/"), "نشانی تصویر معتبر نیست.");
    EXPECT_EQ(ErrorOf(Url("endless")), TooLarge);
    EXPECT_EQ(ErrorOf(Url("moved")), NotReceived);
    EXPECT_EQ(ErrorOf(Url("missing")), NotReceived);
    EXPECT_EQ(ErrorOf(Url("rubbish")), NoPicture);
    EXPECT_EQ(ErrorOf(Url()), "");

    Serve(FlatPng(Qt::red, 30).replace(Big(30), Big(40)));
    EXPECT_EQ(ErrorOf(Url()), Damaged);
}

TEST_F(PictureDownload, TheAssistantsOwnHostIsTrustedByItsPins) {
    Serve(FlatPng(Qt::red));
    const QStringList pins = std::exchange(Setting<ApiOptions>(), {}).endpoints[0].hosts[0].pinnedPublicKeyHashes;
    EXPECT_EQ(ErrorOf(Url()), NotReceived);
    Setting<AssistantSettings>() = {.addresses = {"wss://127.0.0.1/chat"}, .PinnedPublicKeyHashes = pins};
    EXPECT_EQ(ErrorOf(Url()), "");
    Setting<AssistantSettings>().addresses = {"wss://example.org/chat"};
    EXPECT_EQ(ErrorOf(Url()), NotReceived);
}

TEST_F(PictureDownload, TwoRunAtATimeAndAWaitingOneCanBeCancelled) {
    Serve(FlatPng(Qt::red));
    Https().SetFault("picture", Fault::Late(), 2);
    const auto first = Share(Download::DownloadAsync(Url(), {}));
    CancellationSource second;
    const auto cancelled = Share(Download::DownloadAsync(Url(), second.Token()));
    CancellationSource third;
    const auto neverSent = Share(Download::DownloadAsync(Url(), third.Token()));
    const auto last = Share(Download::DownloadAsync(Url(), {}));
    ASSERT_TRUE(WaitFor([&] { return Https().LateAnswerCount() == 2; }));

    third.Cancel();
    ASSERT_TRUE(WaitFor([&] { return neverSent.IsDone(); }));
    EXPECT_THROW(neverSent.Result(), OperationCancelled);
    EXPECT_EQ(Https().Requests("picture").size(), 2);
    EXPECT_FALSE(last.IsDone());
    second.Cancel();
    ASSERT_TRUE(WaitFor([&] { return last.IsDone(); }));
    EXPECT_FALSE(last.Result().isNull());
    EXPECT_THROW(cancelled.Result(), OperationCancelled);
    Https().ReleaseLateAnswers();
    ASSERT_TRUE(WaitFor([&] { return first.IsDone(); }));
}

} // namespace
} // namespace Dravelin::Assistant
