#include "localserver/assets/AssetHost.h"

#include "assets/catalog/AssetCatalog.h"
#include "core/Files.h"
#include "localserver/service/Services.h"

namespace Dravelin::Local {

AssetHost::AssetHost(Services& services) : m_folders{ArtFolder() + "/delivered", ArtFolder() + "/scenarios"} {
    const QString catalogPath = QString("%1catalog_%2.json").arg(Path, m_clientOptions.ExpectedCatalogVersion);
    HttpServer& https = services.Https();
    m_clientOptions.Enabled = true;
    m_clientOptions.CatalogUrl = https.BaseUrl() + catalogPath;
    m_clientOptions.PinnedPublicKeyHashes = {services.Pin()};
    services.clientSettings["assets"] = ToJson(m_clientOptions);

    https.Route("GET", catalogPath,
                [this](const Request&) { return Response::Bytes(Published().catalog, "application/json"); });
    https.Route("GET", AssetCatalog::HashPathOf(catalogPath),
                [this](const Request&) { return Response::Text(Sha256Of(Published().catalog)); });
    https.Route("GET", QString(FilesPath) + "{hash}",
                [this](const Request& request) { return File(request.Value("hash")); });
}

void AssetHost::Publish(const QString& folder) {
    m_folders = {folder};
    m_published.reset();
}

const PublishedAssets& AssetHost::Published() {
    if (!m_published)
        m_published = PublishedAssets::Of(m_folders, m_clientOptions);
    return *m_published;
}

Response AssetHost::File(const QString& sha256) {
    const PublishedAssets& published = Published();
    if (!published.paths.contains(sha256))
        return sha256 == Sha256Of(published.manifest) ? Response::Bytes(published.manifest) : Response::Status(404);
    const auto content = ReadFile(published.paths[sha256]);
    return content ? Response::Bytes(*content) : Response::Status(404);
}

} // namespace Dravelin::Local
