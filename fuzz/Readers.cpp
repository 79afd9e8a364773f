#include "fuzz/Readers.h"

#include "chat/assistant/images/PictureHeader.h"
#include "clans/client/ClanJson.h"
#include "clans/records/ClanRecordView.h"
#include "competitions/judging/CompetitionJson.h"
#include "competitions/judging/LocalCompetitionResult.h"
#include "competitions/official/OfficialApi.h"
#include "competitions/prizes/PublicPrizeDraft.h"
#include "core/Contract.h"
#include "protocol/assistant/ChatFrames.h"
#include "protocol/assistant/MessageInputValidator.h"
#include "protocol/assistant/WireMessage.h"
#include "protocol/clans/MessageBR.h"
#include "protocol/interaction/InteractionRoomSettingsSnapshot.h"
#include "protocol/management/RoomManagement.h"
#include "protocol/messages/Message.h"
#include "protocol/messages/MessageGame.h"
#include "protocol/messages/ZFrame.h"
#include "protocol/records/Clan.h"
#include "protocol/records/Customize.h"
#include "protocol/records/Guide.h"
#include "protocol/records/LoginData.h"
#include "protocol/records/PersonalAchievements.h"
#include "protocol/records/Profiles.h"
#include "protocol/results/ResultsJson.h"
#include "protocol/rooms/GameRecords.h"
#include "protocol/rooms/LobbyWire.h"
#include "protocol/rooms/RoomDefenation.h"
#include "protocol/rooms/RoomReaction.h"
#include "protocol/rooms/RoomServerRecived.h"
#include "protocol/rooms/RoomUser.h"
#include "realtime/protocol/Contracts.h"
#include "realtime/protocol/RealtimeEnvelope.h"
#include "results/ranking/LeaderboardClient.h"
#include "scenarios/catalog/ScenarioCatalogState.h"
#include "scenarios/details/InteractionDetailsFormatter.h"
#include "social/friends/SocialAnswers.h"
#include "social/profile/collections/ProfileCollectionsClient.h"
#include "tests/competitions/judging/JudgingSamples.h"
#include "tests/protocol/InteractionSamples.h"
#include "tests/protocol/ResultSamples.h"
#include "tests/support/MarkupRules.h"
#include "tests/support/ScriptedBackend.h"
#include "voice/record/RecoderModel.h"
#include "voice/wire/SharedVoiceWire.h"
#include "voice/wire/ZVoipFrame.h"

#include <QtEndian>

