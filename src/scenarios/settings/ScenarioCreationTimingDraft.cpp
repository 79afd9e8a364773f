/*
 * Holds the talk times a player has typed while creating a room, separately for each scenario, and
 * turns them into the fields of the create-room message. Clocks ties each setting's key to a
 * member of TalkTime, and its order also governs the typed texts and the message fields. Reading
 * merges the stored edits over the scenario's own values; resolving also checks them. Only
 * TryApply changes the stored edits, and only once all of them have passed.
 */
#include "scenarios/settings/ScenarioCreationTimingDraft.h"

#include "protocol/messages/Message.h"
#include "scenarios/settings/ScenarioRoomSettingsDraft.h"
#include "scenarios/settings/ScenarioSettingNames.h"

namespace Dravelin::NewScenariosClient {
namespace {

using Clock = ScenarioCreationTimingDraft::Clock;

QString KeyOf(const Clock& clock) {
    return QString::fromUtf16(clock.key);
}

} // namespace

// The key of the first clock decides the format for all of them, so every clock has to be
// displayed in the same way.
QString ScenarioCreationTimingDraft::Seconds(int milliseconds) {
    return ScenarioRoomSettingsDraft::DisplayNumber(KeyOf(Clocks[0]), milliseconds);
}

QStringList ScenarioCreationTimingDraft::Texts(const TalkTime& time) {
    QStringList texts;
    for (const Clock& clock : Clocks)
        texts.append(Seconds(time.*clock.value));
    return texts;
}

// The clock is an index into Clocks and must lie within it. Without RoomSettings nothing may be
// edited.
bool ScenarioCreationTimingDraft::MayEdit(const InteractionScenarioCatalogEntry& descriptor, qsizetype clock) {
    return descriptor.RoomSettings && descriptor.RoomSettings->value(KeyOf(Clocks[size_t(clock)])).RoomEditable;
}

std::optional<TalkTime> ScenarioCreationTimingDraft::ReadValues(const InteractionScenarioCatalogEntry& descriptor,
                                                                const Edits& edits, QString& error) {
    // Resolve relies on this: it takes any text in error after its checks as a failure.
    error.clear();
    TalkTime time;
    for (const Clock& clock : Clocks) {
        const QString key = KeyOf(clock);
        if (!descriptor.RoomSettings || !descriptor.RoomSettings->contains(key)) {
            error = "تعریف زمان‌های سناریو کامل نیست.";
            return std::nullopt;
        }
        const InteractionNumberSetting setting = descriptor.RoomSettings->value(key);
        // An edit for a clock that is not editable is ignored, so the scenario's value wins even
        // if an older edit is still stored.
        time.*clock.value = setting.RoomEditable ? edits.value(key, setting.Value) : setting.Value;
    }
    return time;
}

// Stops at the first clock that fails. Values are in milliseconds, and without precise they must
// be whole seconds: 2000 passes, while 1500 leaves 500 and is refused.
std::optional<TalkTime> ScenarioCreationTimingDraft::Resolve(const InteractionScenarioCatalogEntry& descriptor,
                                                             const Edits& edits, bool precise, QString& error) {
    const std::optional<TalkTime> time = ReadValues(descriptor, edits, error);
    if (!time)
        return std::nullopt;
    for (const Clock& clock : Clocks) {
        const QString key = KeyOf(clock);
        const InteractionNumberSetting setting = descriptor.RoomSettings->value(key);
        const int value = (*time).*clock.value;
        if (!setting.Allows(value) || value < 0)
            error = QString("%1: زمان باید بین %2 و %3 ثانیه باشد.")
                        .arg(ScenarioSettingNames::Label(key), Seconds(setting.Minimum), Seconds(setting.Maximum));
        else if (!precise && value % 1000 != 0)
            error =
                "این سرور زمان اعشاری را پشتیبانی نمی‌کند؛ برای حفظ زمان دقیق، سرور باید به‌روز شود.";
        if (!error.isEmpty())
            return std::nullopt;
    }
    return time;
}

std::optional<TalkTime>
ScenarioCreationTimingDraft::TryGetDisplayValues(const InteractionScenarioCatalogEntry& descriptor,
                                                 QString& error) const {
    // Ranges are not checked here, so values that TryResolve would refuse can still be displayed.
    return ReadValues(descriptor, m_edits.value(descriptor.ScenarioId), error);
}

std::optional<TalkTime> ScenarioCreationTimingDraft::TryResolve(const InteractionScenarioCatalogEntry& descriptor,
                                                                bool precise, QString& error) const {
    return Resolve(descriptor, m_edits.value(descriptor.ScenarioId), precise, error);
}

// Expects one text for each clock, in the order of Clocks. Texts of clocks that may not be edited
// are skipped without being parsed.
std::optional<TalkTime> ScenarioCreationTimingDraft::TryApply(const InteractionScenarioCatalogEntry& descriptor,
                                                              bool precise, const QStringList& texts, QString& error) {
    if (texts.size() != std::ssize(Clocks)) {
        error = "همه زمان‌ها را وارد کنید.";
        return std::nullopt;
    }
    Edits edits;
    for (size_t index = 0; index < Clocks.size(); ++index) {
        if (!MayEdit(descriptor, qsizetype(index)))
            continue;
        const QString key = KeyOf(Clocks[index]);
        const auto typed = ScenarioRoomSettingsDraft::ParseDisplayedNumber(key, texts[qsizetype(index)]);
        if (!typed) {
            error = ScenarioSettingNames::Label(key) + ": عدد معتبر با حداکثر سه رقم اعشار وارد کنید.";
            return std::nullopt;
        }
        edits[key] = *typed;
    }
    // The edits stay local until they resolve, so a refused entry leaves the earlier ones in
    // place. An accepted set replaces the scenario's edits as a whole.
    const std::optional<TalkTime> time = Resolve(descriptor, edits, precise, error);
    if (time)
        m_edits[descriptor.ScenarioId] = edits;
    return time;
}

// Overwrites one field for each clock, starting at index 11, and keeps the others. With 24 fields
// there is room for at most 13 clocks; the count is checked first because the copy itself has no
// bound.
QString ScenarioCreationTimingDraft::ApplyWireTimes(const QString& message, const TalkTime& time) {
    constexpr qsizetype FirstClock = 11;
    QStringList parts = message.split(Message::Separator);
    if (parts.size() != 24)
        throw std::invalid_argument("Unexpected create-room message.");
    const QStringList texts = Texts(time);
    std::ranges::copy(texts, parts.begin() + FirstClock);
    return parts.join(Message::Separator);
}

} // namespace Dravelin::NewScenariosClient
