#pragma once

#include "protocol/interaction/InteractionRoomSettingsSnapshot.h"

#include <functional>

namespace Dravelin::RoomManagementClient {

/// In which order the rooms are listed.
enum class RoomSortMode { OwnAndClan, Recent, Popular, Score, Random };

/// What an account has chosen about rooms on this device: the order of their list, the names of rooms it was in last,
/// and a preset of settings for each scenario. An operation without an account throws; the error's text is for the
/// player.
class RoomLocalPreferences {
public:
    using Snapshot = NewScenariosClient::InteractionRoomSettingsSnapshot;

    static constexpr qsizetype MostRecent = 50;

    /// Kept enciphered on the device.
    static RoomLocalPreferences& Local();

    RoomLocalPreferences(std::function<std::optional<QString>(const QString& key)> read,
                         std::function<void(const QString& key, const QString& text)> write)
        : m_read(std::move(read)), m_write(std::move(write)) {}

    RoomSortMode Sort(const QString& account) const { return Load(account).Sort; }
    void SetSort(const QString& account, RoomSortMode mode);

    /// The ids of reserved names, the last visited first.
    QList<int> Recent(const QString& account) const { return Load(account).Recent; }
    void Visit(const QString& account, int roomNameId);

    void SavePreset(const QString& account, const Snapshot& settings);
    std::optional<Snapshot> TryPreset(const QString& account, int scenarioId) const;

private:
    struct Data {
        int Version = 1;
        RoomSortMode Sort = RoomSortMode::OwnAndClan;
        QList<int> Recent;
        /// Encoded, by scenario.
        QMap<int, QString> Presets;

        RECORD(Version | Within(1, 1), Sort | Within(0, 4), Recent, Presets | UpTo(GameMode::LastNewer + 1))
    };

    Data Load(const QString& account) const;
    void Save(const QString& account, const Data& data);

    std::function<std::optional<QString>(const QString&)> m_read;
    std::function<void(const QString&, const QString&)> m_write;
};

} // namespace Dravelin::RoomManagementClient
