#include "management/PilotManagementUiPolicy.h"

#include "protocol/messages/MessageGame.h"

namespace Dravelin::RoomManagementClient::PilotManagementUiPolicy {

namespace {

using enum MessageGameType;

constexpr MessageGameType Abilities[] = {FireDeraz,
                                         FireTakTirAndaz,
                                         FireTakavar,
                                         QueryKaragah,
                                         QueryKhabarnegar,
                                         RescuePezeshk,
                                         HostageGerugangir,
                                         NegotitateMozakerekonande,
                                         Natoii,
                                         NatoiiSherlook,
                                         GuardNegahban,
                                         GrantGunReal,
                                         GrantGunFake,
                                         FireRoozReal,
                                         FireRoozFake,
                                         ReaserchMohamghegh,
                                         InquestBazpors,
                                         NegativeShayad,
                                         YakoozaCityGodFather,
                                         YakoozaDerazGodFather,
                                         NostradamoosSelect,
                                         NostradamoosBlongToSide,
                                         ConstantinLivePlayer,
                                         JurnalistReport,
                                         FireHerfei,
                                         DisableMatador,
                                         Silencer,
                                         FaceOff,
                                         KhalSelah,
                                         Relive,
                                         MagicJack,
                                         WakeUpOcean,
                                         DisableShobadeBaz,
                                         FireZudiac,
                                         PlantBombGozar,
                                         DefuseBomb,
                                         MohafezQuestionAnswer,
                                         ContiniueInquestBazporsResualt,
                                         VoteIs};

constexpr MessageGameType Votes[] = {InquiryNeededAnswer, ReportAnswer, Vote};

} // namespace

bool Blocks(MessageGameType type, const RoomManagement::RoomManagementGameState& game) {
    if (type == WantChalenge)
        return game.SelfChallengeRequestAllowed == false;
    if (game.SelfCommonActions.contains(MessageGame::NameOf(type)))
        return false;
    if (std::ranges::count(Votes, type) > 0)
        return game.SelfVotesBlocked;
    return game.SelfAbilitiesBlocked && std::ranges::count(Abilities, type) > 0;
}

} // namespace Dravelin::RoomManagementClient::PilotManagementUiPolicy
