#pragma once

#include "engine/scene/Component.h"

namespace Dravelin {

struct ClanMembershipHistory;
struct UserGameHistory;

/// One finished game.
class GameHistoryUIElement : public Component {
    Q_OBJECT
    ELEMENT(txtRoomName)
    ELEMENT(txtWinner)
    ELEMENT(txtSenario)
    ELEMENT(txtDate)
    ELEMENT(txtViewer)
    /// Both are 0 where the record's number is not known.
    SHOWN_VALUE(int, scenario, 0)
    SHOWN_VALUE(int, winner, 0)

public:
    void Bind(const UserGameHistory& history);
};

/// One past or present membership of a clan.
class ClanMembershipHistoryUielement : public Component {
    Q_OBJECT
    ELEMENT_AS(txt, Txt)
    ELEMENT(imgAvatar)
    ELEMENT(txtJoinDate)
    ELEMENT(txtLeftDate)
    ELEMENT(txtJoinGameDount)

public:
    void Bind(const ClanMembershipHistory& record);
};

} // namespace Dravelin
