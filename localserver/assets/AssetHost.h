#pragma once

#include "localserver/assets/PublishedAssets.h"

namespace Dravelin::Local {

class HttpServer;
struct Response;

/// Serves a folder of art as an asset catalogue: at first the art that the build made. Owned by `LocalServers`.
class AssetHost {
public:
    /// The paths of everything it serves, and of the files that the catalogue lists, begin with these.
    static constexpr auto Path = "assets/Android/";
    static constexpr auto FilesPath = "assets/Android/files/";

    AssetHost(HttpServer& https, const QString& pin);

    /// The folder is read when a client next asks.
    void Publish(const QString& folder);
    /// What leads a client here. They work only with `DevelopmentSettings::editor`.
    const AssetDeliveryOptions& ClientOptions() const { return m_clientOptions; }

private:
    const PublishedAssets& Published();
    Response File(const QString& sha256);

    AssetDeliveryOptions m_clientOptions;
    QString m_folder;
    std::optional<PublishedAssets> m_published;
};

} // namespace Dravelin::Local
