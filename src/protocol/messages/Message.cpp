#include "protocol/messages/Message.h"

#include "protocol/messages/WireJson.h"

namespace Dravelin {
namespace {
bool BeginsWith(QStringView message, QStringView afterHeader) {
    return message.startsWith(Message::CharsVallidator) &&
           message.sliced(Message::CharsVallidator.size()).startsWith(afterHeader);
}
} // namespace

const Dialect<MessageType>& Message::Grammar() {
    static const Dialect<MessageType> dialect(CharsVallidator, Separator, RoomCodes());
    return dialect;
}

const Dialect<MatchMessageType>& MatchGrammar() {
    static const Dialect<MatchMessageType> dialect(QStringLiteral("#$%"), u',', MatchCodes());
    return dialect;
}

MessageType Message::TranslateMessage(QStringView message, QStringList& Params) {
    Fields fields;
    const auto* code = Grammar().Split(message, fields);
    Params = ToStringList(fields);
    return code ? code->type : MessageType::Unknown;
}

QString Message::WithoutSeparators(QString text) {
    // Taking one header out can bring the halves of another together, so they go as they form.
    QString clean;
    for (const QChar character : text.remove(u'|').remove(Separator)) {
        if (clean.append(character).endsWith(CharsVallidator))
            clean.chop(CharsVallidator.size());
    }
    return clean;
}

bool Message::IsProtectedVoiceSession(QStringView text) {
    return BeginsWith(text, u"vcs^");
}

QString Message::ForLog(QStringView message) {
    if (IsProtectedVoiceSession(message))
        return QStringLiteral("vcs [protected]");
    for (const char16_t* beginning : {u"icr^", u"gcm^ix", u"rmstate^", u"rmack^", u"rmcmd^"}) {
        if (BeginsWith(message, beginning))
            return QStringLiteral("[protected interaction]");
    }
    return Grammar().ForLog(message);
}

QString Message::CreateMessageMicOpen(int RoomIdNumber) {
    return Create(MessageType::MicOpen, RoomIdNumber);
}

QString Message::CreateMessageMicClose(int RoomIdNumber) {
    return Create(MessageType::MicClose, RoomIdNumber);
}

QString Message::CreateMessageMicAllow(int RoomIdNumber) {
    return Create(MessageType::MicAllow, RoomIdNumber);
}

QString Message::CreateMessageMicDisallow(int RoomIdNumber) {
    return Create(MessageType::MicDisallow, RoomIdNumber);
}

QString Message::CreateMessageLike(int RoomIdNumber) {
    return Create(MessageType::Like, RoomIdNumber);
}

QString Message::CreateMessageDisLike(int RoomIdNumber) {
    return Create(MessageType::DisLike, RoomIdNumber);
}

QString Message::CreateMessageHandUp(int RoomIdNumber) {
    return Create(MessageType::HandUp, RoomIdNumber);
}

QString Message::CreateMessageAddToVoipGroup(int RoomIdNumber) {
    return Create(MessageType::AddToVoipGroup, RoomIdNumber);
}

QString Message::CreateMessageRemoveFromVoipGroup(int RoomIdNumber) {
    return Create(MessageType::RemoveFromVoipGroup, RoomIdNumber);
}

QString Message::CreateMessageEmoji(int RoomIdNumber, int EmojiID) {
    return Create(MessageType::Emoji, RoomIdNumber, EmojiID);
}

QString Message::CreateMessageTextMessage(int RoomIdNumber, const QString& text) {
    return Create(MessageType::TextMessage, RoomIdNumber, text);
}

QString Message::CreateMessageRequestToRemoveUser(const QString& UserName) {
    return Create(MessageType::RequestToRemoveUser, UserName);
}

QString Message::CreateMessageUserBanned(const QString& UserName, int stateBan) {
    return Create(MessageType::UserBanned, UserName, stateBan);
}

QString Message::CreateMessageUnjoin(const QString& username) {
    return Create(MessageType::Unjoin, username);
}

QString Message::CreateMessageSetAsGod(const QString& username, const QString& UserDefenation) {
    return Create(MessageType::SetAsGod, username, UserDefenation);
}

QString Message::CreateMessageRemoveFromGod(const QString& username) {
    return Create(MessageType::RemoveFromGod, username);
}

QString Message::CreateMessageBannLimitPlayer(const QString& username, int hours, bool CloseApp,
                                              const QString& Detail) {
    return Create(MessageType::BannLimitPlayer, username, hours, CloseApp, Detail);
}

QString Message::CreateMessageAdminRequest() {
    return Create(MessageType::AdminRequest);
}

QString Message::CreateMessageSetBoostMic(int state, int RoomIdNumber) {
    return Create(MessageType::SetBoostMic, state, RoomIdNumber);
}

QString Message::CreateMessagesetAge(int Age, int RoomIdNumber) {
    return Create(MessageType::SetAge, Age, RoomIdNumber);
}

QString Message::CreateMessageClearVoipGroup() {
    return Create(MessageType::ClearVoipGroup);
}

QString Message::CreateMessageEnableVoipGroup() {
    return Create(MessageType::EnableVoipGroup);
}

QString Message::CreateMessageDisableVoipGroup() {
    return Create(MessageType::DisableVoipGroup);
}

QString Message::CreateMessageChangeSeat(int RoomIdNumberFirst, int RoomIdNumberSecond) {
    return Create(MessageType::ChangeSeat, RoomIdNumberFirst, RoomIdNumberSecond);
}

QString Message::CreateMessageBlockSendTextMessage(int RoomIdNumber, bool State) {
    return Create(MessageType::BlockSendTextMessage, RoomIdNumber, State);
}

QString Message::CreateMessageRoomManagementRequest(const QString& encoded) {
    return Create(MessageType::RoomManagementRequest, encoded);
}

QString Message::CreateMessageUserBannedList(const QStringList& ListUserNames) {
    return Create(MessageType::UserBannedList, ToWireJson(ListUserNames));
}

QString Message::CreateMessageAnalitycsResault(const nlohmann::ordered_json& records) {
    return Create(MessageType::AnalitycsResault, ToWireJson(records));
}

QString Message::CreateMessageVoiceTransportCapabilities() {
    return Create(MessageType::VoiceTransportCapabilities, 2);
}

QString Message::CreateMessageVoiceTransportSession(bool renew) {
    return Create(MessageType::VoiceTransportSession, renew ? "renew" : "get");
}

QString Message::CreateMessageListenToRoom2(bool enabled, const QString& requestId) {
    return Create(MessageType::ListenToRoom2, requestId, enabled);
}

QString Message::CreateMessageRoomManagementCapabilities() {
    return Create(MessageType::RoomManagementCapabilities, 1);
}

QString Message::CreateMessageInteractionCapabilities(std::optional<int> scenarioId, bool zive) {
    const int version = zive ? 2 : 1;
    return scenarioId ? Create(MessageType::InteractionCapabilities, version, *scenarioId)
                      : Create(MessageType::InteractionCapabilities, version);
}

QString Message::CreateMessageCreateRoom(const QString& roomName, const QString& UsernameCreator, int senario,
                                         bool IsPublic, const QString& password, const QString& CreatorDisplayname,
                                         GameType gameType, int roomLocationIndex, int chairIndex, int RaviIndex,
                                         int timeMoarefe, int timeChalenge, int timeTurnNormal, int timeDefaiie,
                                         int timeKalamAkhar, int timeChaous, int timeNightDeraz, int timeNightCity,
                                         int minAcctypeViewer, bool hideMessage, bool RandomSeat, int roomNameId,
                                         bool isClan) {
    return Create(MessageType::CreateRoom, roomName, UsernameCreator, senario, IsPublic, password, CreatorDisplayname,
                  int(gameType), roomLocationIndex, chairIndex, RaviIndex, timeMoarefe, timeChalenge, timeTurnNormal,
                  timeDefaiie, timeKalamAkhar, timeChaous, timeNightDeraz, timeNightCity, minAcctypeViewer, hideMessage,
                  RandomSeat, roomNameId, isClan);
}

} // namespace Dravelin
