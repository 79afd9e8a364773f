#pragma once

#include "localserver/assets/PublishedAssets.h"

#include <QObject>

namespace Dravelin::Local {

struct Response;
class Services;

/// Serves a folder of art as an asset catalogue: at first the art that the build made.
class AssetHost : public QObject {
public:
    /// The paths of everything it serves, and of the files that the catalogue lists, begin with these.
    static constexpr auto Path = "assets/Android/";
    static constexpr auto FilesPath = "assets/Android/files/";

    explicit AssetHost(Services& services);

    /// The folder is read when a client next asks.
    void Publish(const QString& folder);

private:
    const PublishedAssets& Published();
    Response File(const QString& sha256);

    AssetDeliveryOptions m_clientOptions;
    QStringList m_folders;
    std::optional<PublishedAssets> m_published;
};

} // namespace Dravelin::Local
