/*
 * Keeps each account's room choices as one text record, reached through the two functions given to
 * the constructor. A change loads the whole record, alters one part and writes everything back, so
 * entries that Load drops are gone after the next save. A record that is missing, too long or
 * unreadable counts as the default one.
 */
#include "scenarios/settings/RoomLocalPreferences.h"

#include "core/storage/Preferences.h"

namespace Dravelin::RoomManagementClient {
namespace {

constexpr qsizetype LongestRecord = 240'000;
constexpr qsizetype LongestPreset = 12'000;

// Spaces around the name and its case don't matter, so " Ali " and "ali" share one record. An
// empty name throws before anything is read or written.
QString KeyOf(const QString& account) {
    const QString name = account.trimmed().toLower();
    if (name.isEmpty())
        throw std::invalid_argument("حساب کاربری هنوز مشخص نیست.");
    return "RoomUi.v1." + QString::fromLatin1(name.toUtf8().toBase64());
}

} // namespace

RoomLocalPreferences& RoomLocalPreferences::Local() {
    static RoomLocalPreferences local([](const QString& key) { return Preferences::Device().Get<QString>(key); },
                                      [](const QString& key, const QString& text) {
                                          Preferences::Device().Set(key, text, Preferences::Enciphered);
                                          Preferences::Device().Save();
                                      });
    return local;
}

RoomLocalPreferences::Data RoomLocalPreferences::Load(const QString& account) const {
    const QString text = m_read(KeyOf(account)).value_or(QString());
    if (text.isEmpty() || text.size() > LongestRecord)
        return {};
    Data data = ParseRecord<Data>(text).value_or(Data());
    // Keeps the first occurrence of each positive id, in order: 7, 0, 7, 3 becomes 7, 3.
    QList<int> recent;
    for (const int id : data.Recent)
        if (id > 0 && !recent.contains(id) && recent.size() < MostRecent)
            recent += id;
    data.Recent = recent;
    data.Presets.removeIf([](QMap<int, QString>::iterator preset) {
        return !GameMode::IsKnown(preset.key()) || preset->size() > LongestPreset;
    });
    return data;
}

void RoomLocalPreferences::Save(const QString& account, const Data& data) {
    m_write(KeyOf(account), WriteRecord(data));
}

void RoomLocalPreferences::SetSort(const QString& account, RoomSortMode mode) {
    Data data = Load(account);
    data.Sort = mode;
    Save(account, data);
}

void RoomLocalPreferences::Visit(const QString& account, int roomNameId) {
    if (roomNameId <= 0)
        return;
    Data data = Load(account);
    // Removing the id first keeps it unique: visiting 8 with 5, 3, 8 stored gives 8, 5, 3.
    data.Recent.removeAll(roomNameId);
    data.Recent.prepend(roomNameId);
    // Without the minimum, resize would pad a shorter list with zeros.
    data.Recent.resize(std::min(data.Recent.size(), MostRecent));
    Save(account, data);
}

void RoomLocalPreferences::SavePreset(const QString& account, const Snapshot& settings) {
    const QString encoded = settings.Encode();
    Data data = Load(account);
    data.Presets[settings.ScenarioId] = encoded;
    Save(account, data);
}

std::optional<RoomLocalPreferences::Snapshot> RoomLocalPreferences::TryPreset(const QString& account,
                                                                              int scenarioId) const {
    const QString encoded = Load(account).Presets.value(scenarioId);
    try {
        const Snapshot settings = Snapshot::Decode(encoded);
        // The id inside the snapshot must agree with the key it was stored under. An empty account
        // still throws, since only JsonError is caught.
        return settings.ScenarioId == scenarioId ? std::optional(settings) : std::nullopt;
    } catch (const JsonError&) {
        return std::nullopt;
    }
}

} // namespace Dravelin::RoomManagementClient
