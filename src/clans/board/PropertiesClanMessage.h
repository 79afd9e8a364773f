#pragma once

#include "engine/scene/Component.h"
#include "protocol/records/Clan.h"

namespace Dravelin::Clans {

/// What the player may do with a message of a clan's board.
class PropertiesClanMessage : public Component {
    Q_OBJECT
    SHOWN_VALUE(bool, canShowProfile, false)
    SHOWN_VALUE(bool, canDelete, false)
    SHOWN_VALUE(QString, sender, {})
    SHOWN_VALUE(QString, text, {})

public:
    ClanMessage clanMessage;

    /// Opens the panel on the message.
    void Bind(const ClanMessage& message);
    Q_INVOKABLE void ShowProfileUser();
    Q_INVOKABLE void DeleteMessage();
    Q_INVOKABLE void Close() { hide(element()); }

signals:
    void deleted(int messageId);
};

} // namespace Dravelin::Clans
