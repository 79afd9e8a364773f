/*
 * Plays the server's part in a newer scenario. m_last holds the last state sent: Next derives the
 * following one from it, and Send encodes a state, pushes it through the room and remembers it. In
 * the other direction, TakeReplies decodes what the client sent, and Settle pushes a receipt for
 * one of those replies. A game has to be started first, as that fills m_last.
 */
#include "tests/support/interaction/NewerGameTest.h"

#include "game/board/GameSession.h"

namespace Dravelin::NewScenariosClient {

// Three features are in each answer, and `furtherFeatures` come after them. All scenarios get the
// same two roles, of which 4 is the one that StartNewer gives the client.
InteractionCapabilityResponse SampleAnswer(const QList<int>& scenarios, const QStringList& furtherFeatures) {
    InteractionCapabilityResponse answer{.Accepted = true};
    for (const QStringView feature : {Feature::OrderedState, Feature::GenericAbility, Feature::DynamicPanel})
        answer.Features += feature.toString();
    answer.Features += furtherFeatures;
    for (const int scenario : scenarios)
        answer.Scenarios += {.ScenarioId = scenario,
                             .Key = "sample",
                             .DisplayName = "نمونه",
                             .Version = "1",
                             .Roles = QList<InteractionRoleDescriptor>{{0, "Citizen", "شهروند ساده", "City"},
                                                                       {4, "Doctor", "پزشک", "City"}},
                             .RoomSettings = QMap<QString, InteractionNumberSetting>()};
    return answer;
}

QString Encoded(const InteractionCapabilityResponse& answer) {
    return InteractionCodec::Encode(answer, InteractionCodec::MaximumProjectionBytes);
}

void NewerGameTest::StartNewer(int scenario, int ownSeat) {
    Start({.scenario = scenario, .ownSeat = ownSeat, .role = 4});
    m_last = SampleState(scenario, 0);
    // Next copies this id, so all states of one game share it and another game gets its own.
    m_last.GameInstanceId = QUuid::createUuid();
}

void NewerGameTest::PlayNewer(int scenario, int ownSeat) {
    StartNewer(scenario, ownSeat);
    GameSession::instance->RoleViewFinished();
    Send(Next());
    // Drops what the client sent up to here, so that the first TakeReplies of a test holds only
    // later replies.
    room.TakeSent();
}

// Both counters go up by one, from 5 to 6 for example. m_last stays as it is, so two calls without
// a Send between them give the same numbers.
InteractionProjection NewerGameTest::Next() {
    InteractionProjection state = m_last;
    ++state.Sequence;
    ++state.Revision;
    return state;
}

void NewerGameTest::Send(const InteractionProjection& state) {
    m_last = state;
    // These parts belong to a single state. They are cleared in the copy, or Next would repeat
    // them; the message below is made from `state` and still has them.
    m_last.Event.reset();
    m_last.Presentation.reset();
    m_last.Notice.reset();
    m_last.Inquiry.reset();
    m_last.OneShot.reset();
    room.PushCommand("ixs`" + Encoded(state));
}

void NewerGameTest::Settle(const QUuid& command, bool isAccepted, const QString& code) {
    const InteractionReceipt receipt{.CommandId = command, .Accepted = isAccepted, .Code = code};
    room.PushCommand("ixa`" + InteractionCodec::Encode(receipt, InteractionCodec::MaximumReplyBytes));
}

// Other commands sent since the last call are lost here too, because TakeCommands empties the
// record.
QList<InteractionReply> NewerGameTest::TakeReplies() {
    const QString beginning = "ixr`";
    QList<InteractionReply> replies;
    for (const QString& command : room.TakeCommands())
        if (command.startsWith(beginning))
            replies += InteractionCodec::Decode<InteractionReply>(command.sliced(beginning.size()),
                                                                  InteractionCodec::MaximumReplyBytes);
    return replies;
}

} // namespace Dravelin::NewScenariosClient
