#pragma once

#include "engine/scene/Component.h"

namespace Dravelin {

class LobbyItem;

/// Puts the microphone and the hand of a member's client profile on the card. The card adds it to its own element.
class RoomProfileDecorations : public Component {
    Q_OBJECT

public:
    void Refresh(const LobbyItem& card);
};

} // namespace Dravelin
