#pragma once

#include "protocol/messages/Dialect.h"
#include "protocol/rooms/GameKinds.h"

#include <nlohmann/json_fwd.hpp>

#include <optional>

namespace Dravelin {

/// Builds and reads the messages of the lobby and room links: the header, a code, and each field after a caret.
class Message {
public:
    static inline const QString CharsVallidator = QStringLiteral("~*!%");
    static constexpr char16_t Separator = u'^';

    /// Any message, from ints, flags and texts. A text loses the separators it holds.
    template <class... Values>
    static QString Create(MessageType type, const Values&... values) {
        return Grammar().Create(type, values...);
    }

    /// `Unknown` without the header or for a code that is not in the table. The fields are not checked.
    static MessageType TranslateMessage(QStringView message, QStringList& Params);
    /// Reads and checks a message, without copying its fields.
    static const Dialect<MessageType>& Grammar();

    /// Whether a typed name or password can travel unchanged.
    static bool CanCarry(QStringView text) { return !text.contains(Separator); }
    /// A chat line or a reason, without bars, carets and headers.
    static QString WithoutSeparators(QString text);

    static bool IsProtectedVoiceSession(QStringView text);
    /// What may be logged of a message: a placeholder for the protected ones, the bare code for one that can hold a
    /// secret, else the message itself.
    static QString ForLog(QStringView message);

    static QString CreateMessageMicOpen(int RoomIdNumber);
    static QString CreateMessageMicClose(int RoomIdNumber);
    static QString CreateMessageMicAllow(int RoomIdNumber);
    static QString CreateMessageMicDisallow(int RoomIdNumber);
    static QString CreateMessageLike(int RoomIdNumber);
    static QString CreateMessageDisLike(int RoomIdNumber);
    static QString CreateMessageHandUp(int RoomIdNumber);
    static QString CreateMessageAddToVoipGroup(int RoomIdNumber);
    static QString CreateMessageRemoveFromVoipGroup(int RoomIdNumber);
    static QString CreateMessageEmoji(int RoomIdNumber, int EmojiID);
    static QString CreateMessageTextMessage(int RoomIdNumber, const QString& text);
    static QString CreateMessageRequestToRemoveUser(const QString& UserName);
    static QString CreateMessageUserBanned(const QString& UserName, int stateBan);
    static QString CreateMessageUnjoin(const QString& username);
    static QString CreateMessageSetAsGod(const QString& username, const QString& UserDefenation);
    static QString CreateMessageRemoveFromGod(const QString& username);
    static QString CreateMessageBannLimitPlayer(const QString& username, int hours, bool CloseApp,
                                                const QString& Detail);
    static QString CreateMessageAdminRequest();
    static QString CreateMessageSetBoostMic(int state, int RoomIdNumber);
    static QString CreateMessagesetAge(int Age, int RoomIdNumber);
    static QString CreateMessageClearVoipGroup();
    static QString CreateMessageEnableVoipGroup();
    static QString CreateMessageDisableVoipGroup();
    static QString CreateMessageChangeSeat(int RoomIdNumberFirst, int RoomIdNumberSecond);
    static QString CreateMessageBlockSendTextMessage(int RoomIdNumber, bool State);
    static QString CreateMessageRoomManagementRequest(const QString& encoded);
    static QString CreateMessageUserBannedList(const QStringList& ListUserNames = {});
    static QString CreateMessageAnalitycsResault(const nlohmann::ordered_json& records);
    static QString CreateMessageVoiceTransportCapabilities();
    static QString CreateMessageVoiceTransportSession(bool renew);
    static QString CreateMessageListenToRoom2(bool enabled, const QString& requestId);
    static QString CreateMessageRoomManagementCapabilities();
    static QString CreateMessageInteractionCapabilities(std::optional<int> scenarioId = {}, bool zive = false);
    /// The clocks are whole seconds. Check the name and the password with CanCarry first.
    static QString CreateMessageCreateRoom(const QString& roomName, const QString& UsernameCreator, int senario,
                                           bool IsPublic, const QString& password, const QString& CreatorDisplayname,
                                           GameType gameType, int roomLocationIndex, int chairIndex, int RaviIndex,
                                           int timeMoarefe, int timeChalenge, int timeTurnNormal, int timeDefaiie,
                                           int timeKalamAkhar, int timeChaous, int timeNightDeraz, int timeNightCity,
                                           int minAcctypeViewer, bool hideMessage, bool RandomSeat, int roomNameId,
                                           bool isClan);
};

/// The messages of the matchmaker link: the same frames with another header, and commas between the fields.
const Dialect<MatchMessageType>& MatchGrammar();

} // namespace Dravelin
