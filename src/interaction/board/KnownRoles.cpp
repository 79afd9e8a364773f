#include "interaction/board/KnownRoles.h"

#include "game/board/GamePlayManager.h"
#include "game/board/GameSession.h"
#include "media/roles/RoomRoleImages.h"
#include "media/roles/SelfRoleUi.h"
#include "net/NetworkManager.h"
#include "scenarios/catalog/ScenarioId.h"
#include "table/cards/GameItem.h"

namespace Dravelin::NewScenariosClient {
namespace {

constexpr int Boss = 1;
constexpr int BossToBe = 2;

bool ShowsOwnRole() {
    return !SelfRoleUi::NeedsAssignment(GameSession::instance->imgRole);
}

void ShowOwnRole(int scenario, int role) {
    NetworkManager& network = *NetworkManager::instance;
    if (ShowsOwnRole() && network.RoleIndex == role)
        return;
    network.RoleIndex = role;
    SelfRoleUi::Apply(GameSession::instance->imgRole, true, scenario, role);
}

} // namespace

void KnownRoles::Apply(const InteractionProjection& projection) {
    const QMap<int, int> permitted = projection.Private ? projection.Private->Domain.KnownRoles : QMap<int, int>();
    const int ownSeat = NetworkManager::instance->MyIdInRoom();
    if (permitted.contains(ownSeat))
        ShowOwnRole(projection.Scenario.Id, permitted[ownSeat]);
    else if (ShowsOwnRole())
        SelfRoleUi::ClearHud();

    HideAllBut(permitted);
    // The end shows all roles side by side, also those known before.
    if (std::exchange(isOver, projection.PublicState.Finished) != projection.PublicState.Finished)
        known.clear();
    if (!projection.Private || projection.Private->Moderator)
        return;

    FollowAppointment(projection);
    for (const auto& [seat, role] : permitted.asKeyValueRange())
        if (seat != ownSeat)
            Show(seat, role, projection.Scenario.Id);
}

void KnownRoles::HideAllBut(const QMap<int, int>& permitted) {
    for (const auto& [seat, shown] : QMap(known).asKeyValueRange()) {
        if (permitted.contains(seat))
            continue;
        if (shown.card)
            shown.card->HideRole();
        introShadowShown.remove(seat);
        known.remove(seat);
    }
}

void KnownRoles::Show(int seat, int role, int scenario) {
    GameItem* card = GamePlayManager::instance->PlayerInstantiated.value(seat);
    if (!card || !IsDue(seat, role, *card))
        return;
    card->ShowRole(true, role, scenario);
    if (!card->HasDeliveredRoleAssignment()) {
        card->HideRole();
        return;
    }
    known[seat] = {role, card, card->RoleCardLifetime()};
    if (introShadowDay >= 0)
        introShadowShown.insert(seat);
}

void KnownRoles::FollowAppointment(const InteractionProjection& projection) {
    const InteractionPublicState& state = projection.PublicState;
    const InteractionDomain& own = projection.Private->Domain;
    const bool isAppointed =
        (projection.Event && projection.Event->Kind == u"BossAppointment") ||
        std::ranges::find(own.Offers, "hanibal.appoint-boss", &InteractionOffer::AbilityId) != own.Offers.end();
    const bool isBossAtNight = projection.Scenario.Id == ScenarioId::Hanibal && !state.Finished && state.Cycle == 2 &&
                               own.KnownRoles.value(NetworkManager::instance->MyIdInRoom(), -1) == Boss;
    if (!isBossAtNight || introShadowDay != state.Day)
        introShadowDay = -1;
    if (isBossAtNight && isAppointed)
        introShadowDay = state.Day;
}

bool KnownRoles::IsDue(int seat, int role, const GameItem& card) const {
    const auto shown = known.find(seat);
    if (shown == known.end() || shown->role != role || shown->card != &card ||
        shown->lifetime != card.RoleCardLifetime())
        return true;
    return role == BossToBe && introShadowDay >= 0 && !introShadowShown.contains(seat);
}

void KnownRoles::Hide() {
    RoomRoleImages::ClearAll();
    introShadowShown.clear();
    introShadowDay = -1;
}

void KnownRoles::Clear() {
    Hide();
    SelfRoleUi::ClearHud();
    known.clear();
}

} // namespace Dravelin::NewScenariosClient
