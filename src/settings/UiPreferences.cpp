#include "settings/UiPreferences.h"

#include "core/Files.h"
#include "core/Log.h"
#include "core/Record.h"
#include "core/storage/Preferences.h"

#include <QFileInfo>
#include <cmath>

namespace Dravelin {

namespace {

constexpr int FileVersion = 1;

std::shared_ptr<FileUiPreferences> sharedStore;

QString SharedPath() {
    return QFileInfo(DataFolder() + "/Ui/preferences-v1.json").absoluteFilePath();
}

bool SharedExists() {
    return sharedStore && sharedStore->Path() == SharedPath();
}

} // namespace

FileUiPreferences::FileUiPreferences(const QString& file) : path(QFileInfo(file).absoluteFilePath()) {
    primaryValid = Load(path);
    if (!primaryValid)
        Load(path + ".bak");
}

bool FileUiPreferences::Load(const QString& file) {
    const auto content = ReadFile(file, MaximumFileBytes);
    if (!content)
        return false;
    Json root;
    try {
        root = ParseJson(*content, JsonOptions::Lenient());
    } catch (const JsonError&) {
        return false;
    }
    if (!root.is_object() || !root["version"].is_number_integer() || root["version"] != FileVersion)
        return false;
    const Json& members = root["values"];
    if (!members.is_object() || std::ssize(members) > MaximumEntries)
        return false;

    QMap<QString, float> loaded;
    for (const auto& [name, value] : members.items()) {
        const QString key = QString::fromStdString(name);
        if (key.size() > MaximumKeyLength || !value.is_number() || !std::isfinite(value.get<float>()))
            return false;
        loaded[key] = value.get<float>();
    }
    values = std::move(loaded);
    return true;
}

float FileUiPreferences::Read(const QString& key, float fallback) {
    const std::lock_guard lock(gate);
    return values.value(key, fallback);
}

void FileUiPreferences::Write(const QString& key, float value) {
    if (key.isEmpty() || key.size() > MaximumKeyLength || !std::isfinite(value))
        return;
    const std::lock_guard lock(gate);
    const bool known = values.contains(key);
    if (known && values[key] == value)
        return;
    if (!known && values.size() >= MaximumEntries)
        throw std::length_error("Too many UI preferences.");
    values[key] = value;
    dirty = true;
}

void FileUiPreferences::Save() {
    const std::lock_guard lock(gate);
    if (!dirty)
        return;
    const Json document{{"version", FileVersion}, {"values", ToJson(values)}};
    // A primary that did not load must not push out the good backup.
    if (!ReplaceFile(path, WriteJson(document), {.backupPath = primaryValid ? path + ".bak" : QString()}))
        throw std::runtime_error("The UI preferences file could not be written.");
    dirty = false;
    primaryValid = true;
}

std::shared_ptr<FileUiPreferences> DeviceUiPreferences::Shared() {
    if (!SharedExists()) {
        RemoveUnfinishedFiles(QFileInfo(SharedPath()).path());
        sharedStore = std::make_shared<FileUiPreferences>(SharedPath());
    }
    return sharedStore;
}

void DeviceUiPreferences::Save() {
    try {
        if (SharedExists())
            sharedStore->Save();
    } catch (const std::exception& error) {
        Log::Warning("UiPreferences", "Save failed: " + ErrorTypeName(error));
        emit Events().saveFailed();
    }
}

DeviceUiPreferences& DeviceUiPreferences::Events() {
    static DeviceUiPreferences events;
    return events;
}

float AiAgentPreferences::Read(const QString& key, float fallback) {
    if (const float stored = DeviceUiPreferences::Shared()->Read(key, NAN); !std::isnan(stored))
        return stored;
    const float older = Preferences::Device().Get<float>(key).value_or(fallback);
    Write(key, older);
    return older;
}

} // namespace Dravelin
