#include "media/achievements/PublicCardImageMap.h"

#include "core/Files.h"

namespace Dravelin {

const PublicCardImageMap& PublicCardImageMap::Own() {
    static const PublicCardImageMap own = [] {
        const auto file = ReadFile(":/qml/Dravelin/Media/achievements/cards.json");
        return PublicCardImageMap{FromJson<QList<PublicCardImage>>(ParseJson(file.value_or("[]")))};
    }();
    return own;
}

QString PublicCardImageMap::Find(int code) const {
    QString found;
    for (const PublicCardImage& image : Images) {
        if (image.ImageCode != code)
            continue;
        if (!found.isEmpty())
            return {};
        found = image.CatalogKey;
    }
    return found;
}

} // namespace Dravelin