namespace Dravelin {
namespace {

/// The first byte is the size of the reads in which the others arrive.
void ReadFrames(const QByteArray& input) {
    if (input.isEmpty())
        return;
    const QByteArray bytes = input.sliced(1);
    const auto readInSteps = [&](qsizetype step) {
        ZFrame frames(4096);
        QList<std::optional<QString>> texts;
        frames.OnPacketRecived = [&](QByteArrayView body) { texts.append(ZFrame::Decode(body)); };
        bool isFramed = true;
        for (qsizetype at = 0; at < bytes.size(); at += step)
            isFramed = frames.FromFrame(bytes.mid(at, step));
        return std::pair(texts, isFramed);
    };
    Expect(readInSteps(1 + bytes.size()) == readInSteps(1 + uchar(input[0])));
}

QByteArrayList SeedFrames() {
    const QByteArray frame = ZFrame::ToFrame(u"~*!%stm^0^سلام");
    return {'\0' + frame, '\7' + frame + ZFrame::ToFrame(u"") + frame, '\5' + frame + QByteArray(4, '\xff')};
}

/// What is known must come out of its parts as it went in.
void ReadMessage(const QByteArray& input) {
    const QString message = QString::fromUtf8(input);
    QStringList Params;
    if (const MessageType type = Message::TranslateMessage(message, Params); type != MessageType::Unknown)
        Expect(Message::Create(type, Params) == (message.contains(u'^') ? message : message + u'^'));
    Expect(Message::ForLog(message).size() <= 2000);
    Message::WithoutSeparators(message);
    for (const Sender sender : {Sender::Client, Sender::Server})
        Message::Grammar().Parse(message, sender);
}

void ReadCommand(const QByteArray& input) {
    const QString command = QString::fromUtf8(input).remove(u'^');
    QStringList Params;
    if (const MessageGameType type = MessageGame::TranslateMessage(command, Params); type != MessageGameType::Unknown)
        Expect(MessageGame::Create(type, Params) == command);
}

void ReadOffer(const QByteArray& input) {
    const auto read = [](const QString& message) -> std::optional<RoomServerRecived> {
        const MatchMessage offer = MatchGrammar().Parse(message, Sender::Server);
        return offer.type == MatchMessageType::JoinToRoom ? RoomServerRecived::From(offer) : std::nullopt;
    };
    if (const auto offer = read(QString::fromUtf8(input)))
        Expect(read(offer->ToMessage()).has_value());
}

void ReadRoom(const QByteArray& input) {
    if (const auto room = RoomDefenation::Parse(QString::fromUtf8(input)))
        Expect(RoomDefenation::Parse(room->ToText()) == room);
}

/// Messages with as many fields as their codes ask for.
template <class Type>
QByteArrayList SeedDialect(const Dialect<Type>& grammar, std::span<const Code<Type>> codes) {
    QByteArrayList seeds;
    for (const Code<Type>& code : codes) {
        QStringList fields;
        for (const char letter : QByteArray(code.fromServer ? code.fromServer : code.fromClient))
            if (letter != '[' && letter != '*')
                fields += letter == 'b' ? "True" : "1";
        seeds += grammar.Create(code.type, fields).toUtf8();
    }
    return seeds;
}

QByteArrayList SeedCommands() {
    QByteArrayList seeds;
    for (const GameCode& code : GameCodes())
        seeds += code.text + QByteArray("`1`True");
    return seeds;
}

/// The first byte chooses the options.
void ReadJson(const QByteArray& input) {
    if (input.isEmpty())
        return;
    const JsonOptions options{.maxDepth = 8,
                              .duplicates = JsonOptions::Duplicates(uchar(input[0]) % 3),
                              .allowComments = bool(input[0] & 0x40)};
    const Json value = ParseJson(input.sliced(1), options);
    Expect(ParseJson(WriteJson(value), options) == value);
}

template <class... Records>
void ReadAs(const QString& text) {
    const auto read = [&]<class Record>(std::type_identity<Record>) {
        const auto record = ParseRecord<Record>(text);
        const QString written = record ? WriteRecord(*record) : QString();
        Expect(!record || WriteRecord(ParseRecord<Record>(written).value()) == written);
    };
    (read(std::type_identity<Records>()), ...);
}

void ReadRecord(const QByteArray& input) {
    ReadAs<QList<RoomUser>, RoomDetails, LoginData, QList<ActionList>, QList<Award>, QList<CustomizeConfig>,
           Guide::GuidePage<Guide::GuideScenario>>(QString::fromUtf8(input));
}

QByteArrayList SeedRecords() {
    const auto write = [](const auto&... records) { return QByteArrayList{WriteRecord(records).toUtf8()...}; };
    return write(QList{RoomUser{.GroupCode = 1}}, RoomDetails{}, LoginData{}, QList{ActionList{.limits = {{}}}},
                 QList{Award{}}, QList{CustomizeConfig{}},
                 Guide::GuidePage<Guide::GuideScenario>{.Items = {{.Official = true, .Image = {.Preset = 1}}}});
}

/// One field for each kind of rule that looks into a text or a list.
struct Demanding {
    QDateTime made;
    QString changed;
    QString title;
    QList<int> ids;
    RECORD(made | InUtc(), changed | DateText(), title | Filled() | UpTo(8), ids | Each(AtLeast(1)) | Distinct())
};

void ReadContract(const QByteArray& input) {
    const auto answer = Contract().Read<Demanding>(QString::fromUtf8(input));
    Expect(answer.made.isValid() && answer.title.size() <= 8 && !answer.ids.contains(0));
}

QByteArrayList SeedContracts() {
    return {
        R"({"made":"2026-01-02T03:04:05Z","changed":"2026-01-02T03:04:05.1234567+03:30","title":"سلام","ids":[1,2]})"};
}

/// A list of achievements, or the receipt of a claim.
void ReadAchievements(const QByteArray& input) {
    const Json answer = Contract().Parse(QString::fromUtf8(input));
    const auto pays = [](const auto& record) { return record.Diamonds() >= 0 && record.Rewards.size() <= 5; };
    if (answer.is_array())
        Expect(std::ranges::all_of(Contract().ReadPart<QList<PersonalAchievement>>(answer), pays));
    else
        Expect(pays(Contract().ReadPart<AchievementReceipt>(answer)));
}

QByteArrayList SeedAchievements() {
    const QDateTime noon(QDate(2026, 1, 2), QTime(12, 0), Qt::UTC);
    const QList<AchievementReward> rewards{{.Type = 1, .Amount = 5}, {.Type = 2}};
    const PersonalAchievement claimed{
        .Id = 1, .Code = "a", .Title = "a", .ClaimId = 3, .ClaimedAt = noon, .Rewards = rewards};
    return {WriteRecord(QList{claimed}).toUtf8(), WriteRecord(AchievementReceipt{3, 1, 1, 4, noon, rewards}).toUtf8()};
}

UserBackend BackendThatAnswers(const QByteArray& answer) {
    const auto backend = std::make_shared<ScriptedBackend>();
    backend->Answer(QString::fromUtf8(answer));
    return {backend, {}};
}

/// Throws what has kept the answer from being read: anything but a JsonError is a find.
template <class T>
T ResultOf(Task<ApiResult<T>> asked) {
    const ApiResult<T> result = Share(std::move(asked)).Result();
    if (result.IsFailure() && result.Error().Exception)
        std::rethrow_exception(result.Error().Exception);
    return result.ValueOrDefault();
}

/// The first byte says what was asked for.
void ReadLeaderboard(const QByteArray& input) {
    if (input.isEmpty())
        return;
    const Ranking::LeaderboardClient client(BackendThatAnswers(input.sliced(1)));
    const int asked = uchar(input[0]) % 6;
    if (asked == 4)
        return void(ResultOf(client.CompetitionsAsync()));
    if (asked == 5)
        return void(ResultOf(client.FinishedAsync(-1)));
    const Ranking::BoardSelection selection{.Kind = Ranking::BoardKind(asked), .CompetitionId = 1};
    const Ranking::BoardPage page = ResultOf(client.ReadAsync(selection, {}));
    Expect(page.Items.size() <= Ranking::LeaderboardClient::PageSize);
    for (qint64 last = 0; const Ranking::BoardEntry& entry : page.Items)
        Expect(entry.Rank > std::exchange(last, entry.Rank) && !entry.Name.isEmpty() && entry.EntityId > 0);
}

QByteArrayList SeedLeaderboards() {
    const QByteArray player = R"("displayName":"a","userId":1,"avatar":2,"totalScore":3,"gamesCount":4,"rank":1)";
    const QByteArray period = R"("periodType":0,"periodKey":"TOTAL")";
    return {"0[{" + player + "}]",
            R"(1{"items":[{"userId":1,"avatar":2,"playTimeGod":3,"godCount":4}],"hasMore":true,)"
            R"("nextPlayTimeGod":3,"nextGodCount":4,"nextUserId":1})",
            R"(2[{"competitionId":1,)" + period + ',' + player + "}]",
            R"(3{"success":true,"data":{"kind":"organizers","period":"all","snapshotId":"1","hasMore":false,)"
            R"("asOfUtc":"2026-01-02T03:04:05Z","items":[{"entityType":1,"entityId":1,"clanAvatar":1,"rank":1,)"
            R"("completedPublicGames":1,"rankingValue":1}]}})",
            R"(4{"items":[{"isAllTime":false,"competitionId":1,"title":"","status":1,"leaderboards":[{"title":"",)" +
                period + "}]}]}",
            R"(5[{"id":1,"title":"","status":3}])"};
}

template <class... Packets>
void OpenAs(const QString& encoded) {
    const auto open = [&]<class Packet>(std::type_identity<Packet>) {
        try {
            const QString again = LobbyWire::Encode(LobbyWire::Decode<Packet>(encoded));
            Expect(LobbyWire::Encode(LobbyWire::Decode<Packet>(again)) == again);
        } catch (const JsonError&) {
        }
    };
    (open(std::type_identity<Packets>()), ...);
}

/// The fuzzer would need long to find out about Base64, so most inputs are encoded for it.
void ReadPacket(const QByteArray& input) {
    const bool isEncoded = input.startsWith('=');
    OpenAs<LobbyRequest, LobbyReply, LobbyDefinition, ClientProfilePacket, RoomReactionPacket>(
        QString::fromLatin1(isEncoded ? input.sliced(1) : input.toBase64()));
}

QByteArrayList SeedPackets() {
    const auto write = [](const auto&... packets) { return QByteArrayList{WriteRecord(packets).toUtf8()...}; };
    return write(LobbyRequest{.RoomId = QUuid()}, LobbyReply{}, LobbyDefinition{.TimingMs = {{"a", 1}}},
                 ClientProfilePacket{.Self = ClientProfile(), .Members = {{}}},
                 RoomReactionPacket{.RequestId = QUuid(1, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0),
                                    .RoomId = QUuid(1, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0)}) +
           QByteArrayList{"=" + LobbyWire::Encode(LobbyReply()).toLatin1()};
}

template <class... Payloads>
void DecodeAs(const QString& encoded) {
    using NewScenariosClient::InteractionCodec;
    const auto decode = [&]<class Payload>(std::type_identity<Payload>) {
        try {
            const QString written =
                WriteRecord(InteractionCodec::Decode<Payload>(encoded, InteractionCodec::MaximumProjectionBytes));
            const Json again = ParseJson(written.toUtf8());
            Expect(WriteRecord(FromJson<Payload>(again, Binding::Packet)) == written);
        } catch (const JsonError&) {
        }
    };
    (decode(std::type_identity<Payloads>()), ...);
}

void ReadInteraction(const QByteArray& input) {
    using namespace NewScenariosClient;
    using namespace RoomManagement;
    const QString encoded = QString::fromLatin1(input.toBase64());
    DecodeAs<InteractionProjection, InteractionCapabilityResponse, InteractionReply, InteractionReceipt,
             RoomManagementState, RoomManagementRequest, RoomManagementReceipt>(encoded);
    const auto settings = InteractionRoomSettingsSnapshot::Decode(encoded);
    Expect(InteractionRoomSettingsSnapshot::Decode(settings.Encode()) == settings);
}

QByteArrayList SeedInteraction() {
    using namespace NewScenariosClient;
    using namespace RoomManagement;
    const auto write = [](const auto&... payloads) { return QByteArrayList{WriteRecord(payloads).toUtf8()...}; };
    return write(SampleState(), InteractionCapabilityResponse{.Scenarios = {{.ScenarioId = 8}}},
                 InteractionReceipt{.CommandId = SampleGame, .Code = "a"}, RoomManagementState{.Sequence = 1},
                 RoomManagementRequest{.RequestId = SampleGame},
                 InteractionRoomSettingsSnapshot{.Numbers = {{"a", 1}}, .Rules = {{"b", true}}});
}

/// The first byte chooses the scenario; the rest stands wherever a scenario may send what it likes.
void ReadDetails(const QByteArray& input) {
    using namespace NewScenariosClient;
    if (input.isEmpty())
        return;
    InteractionProjection state = SampleState(GameMode::FirstNewer + uchar(input[0]) % 11);
    InteractionDomain& domain = state.Private->Domain;
    domain.Details = ParseJson(input.sliced(1));
    state.PublicState.Details = domain.Actions = domain.InquiryResults = domain.Report = domain.Details;
    static const auto catalog = [] {
        auto known = std::make_unique<ScenarioCatalogState>();
        known->Apply({.Accepted = true,
                      .Features = {Feature::OrderedState.toString(), Feature::GenericAbility.toString(),
                                   Feature::DynamicPanel.toString()},
                      .Scenarios = {{.ScenarioId = 8}, {.ScenarioId = 17, .Roles = {{{.Id = 1, .Name = "a"}}}}}});
        return known;
    }();
    const InteractionDetailsDocument document = InteractionDetailsFormatter::Format(state, *catalog);
    for (const QList<InteractionDetailRow>& rows : {document.Public, document.Private})
        Expect(rows.size() <= 512 && std::ranges::none_of(rows, &QString::isEmpty, &InteractionDetailRow::Text));
}

QByteArrayList SeedDetails() {
    return {
        "\1"
        R"({"Duel":{"First":1,"Second":2,"Votes":{"5":1}},"Gift":{"Owner":1,"State":"Used"},"Snowball":true})",
        "\7"
        R"({"Offices":[{"Index":0,"Holder":3}],"Betrayal":{"Deltas":[1,2]},"Results":[{"Kind":"NamBulletGranted"}]})",
        "\x8"
        R"({"Facts":[{"Kind":"ShahnameNotice","Detail":"BowTarget","Targets":[1,2]}],"Feather":{"Choice":"Keep"}})",
        "\x9"
        R"({"Card":{"Revealed":true,"Name":"a","ImageLayers":[1]},"RevealedRoles":{"1":1},"Guns":[{"Owner":1}]})",
        "\xA"
        R"({"Plans":[{"First":1,"Second":2,"Origin":3,"Clockwise":true},{}],"Hint":[1,2],"Gift":{"Status":1}})",
        "\xB"
        R"([{"Ability":"heal","Actor":1,"Target":2,"Role":1,"IsDeraz":true}])"};
}

void ReadAssistant(const QByteArray& input) {
    const auto message = Assistant::WireMessage::FromUtf8(input);
    const QByteArray written = message.ToUtf8();
    Expect(Assistant::WireMessage::FromUtf8(written).ToUtf8() == written);
    QString error;
    Expect(Assistant::MessageInputValidator::TryValidate(message.text, error) == error.isEmpty());
    for (const auto check : {+[](const Assistant::WireMessage& welcome) { ValidateWelcome(welcome); },
                             +[](const Assistant::WireMessage& image) { ValidateImage(image); }}) {
        try {
            check(message);
        } catch (const Assistant::DataFormatError&) {
        }
    }
}

QByteArrayList SeedAssistant() {
    const Assistant::WireMessage welcome{.version = 1,
                                         .type = "welcome",
                                         .sessionId = "1",
                                         .text = "سلام",
                                         .commands = {{"/help", "راهنما"}},
                                         .maxMessageCharacters = 500,
                                         .rateLimitMessages = 5,
                                         .rateLimitWindowSeconds = 10,
                                         .heartbeatSeconds = 30};
    const Assistant::WireMessage image{.version = 1, .messageId = "1", .imageUrl = "https://example.org/1.png?a=%20"};
    return {welcome.ToUtf8(), image.ToUtf8()};
}

/// The first byte is the size of the reads in which the others arrive.
void ReadAssistantFrames(const QByteArray& input) {
    if (input.isEmpty())
        return;
    const auto readInSteps = [bytes = input.sliced(1)](qsizetype step) {
        Assistant::ChatFrames frames;
        QByteArrayList messages;
        try {
            for (qsizetype at = 0; at < bytes.size(); at += step) {
                frames.Add(bytes.mid(at, step));
                while (const auto message = frames.Take())
                    messages += *message;
            }
        } catch (const Assistant::DataFormatError&) {
            messages += "broken";
        }
        return messages;
    };
    Expect(readInSteps(input.size()) == readInSteps(1 + uchar(input[0])));
}

QByteArrayList SeedAssistantFrames() {
    const QByteArray frame = Assistant::ChatFrames::ToFrame("{}");
    return {'\0' + frame + frame, '\5' + frame + QByteArray(4, '\0')};
}

void ReadPictureHeader(const QByteArray& input) {
    using namespace Assistant::UlmarChatImageDownload;
    const auto size = TryReadDimensions(input);
    Expect(!size || (!size->isEmpty() && size->width() * size->height() <= MaxPixels));
}

QByteArrayList SeedPictureHeaders() {
    const QByteArray png = QByteArray::fromHex("89504e470d0a1a0a0000000d494844520000000800000008");
    const QByteArray jpeg = QByteArray::fromHex("ffd8ffe00004abcdffff01ffc0000b080008000803011100ffda0000");
    return {png, jpeg};
}

void ReadMarkup(const QByteArray& input) {
    Expect(MarkupRules::HoldFor(QString::fromUtf8(input)));
}

QByteArrayList SeedMarkup() {
    return {"<b>x</b><i>y</i>", "a<color=red>b</color><color=\"#AABBCCDD\">c", "<size=20>سلام <b>د</b>وست",
            ">b<x<<u>size=500>", "&lt;<img src='x'>\n"};
}

void ReadVoice(const QByteArray& input) {
    const auto header = SharedVoiceWire::TryRead(input);
    if (!header)
        return;
    const SharedVoiceKey key(QByteArray(SharedVoiceKey::Size, 'k'));
    const QByteArray payload = input.sliced(SharedVoiceWire::HeaderBytes);
    SharedVoiceWire::ValidatePayload(*header, payload, 1, SharedVoiceWire::MostFrames);
    const QByteArray again = SharedVoiceWire::Encode(*header, payload, key);
    Expect(SharedVoiceWire::TryRead(again) == header && SharedVoiceWire::Authenticate(again, key));
    Expect(again.first(64) == input.first(64) && again.endsWith(payload));
}

QByteArrayList SeedVoice() {
    const SharedVoiceKey key(QByteArray(SharedVoiceKey::Size, 'k'));
    const QUuid epoch(1, 2, 3, 4, 5, 6, 7, 8, 9, 10, 11);
    return {SharedVoiceWire::Encode({SharedVoiceKind::Hello, epoch, 1, 2, 3}, {}, key),
            SharedVoiceWire::Encode({SharedVoiceKind::RelayAudio, epoch, 1, 2, 3, 11, 2, 4, -5},
                                    QByteArray("\2\0\2\0\1\0a\2\0bc", 11), key)};
}

void ReadOlderVoice(const QByteArray& input) {
    const QByteArrayList packets = ZVoipFrame::fromFrame(input);
    if (!packets.isEmpty())
        Expect(input.startsWith(ZVoipFrame::ToFrame(qFromLittleEndian<quint16>(input.data()), packets)));
}

void ReadVoiceRecord(const QByteArray& input) {
    if (const auto record = RecoderModel::From(input))
        Expect(RecoderModel::From(record->ToBytes()) == record);
}

QByteArrayList SeedVoiceRecords() {
    const RecorderTrack track{.data = {{0, {"a", "bc"}}, {70'000, {""}}}, .IdInRoom = 3};
    return {RecoderModel{.roomName = "میز", .Tracks = {{"member", track}, {"", {}}}}.ToBytes()};
}

/// What is read must come out the same when it is written and read again.
template <class Record>
void ReadPacked(const QByteArray& bytes) {
    try {
        const QByteArray packed = Realtime::SerializePayload(Realtime::DeserializePayload<Record>(bytes));
        Expect(Realtime::SerializePayload(Realtime::DeserializePayload<Record>(packed)) == packed);
    } catch (const Realtime::DecodeError&) {
        // Refused.
    }
}

void ReadRealtime(const QByteArray& input) {
    using namespace Realtime;
    ReadPacked<RealtimeEnvelope>(input);
    ReadPacked<ConversationListResult>(input);
    ReadPacked<ConversationHistoryResult>(input);
    ReadPacked<ConversationChangesResult>(input);
}

QByteArrayList SeedRealtime() {
    using namespace Realtime;
    return {SerializeEnvelope(CreateEnvelope(RealtimeMessageType::Ping, "a", 0, PingMessage{1})),
            SerializePayload(ConversationListResult{.Conversations = {{.ConversationId = 1, .DisplayName = "سارا"}}}),
            SerializePayload(ConversationHistoryResult{.Messages = {{.Payload = "x", .DeletedAtUnixMs = 1}}}),
            SerializePayload(ConversationChangesResult{.Changes = {{.MessageEdited = MessageEditedReceived()}}})};
}

/// An answer that is taken must be taken again as it was understood.
void ReadResults(const QByteArray& input) {
    using namespace Results;
    const auto readTwice = [text = QString::fromUtf8(input)](auto read) {
        try {
            const auto report = read(text);
            Expect(WriteRecord(read(AnswerWith(ToJson(report)))) == WriteRecord(report));
        } catch (const JsonError&) {
        }
    };
    readTwice([](const QString& text) { return ResultsJson::Board(text, SampleGameId); });
    readTwice([](const QString& text) { return ResultsJson::Mine(text, SampleGameId, 1); });
    readTwice([](const QString& text) { return ResultsJson::History(text, -1); });
    readTwice([](const QString& text) { return ResultsJson::Rating(text, SampleGameId, true); });
}

QByteArrayList SeedResults() {
    using namespace Results;
    const auto write = [](const auto&... reports) { return QByteArrayList{AnswerWith(ToJson(reports)).toUtf8()...}; };
    return write(SampleBoard(), SampleResult(), SampleModerator(), SampleHistory(2, 100, true), SampleVote(4));
}

/// The first byte says which collection of the player 1 was asked for.
void ReadCollection(const QByteArray& input) {
    using namespace ProfileCollections;
    if (input.isEmpty())
        return;
    const ProfileCollectionsClient client(BackendThatAnswers(input.sliced(1)));
    const auto kind = ProfileCollectionKind(uchar(input[0]) % 3);
    const ProfileCollectionPage page = ResultOf(client.ReadAsync(kind, 1, 0, {}));
    Expect(page.Items.size() <= ProfileCollectionsClient::PageSize);
    for (qint64 last = std::numeric_limits<qint64>::max(); const ProfileCollectionItem& item : page.Items)
        Expect(item.Id <= std::exchange(last, item.Id - 1) && item.Id > 0 && !item.Date.isEmpty() &&
               item.Diamonds >= 0);
}

QByteArrayList SeedCollections() {
    return {R"(0{"targetUserId":1,"hasMore":false,"nextLastId":4,"items":[{"id":4,"groupId":0,"itemId":3,)"
            R"("isActive":true,"updatedAt":"2026-01-02T03:04:05.1234567+03:30"}]})",
            R"(1[{"id":4,"AchievementId":3,"Series":"Playing","Code":"a","Title":"b","ImageCode":0,"Stage":1,)"
            R"("ClaimedAtUtc":"2026-01-02T03:04:05Z","Rewards":[{"RewardType":1,"Amount":5}]}])",
            R"(2{"success":true,"data":{"hasMore":false,"items":[{"awardId":4,"recipientUserId":1,"cardId":3,)"
            R"("grantState":"Granted","rank":1,"diamonds":5,"grantedAtUtc":"2026-01-02T03:04:05Z"}]}})"};
}

void ReadSocialPage(const QByteArray& input) {
    using namespace Social;
    const SocialCursor previous{40, "2024-05-01T10:00:00.1234567Z"};
    for (const SocialList list : {SocialList::Friends, SocialList::Requests}) {
        try {
            const SocialPage page = SocialAnswers::ReadPage(QString::fromUtf8(input), list, true, previous);
            Expect(page.Items.size() <= SocialPage::Size && std::ranges::count(page.Items, 0, &SocialUser::Id) == 0);
        } catch (const JsonError&) {
        }
    }
}

QByteArrayList SeedSocialPages() {
    return {R"({"items":[{"id":5,"displayName":"a","avatar":null}],"hasMore":true,"nextLastId":39,)"
            R"("nextLastCreatedAt":"2024-05-01T10:00:00+03:30"})",
            R"({"items":[{"requestId":1,"requesterId":5,"requesterDisplayName":"a","requesterAvatar":"1",)"
            R"("sentAt":"2024-05-01T10:00:00Z"}],"hasMore":false,"nextLastId":null,"nextLastCreatedAt":null})"};
}

/// The data of any answer about a public competition.
void ReadCompetition(const QByteArray& input) {
    using namespace Competitions;
    const Json data = CompetitionJson::Envelope(QString::fromUtf8(input)).Data;
    const auto refuse = [](auto read) {
        try {
            read();
        } catch (const JsonError&) {
        }
    };
    refuse([&] {
        const JudgeState state = CompetitionJson::Judging(data, SampleCompetition);
        Expect(state.Candidates.size() <= 16 && state.Ratings.size() <= state.Candidates.size());
    });
    refuse([&] { Expect(CompetitionJson::Result(data, SampleCompetition).Awards.size() <= 16); });
    refuse([&] { CompetitionJson::Mine(data); });
    refuse([&] {
        LocalCompetitionResult result(data, 11, Results::SampleGameId);
        result.Add(data);
        Expect(result.PageCount() <= 8);
    });
}

QByteArrayList SeedCompetitions() {
    using namespace Competitions;
    const QByteArray id = SampleCompetition.toByteArray(QUuid::WithoutBraces);
    const Json prizes{{"competitionId", id.toStdString()},
                      {"currentState", "Settled"},
                      {"awards", {{{"rank", 1}, {"recipientUserId", 1}, {"diamonds", 5}, {"grantState", "Granted"}}}}};
    const auto write = [](const Json& data) { return Results::AnswerWith(data).toUtf8(); };
    return {write(SampleSheet{.ratings = Json::parse(R"([{"userId":3,"value":4}])")}.Data()), write(prizes),
            write(SampleLocalPage(0, 1)), write(SampleLocalPage(0, 0, "god"))};
}

void ReadOfficialRanking(const QByteArray& input) {
    const Competitions::OfficialApi api(BackendThatAnswers(input));
    for (int last = 3; const auto& place : ResultOf(api.Rankings(7, last, false)))
        Expect(place.Rank > std::exchange(last, place.Rank) && place.UserId > 0);
}

QByteArrayList SeedOfficialRankings() {
    return {R"([{"CompetitionId":7,"PeriodType":0,"PeriodKey":"TOTAL","UserId":1,"Rank":4,"Avatar":0,"GamesCount":1,)"
            R"("TotalScore":9,"DisplayName":"a","PrizeSnapshotJson":null}])"};
}

void ReadPrizes(const QByteArray& input) {
    using namespace Competitions;
    try {
        const PublicPrizeDraft draft = PublicPrizeDraft::FromPrizes(ParseJson(input), 10);
        Expect(!draft.Prizes.isEmpty() && draft.Prizes.size() <= 10);
        for (const PublicPrize& prize : draft.Prizes)
            Expect(prize.Diamonds >= 0 && prize.HasDiamonds() == (prize.Diamonds > 0));
    } catch (const std::runtime_error&) {
    }
}

QByteArrayList SeedPrizes() {
    return {R"({"awardMode":1,"tieBreakMode":0,"prizes":[{"rank":1,"prizeType":2,"cardId":3,"diamonds":20,"title":"a",)"
            R"("prizeItemId":"6f1c2a0e-93c4-4a57-9f0e-0d7c5b1a2e3f"}]})"};
}

/// The first byte says what was asked for.
void ReadClan(const QByteArray& input) {
    if (input.isEmpty())
        return;
    const QString answer = QString::fromUtf8(input.sliced(1));
    const auto section = ClanSection(uchar(input[0] - '0') % 10);
    if (section == ClanSection::Overview) {
        Expect(Clans::OverviewRows(Clans::ClanJson::Stats(answer, 1)).size() == 18);
    } else if (section > ClanSection::Overview) {
        const ClanMembersPage page = Clans::ClanJson::Members(answer, 1, ClanMemberSort::Role, {});
        Expect(page.Items.size() <= ClanMembersPage::Size && (!page.Viewer || page.Viewer->IsMember()));
    } else {
        for (const ClanRow& row : Clans::ClanJson::Page(answer, section, {}))
            Expect(Clans::ClanRecordView::Of(row, section).progress >= 0);
    }
}

QByteArrayList SeedClans() {
    const QByteArray time = R"("2026-01-02T03:04:05Z")";
    const QByteArray rewards = R"("Rewards":[{"RewardType":1,"Amount":5},{"RewardType":4,"Amount":1,"Title":"a"}])";
    return {
        R"(0[{"Id":1,"Scope":1,"Code":"clan.minutes.1","Series":"ClanMinutes","Title":"a","Stage":1,"RequiredValue":9,)"
        R"("Progress":3,"CanClaim":false,)" +
            rewards + "}]",
        R"(1[{"Id":2,"AchievementId":1,"Code":"a","Title":"a","ClaimedAtUtc":)" + time + ',' + rewards + "}]",
        R"(2[{"Id":2,"EventType":"MemberLeft","ActorUserId":1,"Amount":-5,"CreatedAtUtc":)" + time + "}]",
        R"(3[{"Id":2,"SourceType":"System","TargetUserId":1,"Amount":-5,"CreatedAtUtc":)" + time + "}]",
        R"(4[{"Id":2,"State":0,"ReturnCount":1,"SourceType":"Achievement","IsAvailable":false}])",
        R"(5[{"Id":2,"UserId":1,"SourceType":"a","State":1,"IsCurrentMember":true,"DisplayName":"<b>a</b>"}])",
        R"(6[{"BusinessDate":"2026-01-02","GameCount":1,"GameSeconds":60,"QualifiedGames":1,"ActivityPointAwarded":true}])",
        R"(7[{"UserId":1,"SortValue":5,"AsOfDate":"2026-01-02","IsCurrentMember":true,"PlayCount":1,"GodCount":1,)"
        R"("PlaySeconds":60,"GodSeconds":60}])",
        R"(9{"Revision":1,"HasMore":false,"VipAssignmentEnabled":true,"CanEditResponsibilities":false,)"
        R"("CanTransferTreasury":false,"CanAssignVip":false,"ViewerMembership":null,"Items":[{"Id":1,"ClanId":1,"UserId":1,)"
        R"("UserType":5,"JoinedRequested":1,"ResponsibilityTitle":"","RoomCreated":0,"CanCreateRoom":false}]})"};
}

void ReadClanMessage(const QByteArray& input) {
    const auto read = [](const QString& text) -> std::optional<QString> {
        const auto message = MessageBR::Grammar().Parse(text, Sender::Server);
        if (message.type != MessageBR::MessageType::SendMessageToRoom)
            return std::nullopt;
        return MessageBR::WriteMessage(MessageBR::ReadMessage(message));
    };
    if (const auto written = read(QString::fromUtf8(input)))
        Expect(read(*written) == written);
}
} // namespace

std::span<const Reader> Readers() {
    static constexpr Reader readers[] = {
        {"frames", ReadFrames, SeedFrames},
        {"messages", ReadMessage, [] { return SeedDialect(Message::Grammar(), RoomCodes()); }},
        {"commands", ReadCommand, SeedCommands},
        {"offers", ReadOffer, [] { return QByteArrayList{RoomServerRecived{.Port = 1}.ToMessage().toUtf8()}; }},
        {"rooms", ReadRoom, [] { return QByteArrayList{RoomDefenation{.TcpPort = 1}.ToText().toUtf8()}; }},
        {"json", ReadJson, [] { return QByteArrayList{R"(0{"a":[1,-2.5e3,"\u0634",null,true],"A":{}})", "@/**/[]"}; }},
        {"records", ReadRecord, SeedRecords},
        {"contracts", ReadContract, SeedContracts},
        {"achievements", ReadAchievements, SeedAchievements},
        {"leaderboards", ReadLeaderboard, SeedLeaderboards},
        {"packets", ReadPacket, SeedPackets},
        {"interactions", ReadInteraction, SeedInteraction},
        {"details", ReadDetails, SeedDetails},
        {"assistant", ReadAssistant, SeedAssistant},
        {"assistant-frames", ReadAssistantFrames, SeedAssistantFrames},
        {"picture-headers", ReadPictureHeader, SeedPictureHeaders},
        {"markup", ReadMarkup, SeedMarkup},
        {"realtime", ReadRealtime, SeedRealtime},
        {"voice", ReadVoice, SeedVoice},
        {"older-voice", ReadOlderVoice, [] { return QByteArrayList{ZVoipFrame::ToFrame(4, {"a", "bc"})}; }},
        {"voice-records", ReadVoiceRecord, SeedVoiceRecords},
        {"results", ReadResults, SeedResults},
        {"collections", ReadCollection, SeedCollections},
        {"social-pages", ReadSocialPage, SeedSocialPages},
        {"competitions", ReadCompetition, SeedCompetitions},
        {"official-rankings", ReadOfficialRanking, SeedOfficialRankings},
        {"prizes", ReadPrizes, SeedPrizes},
        {"clans", ReadClan, SeedClans},
        {"clan-chat", ReadClanMessage, [] { return QByteArrayList{"~*!%msg^3^a^5^12^77^2026-01-02T03:04:05Z^b^c"}; }},
    };
    return readers;
}

} // namespace Dravelin
