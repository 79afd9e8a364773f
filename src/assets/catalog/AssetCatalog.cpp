#include "assets/catalog/AssetCatalog.h"

#include <QSet>
#include <openssl/sha.h>

namespace Dravelin {

QString Sha256Of(const QByteArray& content) {
    QByteArray digest(SHA256_DIGEST_LENGTH, Qt::Uninitialized);
    SHA256(reinterpret_cast<const uchar*>(content.constData()), content.size(),
           reinterpret_cast<uchar*>(digest.data()));
    return QString::fromLatin1(digest.toHex());
}

bool IsSha256(const QString& text) {
    const auto isDigit = [](QChar c) { return (c >= u'0' && c <= u'9') || (c >= u'a' && c <= u'f'); };
    return text.size() == 2 * SHA256_DIGEST_LENGTH && std::ranges::all_of(text, isDigit);
}

AssetCatalog AssetCatalog::Parse(const QByteArray& json) {
    auto catalog = ReadAssetDocument<AssetCatalog>(json, "catalog");
    QSet<QString> addresses;
    for (const AssetFile& file : std::as_const(catalog.files)) {
        if (file.address.isEmpty() || addresses.contains(file.address))
            throw AssetDeliveryException("Catalog addresses must be nonempty and unique.");
        if (!IsSha256(file.sha256) || file.size < 1 || file.size > AssetFile::MaxBytes)
            throw AssetDeliveryException("Invalid size or hash in the catalog: " + file.address);
        addresses.insert(file.address);
    }
    return catalog;
}

QString AssetCatalog::HashPathOf(const QString& catalogPath) {
    return catalogPath.left(catalogPath.lastIndexOf('.')) + ".hash";
}

} // namespace Dravelin
