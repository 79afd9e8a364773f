#pragma once

#include "protocol/messages/Dialect.h"
#include "protocol/rooms/GameKinds.h"

#include <nlohmann/json_fwd.hpp>

#include <optional>

namespace Dravelin {

/// Builds and reads the messages of the lobby and room links: the header, a code, and each field after a caret.
class Message {
public:
    using enum MessageType;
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

    static QString CreateMessageMicOpen(int RoomIdNumber) { return Create(MicOpen, RoomIdNumber); }
    static QString CreateMessageMicClose(int RoomIdNumber) { return Create(MicClose, RoomIdNumber); }
    static QString CreateMessageMicAllow(int RoomIdNumber) { return Create(MicAllow, RoomIdNumber); }
    static QString CreateMessageMicDisallow(int RoomIdNumber) { return Create(MicDisallow, RoomIdNumber); }
    static QString CreateMessageLike(int RoomIdNumber) { return Create(Like, RoomIdNumber); }
    static QString CreateMessageDisLike(int RoomIdNumber) { return Create(DisLike, RoomIdNumber); }
    static QString CreateMessageHandUp(int RoomIdNumber) { return Create(HandUp, RoomIdNumber); }
    static QString CreateMessageAddToVoipGroup(int RoomIdNumber) { return Create(AddToVoipGroup, RoomIdNumber); }
    static QString CreateMessageRemoveFromVoipGroup(int RoomIdNumber) {
        return Create(RemoveFromVoipGroup, RoomIdNumber);
    }
    static QString CreateMessageEmoji(int RoomIdNumber, int EmojiID) { return Create(Emoji, RoomIdNumber, EmojiID); }
    static QString CreateMessageTextMessage(int RoomIdNumber, const QString& text) {
        return Create(TextMessage, RoomIdNumber, text);
    }
    static QString CreateMessageRequestToRemoveUser(const QString& UserName) {
        return Create(RequestToRemoveUser, UserName);
    }
    static QString CreateMessageUserBanned(const QString& UserName, int stateBan) {
        return Create(UserBanned, UserName, stateBan);
    }
    static QString CreateMessageUnjoin(const QString& username) { return Create(Unjoin, username); }
    static QString CreateMessageSetAsGod(const QString& username, const QString& UserDefenation) {
        return Create(SetAsGod, username, UserDefenation);
    }
    static QString CreateMessageRemoveFromGod(const QString& username) { return Create(RemoveFromGod, username); }
    static QString CreateMessageBannLimitPlayer(const QString& username, int hours, bool CloseApp,
                                                const QString& Detail) {
        return Create(BannLimitPlayer, username, hours, CloseApp, Detail);
    }
    static QString CreateMessageAdminRequest() { return Create(AdminRequest); }
    static QString CreateMessageSetBoostMic(int state, int RoomIdNumber) {
        return Create(SetBoostMic, state, RoomIdNumber);
    }
    static QString CreateMessagesetAge(int Age, int RoomIdNumber) { return Create(SetAge, Age, RoomIdNumber); }
    static QString CreateMessageClearVoipGroup() { return Create(ClearVoipGroup); }
    static QString CreateMessageEnableVoipGroup() { return Create(EnableVoipGroup); }
    static QString CreateMessageDisableVoipGroup() { return Create(DisableVoipGroup); }
    static QString CreateMessageChangeSeat(int RoomIdNumberFirst, int RoomIdNumberSecond) {
        return Create(ChangeSeat, RoomIdNumberFirst, RoomIdNumberSecond);
    }
    static QString CreateMessageBlockSendTextMessage(int RoomIdNumber, bool State) {
        return Create(BlockSendTextMessage, RoomIdNumber, State);
    }
    static QString CreateMessageRoomManagementRequest(const QString& encoded) {
        return Create(RoomManagementRequest, encoded);
    }
    static QString CreateMessageUserBannedList(const QStringList& ListUserNames = {});
    static QString CreateMessageAnalitycsResault(const nlohmann::ordered_json& records);
    static QString CreateMessageVoiceTransportCapabilities() { return Create(VoiceTransportCapabilities, 2); }
    static QString CreateMessageVoiceTransportSession(bool renew) {
        return Create(VoiceTransportSession, renew ? "renew" : "get");
    }
    static QString CreateMessageListenToRoom2(bool enabled, const QString& requestId) {
        return Create(ListenToRoom2, requestId, enabled);
    }
    static QString CreateMessageRoomManagementCapabilities() { return Create(RoomManagementCapabilities, 1); }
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
