#include "protocol/messages/MessageGame.h"

namespace Dravelin {
namespace {
const CodeIndex<GameCode>& Index() {
    static const CodeIndex<GameCode> index(GameCodes());
    return index;
}
} // namespace

MessageGameType MessageGame::TranslateMessage(QStringView message, QStringList& Params) {
    Fields fields;
    const GameCode* code = Index().Find(SplitFields(message, Separator, fields));
    // Written in place, so that a caller who keeps the list allocates nothing.
    Params.resize(fields.size());
    for (qsizetype index = 0; index < fields.size(); ++index)
        Params[index].setUnicode(fields[index].data(), fields[index].size());
    return code ? code->type : MessageGameType::Unknown;
}

RightToSpeak MessageGame::RightToSpeakAfter(QStringView message) {
    Fields fields;
    const GameCode* code = Index().Find(SplitFields(message, Separator, fields));
    return code ? code->rightToSpeak : RightToSpeak::Stays;
}

QString MessageGame::CodeOf(MessageGameType type) {
    const GameCode* code = Index().Find(type);
    return code ? QString::fromLatin1(code->text) : QString();
}

QString MessageGame::NameOf(MessageGameType type) {
    const GameCode* code = Index().Find(type);
    return QString::fromLatin1(code ? code->name : "Unknown");
}

QString MessageGame::CreateMessageFireDeraz(int RoomIdNumber) {
    return Create(MessageGameType::FireDeraz, RoomIdNumber);
}

QString MessageGame::CreateMessageFireTakTirAndaz(int RoomIdNumber) {
    return Create(MessageGameType::FireTakTirAndaz, RoomIdNumber);
}

QString MessageGame::CreateMessageFireTakavar(int RoomIdNumber) {
    return Create(MessageGameType::FireTakavar, RoomIdNumber);
}

QString MessageGame::CreateMessageQueryKaragah(int RoomIdNumber) {
    return Create(MessageGameType::QueryKaragah, RoomIdNumber);
}

QString MessageGame::CreateMessageQueryKhabarnegar(int RoomIdNumber) {
    return Create(MessageGameType::QueryKhabarnegar, RoomIdNumber);
}

QString MessageGame::CreateMessageRescuePezeshk(int RoomIdNumber) {
    return Create(MessageGameType::RescuePezeshk, RoomIdNumber);
}

QString MessageGame::CreateMessageHostageGerugangir(int RoomIdNumber) {
    return Create(MessageGameType::HostageGerugangir, RoomIdNumber);
}

QString MessageGame::CreateMessageNegotitateMozakerekonande(int RoomIdNumber) {
    return Create(MessageGameType::NegotitateMozakerekonande, RoomIdNumber);
}

QString MessageGame::CreateMessageGuardNegahban(int RoomIdNumber) {
    return Create(MessageGameType::GuardNegahban, RoomIdNumber);
}

QString MessageGame::CreateMessageGrantGunReal(int RoomIdNumber) {
    return Create(MessageGameType::GrantGunReal, RoomIdNumber);
}

QString MessageGame::CreateMessageGrantGunFake(int RoomIdNumber) {
    return Create(MessageGameType::GrantGunFake, RoomIdNumber);
}

QString MessageGame::CreateMessageFireRoozReal(int RoomIdNumber) {
    return Create(MessageGameType::FireRoozReal, RoomIdNumber);
}

QString MessageGame::CreateMessageFireRoozFake(int RoomIdNumber) {
    return Create(MessageGameType::FireRoozFake, RoomIdNumber);
}

QString MessageGame::CreateMessageReaserchMohamghegh(int RoomIdNumber) {
    return Create(MessageGameType::ReaserchMohamghegh, RoomIdNumber);
}

QString MessageGame::CreateMessageInquestBazpors(int RoomIdNumber) {
    return Create(MessageGameType::InquestBazpors, RoomIdNumber);
}

QString MessageGame::CreateMessageNegativeShayad(int RoomIdNumber) {
    return Create(MessageGameType::NegativeShayad, RoomIdNumber);
}

QString MessageGame::CreateMessageYakoozaCityGodFather(int RoomIdNumber) {
    return Create(MessageGameType::YakoozaCityGodFather, RoomIdNumber);
}

QString MessageGame::CreateMessageYakoozaDerazGodFather(int RoomIdNumber) {
    return Create(MessageGameType::YakoozaDerazGodFather, RoomIdNumber);
}

QString MessageGame::CreateMessageSetDyePlayer(int RoomIdNumber) {
    return Create(MessageGameType::SetDyePlayer, RoomIdNumber);
}

QString MessageGame::CreateMessageSetLivePlayer(int RoomIdNumber) {
    return Create(MessageGameType::SetLivePlayer, RoomIdNumber);
}

QString MessageGame::CreateMessageNostradamoosSelect(int RoomIdNumber) {
    return Create(MessageGameType::NostradamoosSelect, RoomIdNumber);
}

QString MessageGame::CreateMessageConstantinLivePlayer(int RoomIdNumber) {
    return Create(MessageGameType::ConstantinLivePlayer, RoomIdNumber);
}

QString MessageGame::CreateMessageJurnalistReport(int RoomIdNumber) {
    return Create(MessageGameType::JurnalistReport, RoomIdNumber);
}

QString MessageGame::CreateMessageFireHerfei(int RoomIdNumber) {
    return Create(MessageGameType::FireHerfei, RoomIdNumber);
}

QString MessageGame::CreateMessageDisableMatador(int RoomIdNumber) {
    return Create(MessageGameType::DisableMatador, RoomIdNumber);
}

QString MessageGame::CreateMessageSilencer(int RoomIdNumber) {
    return Create(MessageGameType::Silencer, RoomIdNumber);
}

QString MessageGame::CreateMessageFaceOff(int RoomIdNumber) {
    return Create(MessageGameType::FaceOff, RoomIdNumber);
}

QString MessageGame::CreateMessageKhalSelah(int RoomIdNumber) {
    return Create(MessageGameType::KhalSelah, RoomIdNumber);
}

QString MessageGame::CreateMessageRelive(int RoomIdNumber) {
    return Create(MessageGameType::Relive, RoomIdNumber);
}

QString MessageGame::CreateMessageMagicJack(int RoomIdNumber) {
    return Create(MessageGameType::MagicJack, RoomIdNumber);
}

QString MessageGame::CreateMessageWakeUpOcean(int RoomIdNumber) {
    return Create(MessageGameType::WakeUpOcean, RoomIdNumber);
}

QString MessageGame::CreateMessageDisableShobadeBaz(int RoomIdNumber) {
    return Create(MessageGameType::DisableShobadeBaz, RoomIdNumber);
}

QString MessageGame::CreateMessageFireZudiac(int RoomIdNumber) {
    return Create(MessageGameType::FireZudiac, RoomIdNumber);
}

QString MessageGame::CreateMessageVoteIs(int RoomIdNumber) {
    return Create(MessageGameType::VoteIs, RoomIdNumber);
}

QString MessageGame::CreateMessageLike(int RoomIdNumber) {
    return Create(MessageGameType::Like, RoomIdNumber);
}

QString MessageGame::CreateMessageDisLike(int RoomIdNumber) {
    return Create(MessageGameType::DisLike, RoomIdNumber);
}

QString MessageGame::CreateMessageNatoii(int RoomIdNumber, int RoleId) {
    return Create(MessageGameType::Natoii, RoomIdNumber, RoleId);
}

QString MessageGame::CreateMessageNatoiiSherlook(int RoomIdNumber, int RoleId) {
    return Create(MessageGameType::NatoiiSherlook, RoomIdNumber, RoleId);
}

QString MessageGame::CreateMessagePlantBombGozar(int RoomIdNumber, int Code) {
    return Create(MessageGameType::PlantBombGozar, RoomIdNumber, Code);
}

QString MessageGame::CreateMessageDefuseBomb(int RoomIdNumber, int Code) {
    return Create(MessageGameType::DefuseBomb, RoomIdNumber, Code);
}

QString MessageGame::CreateMessageEmoji(int RoomIdNumber, int EmojiID) {
    return Create(MessageGameType::Emoji, RoomIdNumber, EmojiID);
}

QString MessageGame::CreateMessageSupport(int RoomIdNumberTarget) {
    return Create(MessageGameType::Support, RoomIdNumberTarget);
}

QString MessageGame::CreateMessageHate(int RoomIdNumberTarget) {
    return Create(MessageGameType::Hate, RoomIdNumberTarget);
}

QString MessageGame::CreateMessageReport(int RoomIdNumber, int RoomIdNumberTarget, int ReportID) {
    return Create(MessageGameType::Report, RoomIdNumber, RoomIdNumberTarget, ReportID);
}

QString MessageGame::CreateMessageReportAnswer(int RoomIdNumberTarget, int QuestionID, bool answer) {
    return Create(MessageGameType::ReportAnswer, RoomIdNumberTarget, QuestionID, answer);
}

QString MessageGame::CreateMessageChalenge(int GiverId, int GetterID) {
    return Create(MessageGameType::Chalenge, GiverId, GetterID);
}

QString MessageGame::CreateMessageWantChalenge(int TalkerId, int WanterID) {
    return Create(MessageGameType::WantChalenge, TalkerId, WanterID);
}

QString MessageGame::CreateMessageSkip(int SkiperIdInRoom) {
    return Create(MessageGameType::Skip, SkiperIdInRoom);
}

QString MessageGame::CreateMessageVote(int TargetIdInRoom, bool answer) {
    return Create(MessageGameType::Vote, TargetIdInRoom, answer);
}

QString MessageGame::CreateMessageContiniueInquestBazporsResualt(bool Continue) {
    return Create(MessageGameType::ContiniueInquestBazporsResualt, Continue);
}

QString MessageGame::CreateMessageNostradamoosBlongToSide(bool IsblongsToDeraz) {
    return Create(MessageGameType::NostradamoosBlongToSide, IsblongsToDeraz);
}

QString MessageGame::CreateMessageLastCardSelct(int cardID) {
    return Create(MessageGameType::LastCardSelct, cardID);
}

QString MessageGame::CreateMessageMohafezQuestionAnswer(bool Answer) {
    return Create(MessageGameType::MohafezQuestionAnswer, Answer);
}

QString MessageGame::CreateMessagePauseGame() {
    return Create(MessageGameType::PauseGame);
}

QString MessageGame::CreateMessageResumeGame() {
    return Create(MessageGameType::ResumeGame);
}

} // namespace Dravelin
