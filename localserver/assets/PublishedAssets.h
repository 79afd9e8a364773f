#pragma once

#include "assets/AssetDeliveryOptions.h"

#include <QHash>

namespace Dravelin::Local {

/// Folders of art in the form in which it is delivered. Each file lies under its key ("avatar/12.png"), and the
/// manifest's tables follow from the keys.
struct PublishedAssets {
    QByteArray catalog;
    QByteArray manifest;
    /// Where the file with each hash lies.
    QHash<QString, QString> paths;

    /// Version, label and manifest address are those that `client` expects. A missing folder is an empty one.
    static PublishedAssets Of(const QStringList& folders, const AssetDeliveryOptions& client);
};

} // namespace Dravelin::Local
