#include "protocol/records/Customize.h"

namespace Dravelin {

QList<CustomizeImage> CustomizationPictures() {
    struct Run {
        int category;
        const char* keyPrefix;
        int count;
    };
    constexpr Run runs[] = {{0, "avatar/", 60}, {1, "frame/", 12}, {2, "tombstone/", 8}, {3, "emoji-preview/", 16}};

    QList<CustomizeImage> pictures;
    for (const Run& run : runs)
        for (int id = 0; id < run.count; ++id)
            pictures.append({run.category, id, run.keyPrefix + QString::number(id)});
    return pictures;
}

} // namespace Dravelin
