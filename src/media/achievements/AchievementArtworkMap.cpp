#include "media/achievements/AchievementArtworkMap.h"

#include "core/Files.h"

namespace Dravelin::Achievements {

const AchievementArtworkMap& AchievementArtworkMap::Own() {
    static const AchievementArtworkMap own = [] {
        const auto file = ReadFile(":/qml/Dravelin/Media/achievements/artwork.json");
        return AchievementArtworkMap{FromJson<QList<AchievementArtwork>>(ParseJson(file.value_or("[]")))};
    }();
    return own;
}

const AchievementArtwork* AchievementArtworkMap::Find(const QString& code) const {
    const auto found = std::ranges::find(Entries, code, &AchievementArtwork::Code);
    return found == Entries.end() ? nullptr : &*found;
}

} // namespace Dravelin::Achievements
