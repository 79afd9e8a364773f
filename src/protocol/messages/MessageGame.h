#pragma once

#include "protocol/messages/Codes.h"
#include "protocol/messages/Fields.h"
#include "protocol/messages/MessageType.h"

namespace Dravelin {

/// Builds and reads in-game commands: a code, then each field after a backquote. The room link carries one as the
/// only field of its game command message.
class MessageGame {
public:
    using MessageGameType = Dravelin::MessageGameType;
    static constexpr char16_t Separator = u'`';

    /// Any command, from ints, flags and texts. A text loses the separators it holds.
    template <class... Values>
    static QString Create(MessageGameType type, const Values&... values) {
        QString command = CodeOf(type);
        (AppendField(command, Separator, values), ...);
        return command;
    }

    /// `Unknown` for a code that is not in the table. The handler of a command checks its parameters.
    static MessageGameType TranslateMessage(QStringView message, QStringList& Params);

    /// What comes of the right to speak with that command.
    static RightToSpeak RightToSpeakAfter(QStringView message);

    static QString CodeOf(MessageGameType type);
    /// The name of the value, such as "FireDeraz"; "Unknown" for a number without one.
    static QString NameOf(MessageGameType type);

    static QString CreateMessageFireDeraz(int RoomIdNumber);
    static QString CreateMessageFireTakTirAndaz(int RoomIdNumber);
    static QString CreateMessageFireTakavar(int RoomIdNumber);
    static QString CreateMessageQueryKaragah(int RoomIdNumber);
    static QString CreateMessageQueryKhabarnegar(int RoomIdNumber);
    static QString CreateMessageRescuePezeshk(int RoomIdNumber);
    static QString CreateMessageHostageGerugangir(int RoomIdNumber);
    static QString CreateMessageNegotitateMozakerekonande(int RoomIdNumber);
    static QString CreateMessageGuardNegahban(int RoomIdNumber);
    static QString CreateMessageGrantGunReal(int RoomIdNumber);
    static QString CreateMessageGrantGunFake(int RoomIdNumber);
    static QString CreateMessageFireRoozReal(int RoomIdNumber);
    static QString CreateMessageFireRoozFake(int RoomIdNumber);
    static QString CreateMessageReaserchMohamghegh(int RoomIdNumber);
    static QString CreateMessageInquestBazpors(int RoomIdNumber);
    static QString CreateMessageNegativeShayad(int RoomIdNumber);
    static QString CreateMessageYakoozaCityGodFather(int RoomIdNumber);
    static QString CreateMessageYakoozaDerazGodFather(int RoomIdNumber);
    static QString CreateMessageSetDyePlayer(int RoomIdNumber);
    static QString CreateMessageSetLivePlayer(int RoomIdNumber);
    static QString CreateMessageNostradamoosSelect(int RoomIdNumber);
    static QString CreateMessageConstantinLivePlayer(int RoomIdNumber);
    static QString CreateMessageJurnalistReport(int RoomIdNumber);
    static QString CreateMessageFireHerfei(int RoomIdNumber);
    static QString CreateMessageDisableMatador(int RoomIdNumber);
    static QString CreateMessageSilencer(int RoomIdNumber);
    static QString CreateMessageFaceOff(int RoomIdNumber);
    static QString CreateMessageKhalSelah(int RoomIdNumber);
    static QString CreateMessageRelive(int RoomIdNumber);
    static QString CreateMessageMagicJack(int RoomIdNumber);
    static QString CreateMessageWakeUpOcean(int RoomIdNumber);
    static QString CreateMessageDisableShobadeBaz(int RoomIdNumber);
    static QString CreateMessageFireZudiac(int RoomIdNumber);
    static QString CreateMessageVoteIs(int RoomIdNumber);
    static QString CreateMessageLike(int RoomIdNumber);
    static QString CreateMessageDisLike(int RoomIdNumber);
    static QString CreateMessageNatoii(int RoomIdNumber, int RoleId);
    static QString CreateMessageNatoiiSherlook(int RoomIdNumber, int RoleId);
    static QString CreateMessagePlantBombGozar(int RoomIdNumber, int Code);
    static QString CreateMessageDefuseBomb(int RoomIdNumber, int Code);
    static QString CreateMessageEmoji(int RoomIdNumber, int EmojiID);
    static QString CreateMessageSupport(int RoomIdNumberTarget);
    static QString CreateMessageHate(int RoomIdNumberTarget);
    static QString CreateMessageReport(int RoomIdNumber, int RoomIdNumberTarget, int ReportID);
    static QString CreateMessageReportAnswer(int RoomIdNumberTarget, int QuestionID, bool answer);
    static QString CreateMessageChalenge(int GiverId, int GetterID);
    static QString CreateMessageWantChalenge(int TalkerId, int WanterID);
    static QString CreateMessageSkip(int SkiperIdInRoom);
    static QString CreateMessageVote(int TargetIdInRoom, bool answer);
    static QString CreateMessageContiniueInquestBazporsResualt(bool Continue);
    static QString CreateMessageNostradamoosBlongToSide(bool IsblongsToDeraz);
    static QString CreateMessageLastCardSelct(int cardID);
    static QString CreateMessageMohafezQuestionAnswer(bool Answer);
    static QString CreateMessagePauseGame();
    static QString CreateMessageResumeGame();
};

} // namespace Dravelin
