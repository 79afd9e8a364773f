#pragma once

#include <QMap>
#include <QObject>
#include <QString>
#include <memory>
#include <mutex>

namespace Dravelin {

/// Where widgets remember their display values.
class IAiAgentPreferences {
public:
    virtual ~IAiAgentPreferences() = default;
    virtual float Read(const QString& key, float fallback) = 0;
    /// In memory only, until Save.
    virtual void Write(const QString& key, float value) = 0;
    virtual void Save() = 0;
};

/// A few numbers in one small JSON file, with the last good file as its backup. Any thread.
class FileUiPreferences : public IAiAgentPreferences {
public:
    static constexpr qint64 MaximumFileBytes = 65536;
    static constexpr qsizetype MaximumEntries = 256;
    static constexpr qsizetype MaximumKeyLength = 96;

    explicit FileUiPreferences(const QString& file);

    const QString& Path() const { return path; }
    float Read(const QString& key, float fallback) override;
    /// Passes over an unfit key or value; throws for a new key when the store is full.
    void Write(const QString& key, float value) override;
    /// Throws when the file cannot be written; the next call tries again.
    void Save() override;

private:
    bool Load(const QString& file);

    const QString path;
    QMap<QString, float> values;
    std::mutex gate;
    bool dirty = false;
    bool primaryValid = false;
};

/// The store that the whole process shares. Main thread only.
class DeviceUiPreferences : public QObject {
    Q_OBJECT

public:
    /// Made on first use, in the data folder.
    static std::shared_ptr<FileUiPreferences> Shared();
    /// Saves the store if it was used. A failure is logged and announced by saveFailed.
    static void Save();
    static DeviceUiPreferences& Events();

signals:
    void saveFailed();
};

/// The shared store, which takes over on first reading what older versions kept in the device's preferences.
class AiAgentPreferences : public IAiAgentPreferences {
public:
    float Read(const QString& key, float fallback) override;
    void Write(const QString& key, float value) override { DeviceUiPreferences::Shared()->Write(key, value); }
    void Save() override { DeviceUiPreferences::Save(); }
};

} // namespace Dravelin
