#include "net/chat/ProfanityFilter.h"

#include "core/Files.h"

namespace Dravelin {

QML_COMPONENT(ProfanityFilter)

void ProfanityFilter::LoadProfanityList() {
    const std::optional<QByteArray> list = ReadFile(listPath);
    if (!list)
        return Log::Error("RoomChat", "Profanity list file not found: " + listPath);
    for (const QString& line : QString::fromUtf8(*list).split(u'\n')) {
        if (const QString word = line.trimmed(); !word.isEmpty())
            profanitySet.insert(word);
    }
    isLoaded = true;
}

bool ProfanityFilter::ContainsProfanity(const QString& input, QString* foundWord) const {
    if (!isLoaded)
        Log::Error("RoomChat", "Profanity list not loaded!");
    const auto found = std::ranges::find_if(profanitySet, [&](const QString& word) { return input.contains(word); });
    const bool isFound = found != profanitySet.end();
    if (foundWord)
        *foundWord = isFound ? *found : QString();
    return isFound;
}

} // namespace Dravelin
