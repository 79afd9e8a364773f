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
    using enum MessageGameType;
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

    static QString CreateMessageFireDeraz(int RoomIdNumber) { return Create(FireDeraz, RoomIdNumber); }
    static QString CreateMessageFireTakTirAndaz(int RoomIdNumber) { return Create(FireTakTirAndaz, RoomIdNumber); }
    static QString CreateMessageFireTakavar(int RoomIdNumber) { return Create(FireTakavar, RoomIdNumber); }
    static QString CreateMessageQueryKaragah(int RoomIdNumber) { return Create(QueryKaragah, RoomIdNumber); }
    static QString CreateMessageQueryKhabarnegar(int RoomIdNumber) { return Create(QueryKhabarnegar, RoomIdNumber); }
    static QString CreateMessageRescuePezeshk(int RoomIdNumber) { return Create(RescuePezeshk, RoomIdNumber); }
    static QString CreateMessageHostageGerugangir(int RoomIdNumber) { return Create(HostageGerugangir, RoomIdNumber); }
    static QString CreateMessageNegotitateMozakerekonande(int RoomIdNumber) {
        return Create(NegotitateMozakerekonande, RoomIdNumber);
    }
    static QString CreateMessageGuardNegahban(int RoomIdNumber) { return Create(GuardNegahban, RoomIdNumber); }
    static QString CreateMessageGrantGunReal(int RoomIdNumber) { return Create(GrantGunReal, RoomIdNumber); }
    static QString CreateMessageGrantGunFake(int RoomIdNumber) { return Create(GrantGunFake, RoomIdNumber); }
    static QString CreateMessageFireRoozReal(int RoomIdNumber) { return Create(FireRoozReal, RoomIdNumber); }
    static QString CreateMessageFireRoozFake(int RoomIdNumber) { return Create(FireRoozFake, RoomIdNumber); }
    static QString CreateMessageReaserchMohamghegh(int RoomIdNumber) {
        return Create(ReaserchMohamghegh, RoomIdNumber);
    }
    static QString CreateMessageInquestBazpors(int RoomIdNumber) { return Create(InquestBazpors, RoomIdNumber); }
    static QString CreateMessageNegativeShayad(int RoomIdNumber) { return Create(NegativeShayad, RoomIdNumber); }
    static QString CreateMessageYakoozaCityGodFather(int RoomIdNumber) {
        return Create(YakoozaCityGodFather, RoomIdNumber);
    }
    static QString CreateMessageYakoozaDerazGodFather(int RoomIdNumber) {
        return Create(YakoozaDerazGodFather, RoomIdNumber);
    }
    static QString CreateMessageSetDyePlayer(int RoomIdNumber) { return Create(SetDyePlayer, RoomIdNumber); }
    static QString CreateMessageSetLivePlayer(int RoomIdNumber) { return Create(SetLivePlayer, RoomIdNumber); }
    static QString CreateMessageNostradamoosSelect(int RoomIdNumber) {
        return Create(NostradamoosSelect, RoomIdNumber);
    }
    static QString CreateMessageConstantinLivePlayer(int RoomIdNumber) {
        return Create(ConstantinLivePlayer, RoomIdNumber);
    }
    static QString CreateMessageJurnalistReport(int RoomIdNumber) { return Create(JurnalistReport, RoomIdNumber); }
    static QString CreateMessageFireHerfei(int RoomIdNumber) { return Create(FireHerfei, RoomIdNumber); }
    static QString CreateMessageDisableMatador(int RoomIdNumber) { return Create(DisableMatador, RoomIdNumber); }
    static QString CreateMessageSilencer(int RoomIdNumber) { return Create(Silencer, RoomIdNumber); }
    static QString CreateMessageFaceOff(int RoomIdNumber) { return Create(FaceOff, RoomIdNumber); }
    static QString CreateMessageKhalSelah(int RoomIdNumber) { return Create(KhalSelah, RoomIdNumber); }
    static QString CreateMessageRelive(int RoomIdNumber) { return Create(Relive, RoomIdNumber); }
    static QString CreateMessageMagicJack(int RoomIdNumber) { return Create(MagicJack, RoomIdNumber); }
    static QString CreateMessageWakeUpOcean(int RoomIdNumber) { return Create(WakeUpOcean, RoomIdNumber); }
    static QString CreateMessageDisableShobadeBaz(int RoomIdNumber) { return Create(DisableShobadeBaz, RoomIdNumber); }
    static QString CreateMessageFireZudiac(int RoomIdNumber) { return Create(FireZudiac, RoomIdNumber); }
    static QString CreateMessageVoteIs(int RoomIdNumber) { return Create(VoteIs, RoomIdNumber); }
    static QString CreateMessageLike(int RoomIdNumber) { return Create(Like, RoomIdNumber); }
    static QString CreateMessageDisLike(int RoomIdNumber) { return Create(DisLike, RoomIdNumber); }
    static QString CreateMessageNatoii(int RoomIdNumber, int RoleId) { return Create(Natoii, RoomIdNumber, RoleId); }
    static QString CreateMessageNatoiiSherlook(int RoomIdNumber, int RoleId) {
        return Create(NatoiiSherlook, RoomIdNumber, RoleId);
    }
    static QString CreateMessagePlantBombGozar(int RoomIdNumber, int Code) {
        return Create(PlantBombGozar, RoomIdNumber, Code);
    }
    static QString CreateMessageDefuseBomb(int RoomIdNumber, int Code) {
        return Create(DefuseBomb, RoomIdNumber, Code);
    }
    static QString CreateMessageEmoji(int RoomIdNumber, int EmojiID) { return Create(Emoji, RoomIdNumber, EmojiID); }
    static QString CreateMessageSupport(int RoomIdNumberTarget) { return Create(Support, RoomIdNumberTarget); }
    static QString CreateMessageHate(int RoomIdNumberTarget) { return Create(Hate, RoomIdNumberTarget); }
    static QString CreateMessageReport(int RoomIdNumber, int RoomIdNumberTarget, int ReportID) {
        return Create(Report, RoomIdNumber, RoomIdNumberTarget, ReportID);
    }
    static QString CreateMessageReportAnswer(int RoomIdNumberTarget, int QuestionID, bool answer) {
        return Create(ReportAnswer, RoomIdNumberTarget, QuestionID, answer);
    }
    static QString CreateMessageChalenge(int GiverId, int GetterID) { return Create(Chalenge, GiverId, GetterID); }
    static QString CreateMessageWantChalenge(int TalkerId, int WanterID) {
        return Create(WantChalenge, TalkerId, WanterID);
    }
    static QString CreateMessageSkip(int SkiperIdInRoom) { return Create(Skip, SkiperIdInRoom); }
    static QString CreateMessageVote(int TargetIdInRoom, bool answer) { return Create(Vote, TargetIdInRoom, answer); }
    static QString CreateMessageContiniueInquestBazporsResualt(bool Continue) {
        return Create(ContiniueInquestBazporsResualt, Continue);
    }
    static QString CreateMessageNostradamoosBlongToSide(bool IsblongsToDeraz) {
        return Create(NostradamoosBlongToSide, IsblongsToDeraz);
    }
    static QString CreateMessageLastCardSelct(int cardID) { return Create(LastCardSelct, cardID); }
    static QString CreateMessageMohafezQuestionAnswer(bool Answer) { return Create(MohafezQuestionAnswer, Answer); }
    static QString CreateMessagePauseGame() { return Create(PauseGame); }
    static QString CreateMessageResumeGame() { return Create(ResumeGame); }
};

} // namespace Dravelin
