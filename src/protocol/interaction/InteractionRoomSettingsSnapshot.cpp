#include "protocol/interaction/InteractionRoomSettingsSnapshot.h"

#include "protocol/interaction/InteractionCodec.h"

namespace Dravelin::NewScenariosClient {
namespace {

bool IsSettingKey(const QString& key) {
    const auto isAllowed = [](QChar unit) {
        return unit.unicode() < 0x80 && (unit.isLetterOrNumber() || unit == u'-' || unit == u'.');
    };
    return !key.isEmpty() && key.size() <= 96 && std::ranges::all_of(key, isAllowed);
}

} // namespace

QString InteractionRoomSettingsSnapshot::Encode() const {
    if (Numbers.size() + Rules.size() > MaximumEntries)
        throw JsonError("Too many room settings.");
    return InteractionCodec::Encode(*this, MaximumBytes);
}

InteractionRoomSettingsSnapshot InteractionRoomSettingsSnapshot::Decode(QStringView encoded) {
    return FromJson<InteractionRoomSettingsSnapshot>(InteractionCodec::DecodeObject(encoded, MaximumBytes),
                                                     Binding::Exact);
}

std::string_view InteractionRoomSettingsSnapshot::Contradiction() const {
    if (Numbers.size() + Rules.size() > MaximumEntries)
        return "has too many settings";
    const bool areKeys =
        std::ranges::all_of(Numbers.keys(), IsSettingKey) && std::ranges::all_of(Rules.keys(), IsSettingKey);
    return areKeys ? "" : "has a setting with no proper key";
}

} // namespace Dravelin::NewScenariosClient
