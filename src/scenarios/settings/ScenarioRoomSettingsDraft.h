#pragma once

#include "protocol/interaction/InteractionCapabilities.h"
#include "protocol/interaction/InteractionRoomSettingsSnapshot.h"

namespace Dravelin::NewScenariosClient {

/// The settings of a room while its owner edits them: the scenario says what there is and within which bounds, the room
/// which values it has for itself.
class ScenarioRoomSettingsDraft {
public:
    /// Another scenario drops the room's values. `knownLegacyNumbers` take the place of the scenario's own where the
    /// room has none.
    void SetDescriptor(const InteractionScenarioCatalogEntry& descriptor,
                       const QMap<QString, int>& knownLegacyNumbers = {});
    const std::optional<InteractionScenarioCatalogEntry>& Descriptor() const { return m_descriptor; }
    /// What the room has confirmed. Throws a JsonError if it is of another scenario.
    void ApplySnapshot(const InteractionRoomSettingsSnapshot& snapshot);
    /// The room has confirmed its settings. Before that nothing can be changed.
    bool HasSnapshot() const { return m_hasSnapshot; }
    void Clear() { *this = {}; }

    /// Only for what the scenario lists.
    int NumberValue(const QString& key) const;
    bool RuleValue(const QString& key) const;
    bool IsOverridden(const QString& key) const { return m_numbers.contains(key) || m_rules.contains(key); }
    bool HasKnownLegacyValue(const QString& key) const { return m_legacy.contains(key); }

    // Without a value, the setting goes back to what it was before the room had its own. A refusal changes nothing, and
    // `error` is for the player.
    bool SetNumber(const QString& key, std::optional<int> value, QString& error);
    bool SetRule(const QString& key, std::optional<bool> value, QString& error);

    /// The message that asks the room for these values. Throws a JsonError, whose text is for the player, for one that
    /// is out of bounds by now.
    QString BuildMessage() const;

    /// All that can be edited, as the room shows it.
    InteractionRoomSettingsSnapshot BuildPreset() const;
    bool ValidatePreset(const InteractionRoomSettingsSnapshot& saved, QString& error) const;
    bool TryApplyPreset(const InteractionRoomSettingsSnapshot& saved, QString& error);

    /// Durations are milliseconds, and are shown and typed in seconds.
    static bool IsDuration(const QString& key) { return key.startsWith(u"timing.") || key.startsWith(u"message."); }
    static QString DisplayNumber(const QString& key, int value);
    static std::optional<int> ParseDisplayedNumber(const QString& key, const QString& text);

private:
    const InteractionNumberSetting* Number(const QString& key) const;
    const InteractionRuleSetting* Rule(const QString& key) const;

    std::optional<InteractionScenarioCatalogEntry> m_descriptor;
    bool m_hasSnapshot = false;
    QMap<QString, int> m_legacy;
    QMap<QString, int> m_numbers;
    QMap<QString, bool> m_rules;
};

} // namespace Dravelin::NewScenariosClient
