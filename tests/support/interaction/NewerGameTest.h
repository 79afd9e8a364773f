#pragma once

#include "interaction/bridge/NewScenarioClientBridge.h"
#include "tests/protocol/InteractionSamples.h"
#include "tests/support/board/BoardTest.h"

namespace Dravelin::NewScenariosClient {

/// A client at the table of a newer scenario, whose every state comes from the test.
class NewerGameTest : public BoardTest {
public:
    /// Starts a game, and leaves the client at the role reveal, without any state.
    void StartNewer(int scenario = GameMode::FirstNewer, int ownSeat = 2);
    /// The same, past the reveal and with a first state.
    void PlayNewer(int scenario = GameMode::FirstNewer, int ownSeat = 2);

    /// The next state of the game; a copy of the last one sent.
    InteractionProjection Next();
    void Send(const InteractionProjection& state);
    /// Answers a reply.
    void Settle(const QUuid& command, bool isAccepted, const QString& code = "Ok");
    /// The replies that the client has sent since the last call.
    QList<InteractionReply> TakeReplies();

    static ScenarioNeighbour& Scenarios() { return *Network().neighbours.scenarios; }

private:
    InteractionProjection m_last;
};

/// What a server of these scenarios says about them, with their details.
InteractionCapabilityResponse SampleAnswer(const QList<int>& scenarios, const QStringList& furtherFeatures = {});
QString Encoded(const InteractionCapabilityResponse& answer);

} // namespace Dravelin::NewScenariosClient
