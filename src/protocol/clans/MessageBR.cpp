#include "protocol/clans/MessageBR.h"

#include "protocol/messages/Message.h"

namespace Dravelin::MessageBR {
namespace {

constexpr const char* Never = nullptr;
constexpr const char* Anything = "*";
constexpr bool Secret = true;

using enum RightToSpeak;
using enum MessageType;
constexpr Code<MessageType> Codes[] = {
    {authentication, "ath", Stays, "ttt", Never, Secret},
    {authenticationResualt, "are", Stays, Never, Anything},
    {userDisconectFromServer, "dcn", Stays, Never, Anything},
    {ConnectedToServer, "cnn", Stays, Never, Anything},
    {DoOK, "dok", Stays, Never, Anything},
    {Ping, "png", Stays, Never, Anything},
    {AccessBlocked, "acb", Stays, Never, Anything},
    {ErrorInDoThis, "eid", Stays, Never, Anything},
    {Subscribe, "sub", Stays, "t", Never},
    {SendMessageToRoom, "msg", Stays, Never, "itititt*"},
    {DeleteMessage, "del", Stays, Never, "ii"},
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
