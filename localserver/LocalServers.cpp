/*
 * Puts the local servers together by adding one service after another to the Services base, then
 * saves the state once. The accounts and the state file come from that base, so they are there
 * before the first service is made.
 */
#include "localserver/LocalServers.h"

#include "localserver/achievements/AchievementService.h"
#include "localserver/assets/AssetHost.h"
#include "localserver/assistant/AssistantService.h"
#include "localserver/backend/Backend.h"
#include "localserver/clans/ClanHall.h"
#include "localserver/clans/ClanOffice.h"
#include "localserver/collections/PlayerCollections.h"
#include "localserver/competitions/CompetitionDesk.h"
#include "localserver/competitions/JudgingCalls.h"
#include "localserver/competitions/OfficialRooms.h"
#include "localserver/competitions/PrizeGiving.h"
#include "localserver/competitions/PrizeLedger.h"
#include "localserver/customization/CustomizationCalls.h"
#include "localserver/game/SimulatedGames.h"
#include "localserver/guide/GuideService.h"
#include "localserver/management/ManagementService.h"
#include "localserver/ranking/RankingService.h"
#include "localserver/realtime/RealtimeService.h"
#include "localserver/results/ResultsService.h"
#include "localserver/rooms/GameServers.h"
#include "localserver/scenarios/game/SimulatedScenarios.h"
#include "localserver/scenarios/settings/ScenarioService.h"
#include "localserver/social/SimulatedFriends.h"
#include "localserver/social/SocialService.h"
#include "localserver/stickers/StickerService.h"
#include "localserver/voice/VoiceService.h"

namespace Dravelin::Local {

LocalServers::LocalServers(const Options& options) : Services(options) {
    // Each may use those above it.
    Add<GameServers>();
    Add<ManagementService>();
    Add<StickerService>();
    Add<VoiceService>();
    Add<SimulatedGames>();
    Add<SimulatedScenarios>();
    Add<ScenarioService>();
    Add<ResultsService>();
    Add<Backend>();
    Add<ClanHall>();
    Add<ClanOffice>();
    Add<RankingService>();
    Add<CustomizationCalls>();
    Add<AchievementService>();
    Add<AssetHost>();
    Add<AssistantService>();
    Add<RealtimeService>();
    Add<GuideService>();
    Add<CompetitionDesk>();
    Add<PrizeLedger>();
    Add<PrizeGiving>();
    Add<JudgingCalls>();
    Add<OfficialRooms>();
    Add<PlayerCollections>();
    Add<SocialService>();
    Add<SimulatedFriends>();
    // Services may change their state while they are made, as AchievementService does when it
    // keeps the first claims without saving. One Save after the last Add writes all of that
    // together; it throws when the file cannot be written.
    State().Save();
}

} // namespace Dravelin::Local
