#include "guide/pictures/GuideImages.h"

#include "api/Download.h"
#include "assets/AssetDeliveryService.h"
#include "core/AsyncGate.h"
#include "media/AssetSource.h"
#include "protocol/rooms/GameKinds.h"

#include <QScopeGuard>
#include <QUrl>

namespace Dravelin::Guide {

QML_COMPONENT(GuideImages)

namespace {

AsyncGate downloads(GuideImages::Downloads);

std::optional<QString> KeyOf(const AssetCatalogRegistry& catalogue, int preset, int scenario, bool isRole) {
    if (isRole) {
        const bool isModern = GameMode::MayBeNewer(scenario) || catalogue.HasModernRoleImages(scenario);
        return catalogue.TryGetRoleImageKey(isModern, scenario, preset);
    }
    const auto newer = catalogue.TryGetScenarioImageKey(preset);
    return newer ? newer : catalogue.TryGetLegacyScenarioImageKey(preset);
}

QString AddressOf(const QString& text) {
    const QUrl url(text.trimmed());
    const bool isOfTheWeb = url.scheme() == "https" || url.scheme() == "http";
    if (!url.isValid() || !isOfTheWeb || url.host().isEmpty() || url.authority().contains('@'))
        throw std::runtime_error("Invalid image URL.");
    return url.toString(QUrl::FullyEncoded);
}

QImage Decode(const QByteArray& content) {
    const QImage picture = DecodeSprite(content, GuideImages::MaxSide);
    if (std::max(picture.width(), picture.height()) <= GuideImages::KeptSide)
        return picture;
    const QSize size = picture.size().scaled(GuideImages::KeptSide, GuideImages::KeptSide, Qt::KeepAspectRatio);
    return picture.scaled(size.expandedTo({1, 1}), Qt::IgnoreAspectRatio, Qt::SmoothTransformation);
}

Task<QImage> Load(QString address, CancellationToken token) {
    if (!co_await downloads.Enter(token))
        throw OperationCancelled();
    const auto leave = qScopeGuard([] { downloads.Leave(); });

    HttpRequest request = DownloadRequest(address);
    request.timeout = std::chrono::seconds(20);
    request.maxBodyBytes = GuideImages::MaxDownloadBytes;
    request.redirectLimit = 3;
    const HttpResponse response = co_await SendHttp(request, token);
    ThrowIfCancelled(token);
    if (!response.IsSuccess())
        throw std::runtime_error("Guide image unavailable.");
    co_return co_await RunInBackground([body = response.body] { return Decode(body); });
}

} // namespace

struct GuideImages::Entry {
    explicit Entry(const QString& webAddress) : address(webAddress), picture(Share(Load(address, request.Token()))) {}

    bool IsKept() const { return bytes > 0; }

    const QString address;
    const CancellationSource request;
    const Completion<QImage> picture;
    int holders = 0;
    /// When it was last taken or given back.
    qint64 used = 0;
    /// 0 while it is not there.
    qint64 bytes = 0;
};

Task<GuideImageLease> GuideImages::Acquire(GuideImage image, int scenario, bool isRole, CancellationToken token) {
    ThrowIfCancelled(token);
    if (image.Preset) {
        AssetDeliveryService* assets = FindReadyAssets();
        const auto key = assets ? KeyOf(*assets->Registry(), *image.Preset, scenario, isRole) : std::nullopt;
        if (!key)
            throw std::runtime_error("Guide image has no mapping.");
        const auto lease = std::make_shared<AssetLease<Sprite>>(co_await assets->AcquireAsync<Sprite>(*key, token));
        co_return {lease->Asset(), lease};
    }

    const std::shared_ptr<Entry> entry = Find(AddressOf(image.Url));
    ++entry->holders;
    const std::shared_ptr<void> hold(entry.get(), [self = QPointer(this), entry](void*) {
        --entry->holders;
        if (self)
            self->Release(entry);
    });
    const QImage picture = co_await WaitOrCancel(entry->picture, token);
    entry->bytes = picture.sizeInBytes();
    co_return {picture, hold};
}

std::shared_ptr<GuideImages::Entry> GuideImages::Find(const QString& address) {
    std::shared_ptr<Entry>& entry = m_entries[address];
    if (!entry)
        entry = std::make_shared<Entry>(address);
    entry->used = ++m_clock;
    return entry;
}

void GuideImages::Release(const std::shared_ptr<Entry>& entry) {
    entry->used = ++m_clock;
    const auto place = m_entries.find(entry->address);
    if (entry->holders == 0 && !entry->IsKept() && place != m_entries.end() && place->second == entry) {
        entry->request.Cancel();
        m_entries.erase(place);
    }
    Trim();
}

void GuideImages::Trim() {
    qint64 bytes = 0;
    std::vector<std::shared_ptr<Entry>> idle;
    for (const auto& [address, entry] : m_entries) {
        bytes += entry->bytes;
        if (entry->holders == 0)
            idle.push_back(entry);
    }
    std::ranges::sort(idle, {}, &Entry::used);
    for (const std::shared_ptr<Entry>& entry : idle) {
        if (bytes <= KeptBytes && m_entries.size() <= KeptCount)
            return;
        bytes -= entry->bytes;
        m_entries.erase(entry->address);
    }
}

void GuideImages::Dispose() {
    for (const auto& [address, entry] : std::exchange(m_entries, {}))
        entry->request.Cancel();
}

} // namespace Dravelin::Guide
