#pragma once

#include "assets/AssetDeliveryException.h"
#include "core/Record.h"

namespace Dravelin {

/// The `format` of the catalogue, the manifest and the emoji animations that this client reads.
inline constexpr int AssetFormat = 1;
inline constexpr qsizetype MaxAssetDocumentBytes = 16 * 1024 * 1024;

/// Reads one of the delivered JSON documents. Throws an AssetDeliveryException that calls it by `name`.
template <class Document>
Document ReadAssetDocument(const QByteArray& json, const char* name, qsizetype maxBytes = MaxAssetDocumentBytes) {
    try {
        auto document = FromJson<Document>(ParseJson(json, {.maxBytes = maxBytes, .maxDepth = 8}));
        if (document.format != AssetFormat)
            throw JsonError("its format is not known");
        return document;
    } catch (const JsonError& error) {
        throw AssetDeliveryException(QString("The %1 cannot be read: %2").arg(name, error.what()));
    }
}

} // namespace Dravelin
