#pragma once

#include "protocol/messages/Dialect.h"
#include "protocol/records/Clan.h"

/// The messages of the server that tells of what is new on a clan's board.
namespace Dravelin::MessageBR {

enum class MessageType {
    authentication,
    authenticationResualt,
    userDisconectFromServer,
    ConnectedToServer,
    DoOK,
    Ping,
    AccessBlocked,
    ErrorInDoThis,
    /// Asks for the messages of the clans with these ids.
    Subscribe,
    SendMessageToRoom,
    DeleteMessage,
    Unknown
};

const Dialect<MessageType>& Grammar();

/// Whatever follows a message's date is its text, separators included. One without a readable date has none.
ClanMessage ReadMessage(const Parsed<MessageType>& message);
QString WriteMessage(const ClanMessage& message);

} // namespace Dravelin::MessageBR
