#include "protocol/clans/MessageBR.h"

#include "protocol/messages/Message.h"

namespace Dravelin::MessageBR {
namespace {

constexpr const char* Never = nullptr;
constexpr const char* Anything = "*";
constexpr bool Secret = true;

using enum MessageType;
constexpr Code<MessageType> Codes[] = {
    {authentication, "ath", "ttt", Never, Secret},
    {authenticationResualt, "are", Never, Anything},
    {userDisconectFromServer, "dcn", Never, Anything},
    {ConnectedToServer, "cnn", Never, Anything},
    {DoOK, "dok", Never, Anything},
    {Ping, "png", Never, Anything},
    {AccessBlocked, "acb", Never, Anything},
    {ErrorInDoThis, "eid", Never, Anything},
    {Subscribe, "sub", "t", Never},
    {SendMessageToRoom, "msg", Never, "itititt*"},
    {DeleteMessage, "del", Never, "ii"},
};

} // namespace

const Dialect<MessageType>& Grammar() {
    static const Dialect<MessageType> dialect(Message::CharsVallidator, Message::Separator, Codes);
    return dialect;
}

ClanMessage ReadMessage(const Parsed<MessageType>& message) {
    constexpr qsizetype textField = 6;
    const QStringView text(message.fields[textField].begin(), message.fields.last().end());
    return {.Id = message.Integer(4),
            .ClanID = message.Integer(0),
            .UserID = message.Integer(2),
            .MessageDate = QDateTime::fromString(message.Text(5), Qt::ISODateWithMs),
            .Message = text.toString(),
            .DisplayName = message.Text(1),
            .Avatar = message.Text(3)};
}

QString WriteMessage(const ClanMessage& message) {
    return Grammar().Create(SendMessageToRoom, message.ClanID, message.DisplayName, message.UserID, message.Avatar,
                            message.Id, message.MessageDate.toUTC().toString(Qt::ISODateWithMs)) +
           Message::Separator + message.Message;
}

} // namespace Dravelin::MessageBR
