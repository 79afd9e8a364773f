#pragma once

#include "core/Record.h"

namespace Dravelin {

struct PublicCardImage {
    int ImageCode = 0;
    /// The delivered picture's key.
    QString CatalogKey;
    RECORD(ImageCode, CatalogKey)
};

/// The pictures of the cards that are won in public competitions, as cards.json lists them.
struct PublicCardImageMap {
    QList<PublicCardImage> Images;

    static const PublicCardImageMap& Own();
    /// Empty for a code that is unknown, or stands for two pictures.
    QString Find(int code) const;
};

} // namespace Dravelin
