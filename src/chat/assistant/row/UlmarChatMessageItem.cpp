#include "chat/assistant/row/UlmarChatMessageItem.h"

#include "chat/assistant/images/UlmarChatImageActions.h"
#include "chat/assistant/images/UlmarChatImageDownload.h"
#include "protocol/assistant/WireMessage.h"
#include "ui/Browser.h"
#include "ui/text/InteractionText.h"

#include <QBuffer>

namespace Dravelin::Assistant {

QML_COMPONENT(UlmarChatMessageItem)

namespace {

constexpr qsizetype LongestLink = 4096;

/// The address as it can be shown and opened, or nothing.
QString WebAddress(const QString& text) {
    const auto isControl = [](QChar character) { return character.category() == QChar::Other_Control; };
    if (text.size() > LongestLink || std::ranges::any_of(text, isControl))
        return {};
    const QUrl url(text, QUrl::StrictMode);
    const bool isWeb = url.scheme() == "http" || url.scheme() == "https";
    return isWeb && url.isValid() && !url.host().isEmpty() ? url.toString(QUrl::FullyEncoded) : QString();
}

/// Gives a text for the player. It goes on when the row is gone: what was to be saved is saved.
Task<QString> HandOver(QImage image, QString fileName, bool share) {
    const QByteArray png = co_await RunInBackground([image] {
        QBuffer buffer;
        image.save(&buffer, "PNG");
        return buffer.data();
    });
    const Completion<QString> outcome;
    const auto act = share ? &UlmarChatImageActions::Share : &UlmarChatImageActions::Save;
    act(png, fileName, [outcome](bool, const QString& message) { outcome.TrySet(message); });
    co_return co_await outcome;
}

} // namespace

void UlmarChatMessageItem::Bind(const QString& from, const QString& text, const QString& url, Delivery state) {
    m_download.End();
    m_action.End();
    ReleaseImage();
    m_imageUrl.clear();
    imageStatus.clear();
    sender = from;
    body = InteractionText::FromRight(text);
    link = WebAddress(url);
    time = Time::UtcNow().toLocalTime().toString("HH:mm");
    delivery = state;
    emit published();
}

void UlmarChatMessageItem::BindImage(const QString& url, const QString& fileName) {
    m_imageUrl = url;
    m_imageFileName = fileName;
    ReloadImage();
}

QString UlmarChatMessageItem::DeliveryText() const {
    switch (delivery) {
    case NotOurs: break;
    case Waiting: return "ارسال شد؛ منتظر پاسخ…";
    case Answered: return "پاسخ دریافت شد";
    case Refused: return "سرور درخواست را نپذیرفت";
    case Unconfirmed: return "اتصال قطع شد؛ دریافت پاسخ تأیید نشده است";
    }
    return {};
}

void UlmarChatMessageItem::OpenLink() {
    OpenInBrowser(link);
}

void UlmarChatMessageItem::SetImageState(const QString& status, bool retry) {
    imageStatus = status;
    canReload = retry;
    emit published();
}

void UlmarChatMessageItem::ReloadImage() {
    if (IsActive())
        Forget(LoadImage());
    else
        EvictImage();
}

Task<> UlmarChatMessageItem::LoadImage() {
    const Scope load = m_download.Begin({});
    ReleaseImage();
    SetImageState("در حال دریافت تصویر…", false);
    try {
        KeepImage(co_await load(UlmarChatImageDownload::DownloadAsync(m_imageUrl, load.Token())));
    } catch (const DataFormatError& error) {
        SetImageState(error.what(), IsImageUrl(m_imageUrl));
    } catch (const std::exception&) {
        load.ThrowIfOver();
        SetImageState("دریافت تصویر ناموفق بود. دوباره تلاش کنید.", true);
    }
}

void UlmarChatMessageItem::KeepImage(const QImage& image) {
    while (LiveImages.size() >= MaxLiveImages)
        LiveImages.first()->EvictImage();
    LiveImages += this;
    m_image = image;
    SetImageState("تصویر آماده است.", false);
}

void UlmarChatMessageItem::EvictImage() {
    ReleaseImage();
    SetImageState("برای مشاهده دوباره، تصویر را دریافت کنید.", true);
}

void UlmarChatMessageItem::ReleaseImage() {
    LiveImages.removeOne(this);
    m_image = {};
}

Task<> UlmarChatMessageItem::RunImageAction(bool share) {
    if (m_image.isNull() || actionPending)
        co_return;
    const Scope action = m_action.Begin({});
    Publish(actionPending, true);
    const auto reset = action.AtEnd([this] { Publish(actionPending, false); });
    SetImageState(share ? "در حال باز کردن اشتراک‌گذاری…" : "در حال ذخیره تصویر…", false);
    QString outcome;
    try {
        outcome = co_await action(HandOver(m_image, m_imageFileName, share));
    } catch (const std::exception&) {
        action.ThrowIfOver();
        outcome = "ذخیره یا اشتراک‌گذاری انجام نشد. دوباره تلاش کنید.";
    }
    SetImageState(outcome, m_image.isNull());
}

void UlmarChatMessageItem::OnHidden() {
    if (!m_imageUrl.isEmpty())
        EvictImage();
}

} // namespace Dravelin::Assistant
