#pragma once

#include "core/Record.h"
#include "protocol/rooms/GameKinds.h"

namespace Dravelin::NewScenariosClient {

/// What a room has set apart from its scenario's defaults. The same record is kept on the device as a preset.
struct InteractionRoomSettingsSnapshot {
    static constexpr qsizetype MaximumBytes = 8'192;
    static constexpr qsizetype MaximumEntries = 128;

    int Version = 1;
    int ScenarioId = 0;
    QMap<QString, int> Numbers;
    QMap<QString, bool> Rules;

    /// Both throw a JsonError for what breaks the limits.
    QString Encode() const;
    static InteractionRoomSettingsSnapshot Decode(QStringView encoded);

    bool operator==(const InteractionRoomSettingsSnapshot&) const = default;
    std::string_view Contradiction() const;
    RECORD(Version | Present() | Within(1, 1), ScenarioId | Present() | Within(0, GameMode::LastNewer),
           Numbers | Present(), Rules | Present())
};

} // namespace Dravelin::NewScenariosClient
