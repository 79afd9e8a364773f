#pragma once

#include "core/Record.h"

namespace Dravelin {

/// The device's key-value store, kept in one file with a backup. An entry is plain, or enciphered with a key that is
/// made on the device and readable by its owner only; both kinds share one set of keys.
class Preferences {
public:
    enum Protection { Plain, Enciphered };

    /// The store of the running client, which the stage opens and names.
    static Preferences& Device();
    static void SetDevice(Preferences* store);

    explicit Preferences(const QString& folder);
    ~Preferences();

    bool Has(const QString& key) const { return m_entries.contains(key); }
    void Delete(const QString& key) { m_changed |= m_entries.remove(key) > 0; }

    /// T is anything a record's field can be. None when the key is absent or holds something else.
    template <class T>
    std::optional<T> Get(const QString& key) const {
        try {
            return FromJson<std::optional<T>>(m_entries.value(key).value);
        } catch (const JsonError&) {
            return std::nullopt;
        }
    }

    template <class T>
    void Set(const QString& key, const T& value, Protection protection) {
        Store(key, {ToJson(value), protection});
    }

    /// Writes what has changed. After a failure, which is logged, the last saved values stand on disk.
    bool Save();
    /// The same on the main thread's next pass, once for all that is stored until then: on a slow disk the picture
    /// waits for each writing. A store that ends before saves as it ends.
    void SaveSoon();

private:
    struct Entry {
        Json value;
        Protection protection = Plain;
        /// Base64 of the enciphered value, as it stands in the file; empty until it has been written.
        QString sealed;
    };

    void Store(const QString& key, Entry entry);
    bool Load(const QString& path);
    bool EnsureKey();
    QByteArray FileContent();

    QString m_path;
    QString m_keyPath;
    QByteArray m_key;
    QMap<QString, Entry> m_entries;
    bool m_changed = false;
    bool m_savesSoon = false;
    bool m_fileIsGood = false;
};

} // namespace Dravelin
