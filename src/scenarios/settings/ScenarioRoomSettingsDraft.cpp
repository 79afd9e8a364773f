#include "scenarios/settings/ScenarioRoomSettingsDraft.h"

#include "protocol/messages/Message.h"
#include "scenarios/settings/ScenarioSettingNames.h"

#include <QRegularExpression>

namespace Dravelin::NewScenariosClient {
namespace {

constexpr const char* OutOfBounds = "مقدار خارج از بازه مجاز است.";
constexpr const char* NotEditable = "این گزینه قابل تغییر نیست.";

template <class Setting>
const Setting* Find(const std::optional<QMap<QString, Setting>>& settings, const QString& key) {
    const auto setting = settings ? settings->constFind(key) : typename QMap<QString, Setting>::const_iterator();
    return settings && setting != settings->constEnd() ? &*setting : nullptr;
}

template <class Value>
void Override(QMap<QString, Value>& values, const QString& key, std::optional<Value> value) {
    if (value)
        values[key] = *value;
    else
        values.remove(key);
}

} // namespace

const InteractionNumberSetting* ScenarioRoomSettingsDraft::Number(const QString& key) const {
    return m_descriptor ? Find(m_descriptor->RoomSettings, key) : nullptr;
}

const InteractionRuleSetting* ScenarioRoomSettingsDraft::Rule(const QString& key) const {
    return m_descriptor ? Find(m_descriptor->RoomRules, key) : nullptr;
}

void ScenarioRoomSettingsDraft::SetDescriptor(const InteractionScenarioCatalogEntry& descriptor,
                                              const QMap<QString, int>& knownLegacyNumbers) {
    if (!m_descriptor || m_descriptor->ScenarioId != descriptor.ScenarioId)
        Clear();
    m_descriptor = descriptor;
    m_legacy = knownLegacyNumbers;
}

void ScenarioRoomSettingsDraft::ApplySnapshot(const InteractionRoomSettingsSnapshot& snapshot) {
    if (!m_descriptor || snapshot.ScenarioId != m_descriptor->ScenarioId)
        throw JsonError("Wrong room settings snapshot.");
    m_numbers = snapshot.Numbers;
    m_rules = snapshot.Rules;
    m_hasSnapshot = true;
}

int ScenarioRoomSettingsDraft::NumberValue(const QString& key) const {
    const InteractionNumberSetting& setting = *Number(key);
    return setting.RoomEditable ? m_numbers.value(key, m_legacy.value(key, setting.Value)) : setting.Value;
}

bool ScenarioRoomSettingsDraft::RuleValue(const QString& key) const {
    const InteractionRuleSetting& setting = *Rule(key);
    return setting.RoomEditable ? m_rules.value(key, setting.Value) : setting.Value;
}

bool ScenarioRoomSettingsDraft::SetNumber(const QString& key, std::optional<int> value, QString& error) {
    const InteractionNumberSetting* setting = Number(key);
    error = !m_hasSnapshot || !setting || !setting->RoomEditable ? NotEditable
            : value && !setting->Allows(*value)                  ? OutOfBounds
                                                                 : "";
    if (error.isEmpty())
        Override(m_numbers, key, value);
    return error.isEmpty();
}

bool ScenarioRoomSettingsDraft::SetRule(const QString& key, std::optional<bool> value, QString& error) {
    const InteractionRuleSetting* setting = Rule(key);
    error = !m_hasSnapshot || !setting || !setting->RoomEditable ? NotEditable : "";
    if (error.isEmpty())
        Override(m_rules, key, value);
    return error.isEmpty();
}

QString ScenarioRoomSettingsDraft::BuildMessage() const {
    if (!m_hasSnapshot)
        throw JsonError("Room settings are not ready.");
    InteractionRoomSettingsSnapshot changed{.ScenarioId = m_descriptor->ScenarioId};
    for (auto number = m_numbers.begin(); number != m_numbers.end(); ++number) {
        const InteractionNumberSetting* setting = Number(number.key());
        if (!setting || !setting->RoomEditable)
            continue;
        if (!setting->Allows(*number))
            throw JsonError(OutOfBounds);
        changed.Numbers[number.key()] = *number;
    }
    for (auto rule = m_rules.begin(); rule != m_rules.end(); ++rule)
        if (const InteractionRuleSetting* setting = Rule(rule.key()); setting && setting->RoomEditable)
            changed.Rules[rule.key()] = *rule;
    return Message::Create(MessageType::InteractionRoomSettings, changed.Encode());
}

InteractionRoomSettingsSnapshot ScenarioRoomSettingsDraft::BuildPreset() const {
    if (!m_hasSnapshot)
        throw JsonError("Settings are not ready.");
    InteractionRoomSettingsSnapshot preset{.ScenarioId = m_descriptor->ScenarioId};
    if (m_descriptor->RoomSettings)
        for (const QString& key : m_descriptor->RoomSettings->keys())
            if (Number(key)->RoomEditable)
                preset.Numbers[key] = NumberValue(key);
    if (m_descriptor->RoomRules)
        for (const QString& key : m_descriptor->RoomRules->keys())
            if (Rule(key)->RoomEditable)
                preset.Rules[key] = RuleValue(key);
    if (QString error; !ValidatePreset(preset, error))
        throw JsonError(error.toStdString());
    return preset;
}

bool ScenarioRoomSettingsDraft::ValidatePreset(const InteractionRoomSettingsSnapshot& saved, QString& error) const {
    error.clear();
    if (!m_hasSnapshot || saved.ScenarioId != m_descriptor->ScenarioId || !saved.Contradiction().empty()) {
        error = "تنظیم ذخیره شده برای این سناریو معتبر نیست.";
        return false;
    }
    for (auto number = saved.Numbers.begin(); number != saved.Numbers.end(); ++number) {
        const InteractionNumberSetting* setting = Number(number.key());
        if (setting && setting->RoomEditable && setting->Allows(*number))
            continue;
        error =
            "تنظیم ذخیره شده با مجوز یا بازه فعلی این سرور سازگار نیست: " + ScenarioSettingNames::Label(number.key());
        return false;
    }
    for (const QString& key : saved.Rules.keys()) {
        const InteractionRuleSetting* setting = Rule(key);
        if (setting && setting->RoomEditable)
            continue;
        error = "تنظیم ذخیره شده اکنون قابل ویرایش نیست: " + ScenarioSettingNames::Label(key);
        return false;
    }
    return true;
}

bool ScenarioRoomSettingsDraft::TryApplyPreset(const InteractionRoomSettingsSnapshot& saved, QString& error) {
    if (!ValidatePreset(saved, error))
        return false;
    ApplySnapshot(saved);
    return true;
}

QString ScenarioRoomSettingsDraft::DisplayNumber(const QString& key, int value) {
    return IsDuration(key) ? QString::number(value / 1000.0, 'g', 10) : QString::number(value);
}

std::optional<int> ScenarioRoomSettingsDraft::ParseDisplayedNumber(const QString& key, const QString& text) {
    static const QRegularExpression decimal(R"(^([+-]?)(?=\.?\d)(\d*)\.?(\d*?)0*$)");
    if (text.size() > 32)
        return std::nullopt;
    QString typed = text.trimmed();
    for (QChar& unit : typed)
        unit = unit == u'٫' ? u'.' : unit.digitValue() >= 0 ? QChar(u'0' + unit.digitValue()) : unit;
    const QRegularExpressionMatch parts = decimal.match(typed);
    const QString fraction = parts.captured(3);
    const int places = IsDuration(key) ? 3 : 0;
    bool isNumber = false;
    const qint64 number =
        (parts.captured(1) + '0' + parts.captured(2) + fraction.leftJustified(places, u'0')).toLongLong(&isNumber);
    const bool fits = parts.hasMatch() && fraction.size() <= places && isNumber && std::in_range<int>(number);
    return fits ? std::optional(int(number)) : std::nullopt;
}

} // namespace Dravelin::NewScenariosClient
