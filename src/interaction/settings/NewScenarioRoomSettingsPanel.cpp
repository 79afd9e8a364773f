#include "interaction/settings/NewScenarioRoomSettingsPanel.h"

#include "interaction/bridge/NewScenarioClientBridge.h"
#include "net/RoomPlayer.h"
#include "scenarios/settings/RoomLocalPreferences.h"
#include "scenarios/settings/ScenarioSettingNames.h"

namespace Dravelin::NewScenariosClient {

QML_COMPONENT(NewScenarioRoomSettingsPanel)

namespace {

using RoomManagementClient::RoomLocalPreferences;

QString WithUnit(const QString& key, int value) {
    return ScenarioRoomSettingsDraft::DisplayNumber(key, value) +
           (ScenarioRoomSettingsDraft::IsDuration(key) ? " ثانیه" : "");
}

} // namespace

void NewScenarioRoomSettingsPanel::SetDescriptor(const InteractionScenarioCatalogEntry& entry,
                                                 const QMap<QString, int>& knownLegacyRoomNumbers) {
    const bool isSame = m_draft.Descriptor() && m_draft.Descriptor()->ScenarioId == entry.ScenarioId;
    m_draft.SetDescriptor(entry, knownLegacyRoomNumbers);
    if (!isSame) {
        m_isPending = false;
        ForgetTyped();
        m_rows.Set({});
        if (m_confirmed && m_confirmed->ScenarioId != entry.ScenarioId)
            m_confirmed.reset();
    }
    if (m_confirmed && !m_draft.HasSnapshot())
        m_draft.ApplySnapshot(*m_confirmed);
    Render();
}

bool NewScenarioRoomSettingsPanel::ApplySnapshot(const QString& encoded) {
    InteractionRoomSettingsSnapshot snapshot;
    try {
        snapshot = InteractionRoomSettingsSnapshot::Decode(encoded);
    } catch (const JsonError&) {
        return false;
    }
    if (m_draft.Descriptor() && m_draft.Descriptor()->ScenarioId != snapshot.ScenarioId)
        return false;
    // A room repeats its settings after every answer about them, which must not cost the player's edits.
    if (IsActive() && !m_isPending && m_draft.HasSnapshot() && m_confirmed == snapshot)
        return true;
    m_confirmed = snapshot;
    m_isPending = false;
    ForgetTyped();
    if (m_draft.Descriptor())
        m_draft.ApplySnapshot(snapshot);
    Render();
    Publish(status, "تنظیمات ثبت‌شدهٔ اتاق دریافت شد.");
    return true;
}

void NewScenarioRoomSettingsPanel::NotifyRejected() {
    m_isPending = false;
    RefreshEnabled();
    Publish(status, "تنظیمات پذیرفته نشد؛ مقادیر و دسترسی فعلی را بررسی کنید.");
}

void NewScenarioRoomSettingsPanel::Clear() {
    Hide();
    m_isPending = false;
    m_confirmed.reset();
    ForgetTyped();
    m_draft.Clear();
}

void NewScenarioRoomSettingsPanel::OnFrame() {
    const bool wasEditable = isEditable;
    RefreshEnabled();
    if (wasEditable != isEditable && !m_isPending)
        Render();
}

void NewScenarioRoomSettingsPanel::OnHidden() {
    ForgetTyped();
    if (!m_isPending && m_confirmed && m_draft.Descriptor())
        m_draft.ApplySnapshot(*m_confirmed);
    // The next time it begins at the top.
    m_rows.Set({});
}

void NewScenarioRoomSettingsPanel::ForgetTyped() {
    m_typed.clear();
    m_invalid.clear();
}

bool NewScenarioRoomSettingsPanel::HasSettings() const {
    return m_draft.Descriptor() && m_draft.Descriptor()->RoomSettings && m_draft.Descriptor()->RoomRules;
}

void NewScenarioRoomSettingsPanel::RefreshEnabled() {
    Publish(isEditable,
            !m_isPending && HasSettings() && m_draft.HasSnapshot() && NewScenarioClientBridge::CanEditRoomSettings());
    Publish(isValid, m_invalid.isEmpty());
}

void NewScenarioRoomSettingsPanel::Render() {
    if (!IsActive())
        return;
    RefreshEnabled();
    if (!HasSettings()) {
        m_rows.Set({});
        Publish(scenarioName, "در حال دریافت تنظیمات سناریو…");
        Publish(playerCounts, {});
        Publish(status, {});
        return;
    }
    QStringList counts;
    for (const int count : m_draft.Descriptor()->PlayerCounts)
        counts.append(QString::number(count));
    Publish(scenarioName, m_draft.Descriptor()->DisplayName);
    Publish(playerCounts, "تعداد بازیکنان مجاز: " + counts.join("، "));
    m_rows.Set(MakeRows());
    Publish(status, !m_draft.HasSnapshot() ? "در انتظار دریافت تنظیمات فعلی اتاق…"
                    : !NewScenarioClientBridge::CanEditRoomSettings()
                        ? "تغییر تنظیمات فقط برای سازندهٔ اتاق و پیش از شروع بازی فعال است."
                    : !isValid ? "مقدار نامعتبر را پیش از ثبت اصلاح کنید."
                               : "");
}

QList<RoomSettingRow> NewScenarioRoomSettingsPanel::MakeRows() const {
    QList<RoomSettingRow> rows;
    const auto add = [&](const QString& key, bool isRule, bool isEditable) -> RoomSettingRow& {
        const bool isOwn = isEditable && m_draft.IsOverridden(key);
        rows.append({.Key = key,
                     .IsRule = isRule,
                     .Title = ScenarioSettingNames::Label(key),
                     .Source = !isEditable                        ? "قفل‌شده"
                               : isOwn                            ? "مقدار اختصاصی اتاق"
                               : m_draft.HasKnownLegacyValue(key) ? "مقدار قبلی اتاق"
                                                                  : "پیش‌فرض سناریو",
                     .Editable = isEditable,
                     .UseRoomValue = isOwn});
        return rows.last();
    };
    const InteractionScenarioCatalogEntry& scenario = *m_draft.Descriptor();
    for (const QString& key : scenario.RoomSettings->keys()) {
        const InteractionNumberSetting setting = scenario.RoomSettings->value(key);
        RoomSettingRow& row = add(key, false, setting.RoomEditable);
        row.Constraint = "بازه: " + ScenarioRoomSettingsDraft::DisplayNumber(key, setting.Minimum) + " تا " +
                         WithUnit(key, setting.Maximum);
        row.Text = setting.RoomEditable
                       ? m_typed.value(key, ScenarioRoomSettingsDraft::DisplayNumber(key, m_draft.NumberValue(key)))
                       : WithUnit(key, setting.Value);
        row.IsInvalid = m_invalid.contains(key);
    }
    for (const QString& key : scenario.RoomRules->keys()) {
        RoomSettingRow& row = add(key, true, scenario.RoomRules->value(key).RoomEditable);
        row.IsOn = m_draft.RuleValue(key);
        row.Text = row.IsOn ? "فعال" : "غیرفعال";
    }
    std::ranges::sort(rows, {},
                      [](const RoomSettingRow& row) { return std::tuple(!row.Editable, row.Key, row.IsRule); });
    return rows;
}

void NewScenarioRoomSettingsPanel::SetUseRoomValue(const QString& key, bool isRule, bool isOn) {
    if (!isEditable)
        return;
    QString error;
    const bool isDone =
        isRule ? m_draft.SetRule(key, isOn ? std::optional(m_draft.RuleValue(key)) : std::nullopt, error)
               : m_draft.SetNumber(key, isOn ? std::optional(m_draft.NumberValue(key)) : std::nullopt, error);
    if (isDone && !isRule) {
        m_typed.remove(key);
        m_invalid.remove(key);
    }
    Render();
    if (!isDone)
        Publish(status, error);
}

void NewScenarioRoomSettingsPanel::TypeNumber(const QString& key, const QString& text) {
    if (!isEditable || !m_draft.IsOverridden(key))
        return;
    m_typed[key] = text;
    const std::optional<int> value = ScenarioRoomSettingsDraft::ParseDisplayedNumber(key, text);
    QString error = "یک عدد معتبر وارد کنید.";
    if (value && m_draft.SetNumber(key, value, error))
        m_invalid.remove(key);
    else
        m_invalid.insert(key);
    Render();
    Publish(status, m_invalid.contains(key) ? error : "تغییرات هنوز ثبت نشده‌اند.");
}

void NewScenarioRoomSettingsPanel::SwitchRule(const QString& key, bool isOn) {
    QString error;
    if (!isEditable || !m_draft.IsOverridden(key))
        return;
    const bool isDone = m_draft.SetRule(key, isOn, error);
    Render();
    Publish(status, isDone ? "تغییرات هنوز ثبت نشده‌اند." : error);
}

void NewScenarioRoomSettingsPanel::Submit() {
    RefreshEnabled();
    if (!isEditable || !isValid)
        return;
    try {
        const QString message = m_draft.BuildMessage();
        m_isPending = true;
        RefreshEnabled();
        Publish(status, "در انتظار ثبت سرور…");
        NewScenarioClientBridge::SendRoomSettings(message);
    } catch (const JsonError&) {
        Publish(status,
                "مقادیر تنظیمات معتبر نیستند؛ بازه‌ها را بررسی کنید.");
    }
}

void NewScenarioRoomSettingsPanel::SaveLocalPreset() {
    if (!isEditable || !isValid)
        return;
    try {
        RoomLocalPreferences::Local().SavePreset(RoomPlayer::Username(), m_draft.BuildPreset());
        Publish(status, "تنظیمات این سناریو برای حساب شما ذخیره شد.");
    } catch (const std::exception& error) {
        Publish(status, QString::fromUtf8(error.what()));
    }
}

void NewScenarioRoomSettingsPanel::LoadLocalPreset() {
    if (!isEditable)
        return;
    const auto preset =
        RoomLocalPreferences::Local().TryPreset(RoomPlayer::Username(), m_draft.Descriptor()->ScenarioId);
    QString error = "برای این سناریو تنظیم ذخیره شده ندارید.";
    if (!preset || !m_draft.TryApplyPreset(*preset, error))
        return Publish(status, error);
    ForgetTyped();
    Render();
    Submit();
}

} // namespace Dravelin::NewScenariosClient
