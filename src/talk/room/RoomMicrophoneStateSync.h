#pragma once

namespace Dravelin {
class LobbyItem;
class RoomConnection;
} // namespace Dravelin

/// For games that tell by their own state whose microphone is open, in place of the room's messages. What is known of a
/// member stays in the member's record, from which every new card is bound.
namespace Dravelin::ClientVoice::RoomMicrophoneStateSync {

/// Bit n stands for the player on seat n. Nothing unless it is the present room's link.
void ApplyPlayerIndicators(const RoomConnection& source, int openMask);
/// Shows what is known of the seat, if the card stands for its member.
void ApplyIndicatorCard(const RoomConnection& source, int seat, LobbyItem& card);

} // namespace Dravelin::ClientVoice::RoomMicrophoneStateSync
