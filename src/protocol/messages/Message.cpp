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

QString Message::CreateMessageUserBannedList(const QStringList& ListUserNames) {
    return Create(MessageType::UserBannedList, ToWireJson(ListUserNames));
}

QString Message::CreateMessageAnalitycsResault(const nlohmann::ordered_json& records) {
    return Create(MessageType::AnalitycsResault, ToWireJson(records));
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
