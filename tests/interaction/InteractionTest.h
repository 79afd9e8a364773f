#pragma once

#include "game/board/GameSession.h"
#include "protocol/messages/MessageGame.h"
#include "scenarios/client/InteractionClientController.h"
#include "tests/protocol/InteractionSamples.h"
#include "tests/support/board/BoardTest.h"

namespace Dravelin::NewScenariosClient {

/// A board with some of a newer game's screens, whose states and answers come from the test.
class InteractionTest : public BoardTest {
public:
    /// `screens` is their path, such as "Interaction/details/GameDetails".
    explicit InteractionTest(const QString& screens, const QString& furtherPages = {}) : BoardTest(furtherPages) {
        Play();
        controller.SendRequested = [this](const QString& message) {
            QStringList fields;
            MessageGame::TranslateMessage(message, fields);
            replies += InteractionCodec::Decode<InteractionReply>(fields.value(0), InteractionCodec::MaximumReplyBytes);
        };
        controller.BeginConnection(state.Scenario.Id);
        scene = instantiate(screens, GameSession::instance->placeInteraction);
    }
    ~InteractionTest() override { destroy(scene); }

    /// Sends the state as the next one.
    void Send() {
        state.Sequence = ++state.Revision;
        if (!controller.HandleState(Encoded(state)))
            throw std::runtime_error("The client did not take the state.");
        Frames();
    }
    void Answer(const InteractionReply& reply, bool isAccepted) {
        const InteractionReceipt receipt{
            .CommandId = reply.CommandId, .Accepted = isAccepted, .Code = isAccepted ? "Accepted" : "Refused"};
        controller.HandleReceipt(InteractionCodec::Encode(receipt, InteractionCodec::MaximumReplyBytes));
        Frames();
    }

    InteractionProjection state = SampleState();
    InteractionClientController controller;
    QList<InteractionReply> replies;
    QQuickItem* scene = nullptr;
};

} // namespace Dravelin::NewScenariosClient
