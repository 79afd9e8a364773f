#include "table/cards/RoomProfileDecorations.h"

#include "media/appearance/RoomCardAppearance.h"
#include "table/cards/LobbyItem.h"

namespace Dravelin {

namespace {
QString Key(const char* prefix, int id) {
    return RoomCardAppearance::Key(prefix, id, false).value_or(QString());
}
} // namespace

// The pictures load their keys themselves while they are in view, and drop a load that a new key overtakes.
void RoomProfileDecorations::Refresh(const LobbyItem& card) {
    const ClientProfile* profile = card.usr ? card.usr->ClientProfile.get() : nullptr;
    setPictureKey(card.imgMicrophone, Key("mic/", profile ? profile->MicrophoneId : -1));
    setPictureKey(card.imgHand, Key("hand/", profile ? profile->HandId : -1));
}

} // namespace Dravelin
