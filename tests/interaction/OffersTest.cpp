#include "game/board/GamePlayManager.h"
#include "interaction/offers/GenericOfferPresenter.h"
#include "protocol/messages/MessageGame.h"
#include "shell/UIManager.h"
#include "tests/protocol/InteractionSamples.h"
#include "tests/support/board/BoardTest.h"

namespace Dravelin::NewScenariosClient {
namespace {

using testing::ElementsAre;
using testing::IsEmpty;

/// A table at which the room's offers stand.
class Offers : public BoardTest {
protected:
    void SetUp() override {
        Play();
        controller.SendRequested = [this](const QString& message) {
            QStringList fields;
            MessageGame::TranslateMessage(message, fields);
            replies += InteractionCodec::Decode<InteractionReply>(fields.value(0), InteractionCodec::MaximumReplyBytes);
        };
        screens = instantiate("Interaction/offers/OfferScreens", UIManager::instance->panelGame);
        presenter = componentInChildren<GenericOfferPresenter>(screens);
        presenter->Initialize(controller);
        QObject::connect(presenter, &GenericOfferPresenter::SubmissionRejected, presenter,
                         [this](const QString& code) { refusals += code; });
    }

    /// The next state, with just these offers.
    void Offer(const QList<InteractionOffer>& offers) {
        state.Sequence = ++state.Revision;
        state.Private->Domain.Offers = offers;
        Send();
    }

    void Send() {
        if (!controller.IsConnected())
            controller.BeginConnection(state.Scenario.Id);
        ASSERT_TRUE(controller.HandleState(Encoded(state)));
        Advance(0.3);
    }

    QQuickItem* Token(const QString& title) { return FindShown("offer " + title); }
    void Drop(const QString& title, int seat) {
        Drag(centreOf(Token(title)), centreOf(Card(seat).element()));
        Advance(0.3);
    }

    InteractionProjection state = SampleState();
    InteractionClientController controller;
    QList<InteractionReply> replies;
    QStringList refusals;
    QQuickItem* screens = nullptr;
    GenericOfferPresenter* presenter = nullptr;
};

TEST_F(Offers, ADecisionOpensByItselfOnceAndThenWaitsBehindItsToken) {
    InteractionOffer heal = SampleOffer("heal", OfferMode::Player);
    heal.Trigger = OfferTrigger::Drop;
    heal.Header = "نجات";
    heal.ImageLayers = {9, 31};
    InteractionOffer choose = SampleOffer("choose", OfferMode::Choice);
    choose.Header = "گفت‌وگو";
    choose.Options[0].ImageId = 3;
    InteractionOffer ask = SampleOffer("ask", OfferMode::Player);
    ask.ImageLayers = {14};
    ask.AllowedTargets = {0, 1, 3, 4, 5, 6, 7, 8, 9};
    Offer({heal, SampleOffer("act", OfferMode::Action), ask, choose});
    Picture("offers-player");
    Click("بستن");
    Picture("offers-choice");
    Click("بستن");
    Picture("offers-tray");
}

} // namespace
} // namespace Dravelin::NewScenariosClient
