#include "chat/assistant/images/UlmarChatImageDownload.h"

#include "api/Download.h"
#include "assets/content/Asset.h"
#include "protocol/assistant/WireMessage.h"

#include <QScopeGuard>
#include <QtEndian>

namespace Dravelin::Assistant::UlmarChatImageDownload {

namespace {

/// Main thread only.
class FreeSlots {
public:
    Task<> Take(CancellationToken token) {
        ThrowIfCancelled(token);
        while (m_count == 0)
            co_await WaitOrCancel(m_oneIsFree, token);
        --m_count;
    }
    void Give() {
        ++m_count;
        std::exchange(m_oneIsFree, {}).TrySet();
    }

private:
    int m_count = Slots;
    Completion<> m_oneIsFree;
};

FreeSlots freeSlots;

QSize PngSize(const QByteArray& bytes) {
    static const QByteArray firstChunk("\0\0\0\x0dIHDR", 8);
    if (bytes.sliced(8, 8) != firstChunk)
        return {};
    return {qFromBigEndian<qint32>(bytes.data() + 16), qFromBigEndian<qint32>(bytes.data() + 20)};
}

/// Walks from segment to segment until one tells the size.
QSize JpegSize(const QByteArray& bytes) {
    const auto at = [&](qsizetype place) { return place < bytes.size() ? int(uchar(bytes[place])) : -1; };
    const auto shortAt = [&](qsizetype place) { return at(place) << 8 | at(place + 1); };
    qsizetype place = 2;
    while (at(place) == 0xff) {
        while (at(place) == 0xff)
            ++place;
        const int marker = at(place++);
        if (marker == 0x01 || (marker >= 0xd0 && marker <= 0xd7))
            continue;
        const bool isPicture = marker <= 0x00 || (marker >= 0xd8 && marker <= 0xda);
        const int length = shortAt(place);
        if (isPicture || length < 2 || place + length > bytes.size())
            return {};
        // Baseline and progressive; the decoder knows no other kind.
        if (marker == 0xc0 || marker == 0xc2)
            return length >= 8 && at(place + 2) == 8 ? QSize(shortAt(place + 5), shortAt(place + 3)) : QSize();
        const bool isTable = marker == 0xc4 || marker == 0xc8 || marker == 0xcc;
        if (marker >= 0xc0 && marker <= 0xcf && !isTable)
            return {};
        place += length;
    }
    return {};
}

QImage Decode(const QByteArray& bytes) {
    const std::optional<QSize> size = TryReadDimensions(bytes);
    if (!size)
        throw DataFormatError("فقط تصویر PNG یا JPEG با ابعاد مجاز قابل نمایش است.");
    QImage picture;
    try {
        picture = DecodeSprite(bytes, MaxDimension);
    } catch (const std::exception&) {
    }
    if (picture.size() != *size)
        throw DataFormatError("داده تصویر معتبر نیست.");
    return picture;
}

} // namespace

std::optional<QSize> TryReadDimensions(const QByteArray& bytes) {
    if (bytes.size() < 24 || bytes.size() > MaxEncodedBytes)
        return std::nullopt;
    QSize size;
    if (bytes.startsWith("\x89PNG\r\n\x1a\n"))
        size = PngSize(bytes);
    else if (bytes.startsWith("\xff\xd8"))
        size = JpegSize(bytes);
    const bool isAllowed = size.width() >= 1 && size.width() <= MaxDimension && size.height() >= 1 &&
                           size.height() <= MaxDimension && size.width() * size.height() <= MaxPixels;
    return isAllowed ? std::optional(size) : std::nullopt;
}

Task<QImage> DownloadAsync(QString url, CancellationToken token) {
    if (!IsImageUrl(url))
        throw DataFormatError("نشانی تصویر معتبر نیست.");
    co_await freeSlots.Take(token);
    const auto leave = qScopeGuard([] { freeSlots.Give(); });

    HttpRequest request = DownloadRequest(url);
    request.headers = {{"Cache-Control", "no-cache, no-store, max-age=0"},
                       {"Pragma", "no-cache"},
                       {"Accept", "image/png, image/jpeg"}};
    request.timeout = std::chrono::seconds(20);
    request.maxBodyBytes = MaxEncodedBytes;
    request.redirectLimit = 0;
    const HttpResponse response = co_await SendHttp(request, token);

    ThrowIfCancelled(token);
    if (response.outcome == HttpOutcome::TooLarge)
        throw DataFormatError("حجم تصویر بیش از ۸ مگابایت است.");
    if (!response.IsSuccess() || response.status != 200)
        throw DataFormatError("دریافت تصویر ناموفق بود؛ نشانی مستقیم تصویر لازم است.");
    co_return co_await RunInBackground([body = response.body] { return Decode(body); });
}

} // namespace Dravelin::Assistant::UlmarChatImageDownload
