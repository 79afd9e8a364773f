/*
 * Checks whether an account can have the room that a competition's definition asks for, and opens
 * it. `Obstacle` returns the code of the first check that fails, or an empty text. `Open` checks
 * nothing itself, so it must follow an `Obstacle` that came back empty for the same creator and
 * definition. Both find the room's name through `NameOf`.
 */
#include "localserver/competitions/CompetitionRooms.h"

#include "localserver/rooms/GameServers.h"
#include "localserver/rooms/Lobby.h"
#include "localserver/scenarios/book/ScenarioBook.h"
#include "scenarios/settings/ScenarioCreationTimingDraft.h"

#include <QCryptographicHash>

namespace Dravelin::Local::CompetitionRooms {

namespace {

// Id and name must both match, so a definition that holds an outdated name finds nothing. The
// pointer leads into the account's own list and is good only while that list stays unchanged.
const RoomName* NameOf(const Account& creator, const LobbyDefinition& wanted) {
    const auto name = std::ranges::find(creator.roomNames, wanted.RoomId, &RoomName::id);
    return name != creator.roomNames.end() && name->name == wanted.RoomName ? &*name : nullptr;
}

TalkTime ClocksOf(const LobbyDefinition& wanted) {
    TalkTime clocks;
    for (const auto& [key, value] : NewScenariosClient::ScenarioCreationTimingDraft::Clocks) {
        // A clock that is missing from the definition reads as 0 and, like a negative one, keeps
        // the default of `TalkTime`.
        const int milliseconds = wanted.TimingMs.value(QString::fromUtf16(key));
        clocks.*value = milliseconds > 0 ? milliseconds : clocks.*value;
    }
    return clocks;
}

} // namespace

QString Obstacle(GameServers& servers, const Account& creator, const LobbyDefinition& wanted) {
    // The scenario must be known before its player counts are looked up, so the order of these two
    // conditions matters.
    if (!servers.scenarios.contains(wanted.ScenarioId) ||
        !ScenarioBook::Of(wanted.ScenarioId).PlayerCounts.contains(wanted.PlayerCount))
        return "ConfigurationChanged";
    if (!NameOf(creator, wanted))
        return "InvalidRoomIdentity";
    const Lobby& lobby = servers.LobbyServer();
    if (lobby.PriceOfDesign({.RoomLocationIndex = wanted.Background, .ChairIndex = wanted.Chair}) != 0)
        return "BaseCostUnsupported";
    // `Created` means here that the room could be opened; nothing is opened yet. Results without a
    // case of their own count as a wrong identity.
    switch (lobby.MayOpen(creator, wanted.RoomId)) {
    case Lobby::Created: return {};
    case Lobby::NameInUse: return "RoomNameExists";
    case Lobby::TooManyRooms: return "RoomsFull";
    default: return "InvalidRoomIdentity";
    }
}

// The password is checked before everything else, so "InvalidPassword" hides any other obstacle. A
// public room must come with an empty password and any other room with a filled one. The hash is
// compared as upper-case hex of the password's UTF-8 bytes, so a definition with lower-case digits
// does not match.
QString Obstacle(GameServers& servers, const Account& creator, const LobbyDefinition& wanted, const QString& password) {
    const QByteArray hash = QCryptographicHash::hash(password.toUtf8(), QCryptographicHash::Sha256).toHex().toUpper();
    return password.isEmpty() == wanted.IsPublic && QString::fromLatin1(hash) == wanted.PasswordHash
               ? Obstacle(servers, creator, wanted)
               : "InvalidPassword";
}

Room& Open(GameServers& servers, const Account& creator, const LobbyDefinition& wanted, const QString& password,
           const QString& kind) {
    // Dereferenced without a check: this is where a call without a passed `Obstacle` would break.
    const RoomName& name = *NameOf(creator, wanted);
    // Score and game count come from the creator's room name, not from the definition. Hidden
    // viewing sets the least viewer access to the creator's own account type; otherwise it is 0.
    return servers.LobbyServer().Open({.record = {.name = name.name,
                                                  .MaxUser = wanted.PlayerCount,
                                                  .CreatorUsername = creator.profile.Username,
                                                  .SenarioIndex = wanted.ScenarioId,
                                                  .CreatorDisplayname = creator.profile.DisplayName,
                                                  .RoomLocationIndex = wanted.Background,
                                                  .ChairIndex = wanted.Chair,
                                                  .score = name.score,
                                                  .totalGame = name.totalGame,
                                                  .raviindex = wanted.Narrator},
                                       .password = password,
                                       .clocks = ClocksOf(wanted),
                                       .minViewerAccess = wanted.HideViewing ? creator.profile.AccType : 0,
                                       .randomSeats = wanted.RandomSeats,
                                       .hidesMessages = wanted.HideMessages,
                                       .competitionKind = kind});
}

} // namespace Dravelin::Local::CompetitionRooms
