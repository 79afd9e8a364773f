#pragma once

#include "engine/scene/Component.h"
#include "scenarios/settings/ScenarioRoomSettingsDraft.h"
#include "ui/lists/RecordRows.h"

namespace Dravelin::NewScenariosClient {

/// One setting as the panel shows it.
struct RoomSettingRow {
    QString Key;
    bool IsRule = false;
    QString Title;
    /// Whose value it is, and for a number within which bounds.
    QString Source;
    QString Constraint;
    bool Editable = false;
    bool UseRoomValue = false;
    /// As it was typed, when that is no value yet.
    QString Text;
    bool IsOn = false;
    bool IsInvalid = false;

    /// A number and a rule may have the same key.
    std::pair<QString, bool> Id() const { return {Key, IsRule}; }
    bool operator==(const RoomSettingRow&) const = default;
    RECORD(Key, IsRule, Title, Source, Constraint, Editable, UseRoomValue, Text, IsOn, IsInvalid)
};

/// The room's settings, in the room lobby. The bridge says who may change them, and takes what is to be sent.
class NewScenarioRoomSettingsPanel : public Component {
    Q_OBJECT
    SCENE_INSTANCE(NewScenarioRoomSettingsPanel, instance)
    Q_PROPERTY(QAbstractItemModel* rows READ Rows CONSTANT)
    SHOWN_VALUE(QString, scenarioName, {})
    SHOWN_VALUE(QString, playerCounts, {})
    SHOWN_VALUE(QString, status, {})
    SHOWN_VALUE(bool, isEditable, false)
    /// Everything that was typed is a value.
    SHOWN_VALUE(bool, isValid, true)

public:
    void SetDescriptor(const InteractionScenarioCatalogEntry& entry,
                       const QMap<QString, int>& knownLegacyRoomNumbers = {});
    /// What the room has confirmed. False when it cannot be used.
    bool ApplySnapshot(const QString& encoded);
    void Show() { show(element()); }
    /// Drops what was not sent.
    Q_INVOKABLE void Hide() { hide(element()); }
    /// The room has refused the change that was sent.
    void NotifyRejected();
    void Clear();
    /// A change was sent, and the room has not answered yet.
    bool Pending() const { return m_isPending; }

    QAbstractItemModel* Rows() { return &m_rows; }
    /// Gives the room a value of its own, or takes it away.
    Q_INVOKABLE void SetUseRoomValue(const QString& key, bool isRule, bool isOn);
    Q_INVOKABLE void TypeNumber(const QString& key, const QString& text);
    Q_INVOKABLE void SwitchRule(const QString& key, bool isOn);
    Q_INVOKABLE void Submit();
    Q_INVOKABLE void SaveLocalPreset();
    /// Also sends it.
    Q_INVOKABLE void LoadLocalPreset();

protected:
    void OnShown() override { Render(); }
    void OnFrame() override;
    void OnHidden() override;

private:
    bool HasSettings() const;
    void Render();
    QList<RoomSettingRow> MakeRows() const;
    void RefreshEnabled();
    void ForgetTyped();

    ScenarioRoomSettingsDraft m_draft;
    std::optional<InteractionRoomSettingsSnapshot> m_confirmed;
    bool m_isPending = false;
    QMap<QString, QString> m_typed;
    /// The keys of those numbers for which no value within bounds was typed.
    QSet<QString> m_invalid;
    RecordRows<RoomSettingRow, &RoomSettingRow::Id> m_rows;
};

} // namespace Dravelin::NewScenariosClient
