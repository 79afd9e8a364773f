#pragma once

#include "core/Record.h"
#include "protocol/rooms/GameKinds.h"

namespace Dravelin::NewScenariosClient {

/// What a server can do beyond the classic games.
namespace Feature {
inline constexpr QStringView OrderedState = u"ordered-state";
inline constexpr QStringView GenericAbility = u"generic-ability";
inline constexpr QStringView DynamicPanel = u"dynamic-panel";
/// Classic scenarios have settings too.
inline constexpr QStringView PilotSettings = u"pilot-settings";
inline constexpr QStringView DisplayOrder = u"scenario-display-order";
/// Clocks may be fractions of a second.
inline constexpr QStringView PreciseTimes = u"precise-room-times";
inline constexpr QStringView Zive = u"zive";
} // namespace Feature

struct InteractionRoleDescriptor {
    int Id = 0;
    QString Key;
    QString Name;
    /// "City", "Deraz", or another.
    QString Side;

    RECORD(Id, Key, Name, Side)
};

struct InteractionNumberSetting {
    int Value = 0;
    int Minimum = 0;
    int Maximum = 0;
    bool RoomEditable = false;

    bool Allows(int number) const { return number >= Minimum && number <= Maximum; }
    RECORD(Value, Minimum, Maximum, RoomEditable)
};

struct InteractionRuleSetting {
    bool Value = false;
    bool RoomEditable = false;

    RECORD(Value, RoomEditable)
};

struct InteractionScenarioCatalogEntry {
    int ScenarioId = 0;
    QString Key;
    QString DisplayName;
    int ImageId = 0;
    /// As long as it stays the same, so do the roles, settings and rules.
    QString Version;
    std::optional<int> DisplayIndex;
    QList<int> PlayerCounts;
    std::optional<QList<InteractionRoleDescriptor>> Roles;
    std::optional<QMap<QString, InteractionNumberSetting>> RoomSettings;
    std::optional<QMap<QString, InteractionRuleSetting>> RoomRules;

    RECORD(ScenarioId, Key, DisplayName, ImageId, Version, DisplayIndex | AtLeast(0),
           PlayerCounts | UpTo(16) | Each(Within(1, 16)), Roles | UpTo(64), RoomSettings, RoomRules)
};

struct InteractionScenarioDisplayOrder {
    int ScenarioId = 0;
    int DisplayIndex = 0;

    RECORD(ScenarioId | AtLeast(0), DisplayIndex | AtLeast(0))
};

/// What a lobby or room server offers, or the details of the scenario that was asked for.
struct InteractionCapabilityResponse {
    int Version = 1;
    bool Accepted = false;
    QString Error;
    std::optional<int> RequestedScenarioId;
    /// It only brings the settings of one classic scenario.
    bool SettingsOnly = false;
    QStringList Features;
    QList<InteractionScenarioCatalogEntry> Scenarios;
    std::optional<QList<InteractionScenarioDisplayOrder>> ScenarioDisplayOrder;

    bool Supports(QStringView feature) const { return Features.contains(feature); }

    std::string_view Contradiction() const;
    RECORD(Version | Present() | Within(1, 1), Accepted | Present(), Error, RequestedScenarioId, SettingsOnly,
           Features | Present() | UpTo(32),
           Scenarios | Present() | UpTo(11) | Distinct(&InteractionScenarioCatalogEntry::ScenarioId),
           ScenarioDisplayOrder | UpTo(19) | Distinct(&InteractionScenarioDisplayOrder::ScenarioId))
};

} // namespace Dravelin::NewScenariosClient
