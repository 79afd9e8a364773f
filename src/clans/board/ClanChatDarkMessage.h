#pragma once

#include "engine/scene/Component.h"
#include "protocol/records/Clan.h"

namespace Dravelin::Clans {

/// One message of a clan's board, in its bubble.
class ClanChatDarkMessage : public Component {
    Q_OBJECT
    SHOWN_VALUE(int, id, 0)
    /// The player's own, or the clan's itself.
    SHOWN_VALUE(bool, outgoing, false)
    SHOWN_VALUE(bool, isSystem, false)
    /// The name of another player; it passes the sanitiser where it is shown, as the text does.
    SHOWN_VALUE(QString, sender, {})
    SHOWN_VALUE(QString, avatar, {})
    SHOWN_VALUE(QString, text, {})
    SHOWN_VALUE(QString, reactions, {})
    SHOWN_VALUE(QString, time, {})
    /// Over the first message of a day.
    SHOWN_VALUE(QString, day, {})

public:
    /// Stands in place of a player's id in the clan's own messages.
    static constexpr int SystemUser = -1;

    void Bind(const ClanMessage& message, int player, bool beginsDay);
};

/// The day on which a message was written, where the player is; none for one without a time.
QDate DayOf(const ClanMessage& message);

} // namespace Dravelin::Clans
