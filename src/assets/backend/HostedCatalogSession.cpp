#include "assets/backend/HostedCatalogSession.h"

#include "core/Concurrently.h"
#include "core/Time.h"
#include "engine/platform/Platform.h"
#include "transport/http/HttpTransport.h"
#include "transport/http/PinnedCertificateHandler.h"

using namespace std::chrono_literals;

namespace Dravelin {

namespace {

constexpr qint64 MaxHashFileBytes = 256;
constexpr double RetryPauseSeconds = 0.5;
/// With a host that says nothing: when there is nothing to play with yet, and when there is.
constexpr double FirstPatienceSeconds = 30;
constexpr double PatienceSeconds = 5;

} // namespace

HostedCatalogSession::HostedCatalogSession(AssetDeliveryOptions options, const QString& cacheFolder)
    : m_options(std::move(options)), m_catalogUrl(m_options.CatalogUrl), m_cache(cacheFolder) {
    if (!m_options.PinnedPublicKeyHashes.isEmpty())
        m_pins = std::make_shared<PinnedCertificateHandler>("assets", m_options.PinnedPublicKeyHashes);
}

Task<> HostedCatalogSession::OpenAsync(IAssetDeliveryBackend::DownloadProgress report, CancellationToken token) {
    const QString last = co_await RunInBackground([cache = m_cache] { return cache.LastCatalog(); });
    std::exception_ptr problem;
    try {
        const QString current =
            co_await AskForCatalogAsync(last.isEmpty() ? FirstPatienceSeconds : PatienceSeconds, token);
        co_await ReadCatalogAsync(current, token);
        co_await DownloadRequiredAsync(std::move(report), token);
        co_await RunInBackground([cache = m_cache, current] { cache.SetLastCatalog(current); });
        co_await RemoveOtherFilesAsync();
        co_return;
    } catch (const AssetDeliveryException& error) {
        if (last.isEmpty())
            throw;
        Log::Warning("AssetDelivery", QString("The art of the last start is used. ") + error.what());
        problem = std::current_exception();
    }
    try {
        co_await ReadCatalogAsync(last, token);
        co_return;
    } catch (const AssetDeliveryException&) {
    }
    // It is of no use, as after an update of the client, so the next try has more patience with the host.
    co_await RunInBackground([cache = m_cache] { cache.SetLastCatalog({}); });
    // What the player can mend, such as a full device, comes before what the last art lacks.
    std::rethrow_exception(problem);
}

Task<QString> HostedCatalogSession::AskForCatalogAsync(double patienceSeconds, CancellationToken token) {
    QUrl hashUrl = m_catalogUrl;
    hashUrl.setPath(AssetCatalog::HashPathOf(hashUrl.path()));
    const auto patience = CancellationSource::LinkedTo({token});
    Timer limit;
    limit.Start(patienceSeconds, [&patience] { patience.Cancel(); });
    try {
        const QByteArray answer = co_await DownloadAsync({hashUrl, MaxHashFileBytes}, patience.Token());
        const QString hash = QString::fromLatin1(answer).trimmed();
        if (!IsSha256(hash))
            throw AssetDeliveryException("The catalog hash cannot be read.");
        co_return hash;
    } catch (const OperationCancelled&) {
        ThrowIfCancelled(token);
        throw AssetDeliveryException(AddressForLog(hashUrl.toString()) + " does not answer.");
    }
}

Task<> HostedCatalogSession::ReadCatalogAsync(QString hash, CancellationToken token) {
    const auto catalog =
        co_await ReadAsync<AssetCatalog>({m_catalogUrl, MaxAssetDocumentBytes, hash}, &AssetCatalog::Parse, token);
    if (catalog.version != m_options.ExpectedCatalogVersion)
        throw AssetDeliveryException("The catalog is not of the expected version.");
    m_catalog = hash;
    m_files.clear();
    for (const AssetFile& file : catalog.files)
        m_files.insert(file.address, file);

    const auto parse = [](const QByteArray& json) {
        return std::make_shared<const AssetCatalogRegistry>(ReadAssetDocument<AssetManifest>(json, "manifest"));
    };
    m_registry = co_await ReadAsync<decltype(m_registry)>(SourceOf(FileAt(m_options.ManifestAddress)), parse, token);
}

Task<> HostedCatalogSession::DownloadRequiredAsync(IAssetDeliveryBackend::DownloadProgress report,
                                                   CancellationToken token) {
    const QList<AssetFile> missing =
        co_await RunInBackground([cache = m_cache, files = m_files, label = m_options.RequiredLabel] {
            QHash<QString, AssetFile> byHash;
            for (const AssetFile& file : files)
                if (file.labels.contains(label) && !cache.Holds(file))
                    byHash.insert(file.sha256, file);
            return byHash.values();
        });
    ThrowIfCancelled(token);
    if (missing.isEmpty())
        co_return;

    qint64 total = 0;
    for (const AssetFile& file : missing)
        total += file.size;
    const qint64 free = Platform::Current().device->FreeDiskBytes();
    if (free >= 0 && free < total) {
        // Where there is no room for both, the last art makes way, unless even that is too little.
        const auto others = [cache = m_cache, current = CurrentFiles()] { return cache.BytesBeside(current); };
        if (free + co_await RunInBackground(others) < total)
            throw AssetStorageException("There is not enough free space for the game assets.");
        co_await RemoveOtherFilesAsync();
    }

    qint64 downloaded = 0;
    report(downloaded, total);
    co_await Concurrently(missing.size(), m_options.MaxConcurrentLoads, [&](qsizetype index) -> Task<> {
        co_await DownloadAsync(SourceOf(missing[index]), token);
        downloaded += missing[index].size;
        report(downloaded, total);
    });
}

QSet<QString> HostedCatalogSession::CurrentFiles() const {
    QSet<QString> hashes{m_catalog};
    for (const AssetFile& file : std::as_const(m_files))
        hashes.insert(file.sha256);
    return hashes;
}

Task<> HostedCatalogSession::RemoveOtherFilesAsync() {
    co_await RunInBackground([cache = m_cache, current = CurrentFiles()] { cache.KeepOnly(current); });
}

Task<Asset> HostedCatalogSession::LoadAsync(AssetCatalogEntry entry, CancellationToken token) {
    const AssetFile& file = FileAt(entry.Address);
    const auto decode = [kind = entry.AssetType, path = m_cache.PathOf(file.sha256)](const QByteArray& content) {
        return DecodeAsset(kind, content, path);
    };
    co_return co_await ReadAsync<Asset>(SourceOf(file), decode, token);
}

const AssetFile& HostedCatalogSession::FileAt(const QString& address) const {
    const auto found = m_files.find(address);
    if (found == m_files.end())
        throw AssetDeliveryException("The catalog has no file at the address: " + address);
    return *found;
}

HostedCatalogSession::Source HostedCatalogSession::SourceOf(const AssetFile& file) const {
    return {m_catalogUrl.resolved(QUrl(AssetCatalog::FilesFolder + file.sha256)), file.size, file.sha256};
}

template <class Result>
Task<Result> HostedCatalogSession::ReadAsync(Source source, std::function<Result(const QByteArray&)> decode,
                                             CancellationToken token) {
    std::optional<Result> cached =
        co_await RunInBackground([cache = m_cache, sha256 = source.sha256, maxBytes = source.maxBytes, decode] {
            const auto content = cache.Read(sha256, maxBytes);
            return content ? std::optional(decode(*content)) : std::nullopt;
        });
    if (cached)
        co_return std::move(*cached);

    const QByteArray content = co_await DownloadAsync(source, token);
    co_return co_await RunInBackground([content, decode] { return decode(content); });
}

Task<QByteArray> HostedCatalogSession::DownloadAsync(Source source, CancellationToken token) {
    for (int attempt = 1;; ++attempt) {
        try {
            co_return co_await DownloadOnceAsync(source, token);
        } catch (const AssetStorageException&) {
            throw;
        } catch (const AssetDeliveryException&) {
            if (attempt >= m_options.DownloadAttempts)
                throw;
        }
        co_await Delay(attempt * RetryPauseSeconds, token);
    }
}

Task<QByteArray> HostedCatalogSession::DownloadOnceAsync(Source source, CancellationToken token) {
    ThrowIfCancelled(token);
    const bool isChecked = !source.sha256.isEmpty();
    const HttpRequest request{.url = source.url.toString(QUrl::FullyEncoded),
                              // A large file may take long on a slow line, as long as it keeps coming.
                              .timeout = isChecked ? 0s : 30s,
                              .stallTimeout = 20s,
                              .maxBodyBytes = source.maxBytes,
                              // What no hash vouches for must come from the configured host itself.
                              .redirectLimit = isChecked ? 4 : 0,
                              .certificateHandler = m_pins};
    const HttpResponse response = co_await SendHttp(request, token);
    ThrowIfCancelled(token);
    if (!response.IsSuccess())
        throw AssetDeliveryException(
            QString("%1 cannot be downloaded: %2").arg(AddressForLog(request.url), response.error));

    const auto store = [cache = m_cache, sha256 = source.sha256, content = response.body] {
        return cache.Store(sha256, content);
    };
    if (isChecked && !co_await RunInBackground(store))
        throw AssetDeliveryException("The downloaded file does not match its hash.");
    co_return response.body;
}

} // namespace Dravelin
