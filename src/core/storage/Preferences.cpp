#include "core/storage/Preferences.h"

#include "core/Files.h"
#include "core/Log.h"
#include "core/MainThread.h"
#include "core/storage/Sealing.h"

namespace Dravelin {

namespace {

struct StoredPreferences {
    std::optional<QMap<QString, Json>> plain;
    /// Base64 of each sealed JSON value.
    QMap<QString, QString> enciphered;
    RECORD(plain, enciphered)
};

/// Stands for a value that cannot be deciphered, and is written back as it was. No type reads it.
Json Unreadable() {
    return Json::binary({});
}

QString BackupOf(const QString& path) {
    return path + ".bak";
}

Preferences* device = nullptr;

} // namespace

Preferences& Preferences::Device() {
    Q_ASSERT(device);
    return *device;
}

void Preferences::SetDevice(Preferences* store) {
    device = store;
}

Preferences::Preferences(const QString& folder)
    : m_path(folder + "/preferences.json"), m_keyPath(folder + "/preferences.key"),
      m_key(ReadFile(m_keyPath).value_or(QByteArray())) {
    RemoveUnfinishedFiles(folder);
    m_fileIsGood = Load(m_path);
    if (m_fileIsGood)
        return;
    if (QFile::exists(m_path))
        Log::Warning("Preferences", "The file is damaged; its backup is used.");
    Load(BackupOf(m_path));
}

Preferences::~Preferences() {
    if (m_savesSoon)
        Save();
}

/// Tells whether everything could be read. After a file that was damaged only in parts, the backup gives those parts:
/// what the file does not name was deleted.
bool Preferences::Load(const QString& path) {
    const auto stored = ParseRecord<StoredPreferences>(QString::fromUtf8(ReadFile(path).value_or(QByteArray())));
    if (!stored || !stored->plain)
        return false;
    const bool mends = !m_entries.isEmpty();
    const auto take = [&](const QString& key, Entry entry) {
        if (!mends || (m_entries.value(key).value.is_binary() && !entry.value.is_binary()))
            m_entries.insert(key, std::move(entry));
    };
    for (const auto& [key, value] : stored->plain->asKeyValueRange())
        take(key, {value, Plain});

    bool whole = true;
    for (const auto& [key, text] : stored->enciphered.asKeyValueRange()) {
        const auto value = Sealing::Open(m_key, key.toUtf8(), QByteArray::fromBase64(text.toLatin1()));
        take(key, {value ? ParseJson(*value) : Unreadable(), Enciphered, text});
        whole = whole && value;
    }
    return whole;
}

void Preferences::Store(const QString& key, Entry entry) {
    const auto present = m_entries.constFind(key);
    if (present != m_entries.cend() && present->value == entry.value && present->protection == entry.protection)
        return;
    m_entries.insert(key, std::move(entry));
    m_changed = true;
}

bool Preferences::EnsureKey() {
    if (m_key.size() == Sealing::KeyBytes)
        return true;
    const QByteArray key = Sealing::NewKey();
    if (!ReplaceFile(m_keyPath, key, {.ownerOnly = true}))
        return false;
    m_key = key;
    return true;
}

QByteArray Preferences::FileContent() {
    StoredPreferences stored;
    stored.plain.emplace();
    for (const auto& [key, entry] : m_entries.asKeyValueRange()) {
        if (entry.protection == Plain) {
            stored.plain->insert(key, entry.value);
            continue;
        }
        if (entry.sealed.isEmpty())
            entry.sealed = Sealing::Seal(m_key, key.toUtf8(), WriteJson(entry.value)).toBase64();
        stored.enciphered.insert(key, entry.sealed);
    }
    return WriteJson(ToJson(stored), 1);
}

void Preferences::SaveSoon() {
    if (std::exchange(m_savesSoon, true))
        return;
    MainThread::Post([] {
        if (device && device->m_savesSoon)
            device->Save();
    });
}

bool Preferences::Save() {
    m_savesSoon = false;
    if (!m_changed)
        return true;
    // A damaged file must not take the place of the good backup.
    const ReplaceOptions options{.ownerOnly = true, .backupPath = m_fileIsGood ? BackupOf(m_path) : QString()};
    if (!EnsureKey() || !ReplaceFile(m_path, FileContent(), options)) {
        Log::Error("Preferences", "Saving failed.");
        return false;
    }
    m_changed = false;
    m_fileIsGood = true;
    return true;
}

} // namespace Dravelin
