#include "core/Time.h"
#include "protocol/messages/MessageGame.h"
#include "scenarios/client/InteractionClientController.h"
#include "tests/protocol/InteractionSamples.h"
#include "tests/support/core/CoreTest.h"

namespace Dravelin::NewScenariosClient {
namespace {

using testing::ElementsAre;
using testing::IsEmpty;

/// A player in a game of scenario 8, and all that the controller sends and tells.
class InteractionClientTest : public CoreTest {
protected:
    InteractionClientTest() {
        controller.SendRequested = [this](const QString& message) { sent += message; };
        QObject::connect(&controller, &InteractionClientController::ProtocolError,
                         [this](const QString& code) { told += code; });
        QObject::connect(
            &controller, &InteractionClientController::StateChanged,
            [this](const InteractionProjection&, bool gameChanged) { told += gameChanged ? "game" : "state"; });
        QObject::connect(&controller, &InteractionClientController::JournalPageReceived, [this] { told += "page"; });
        QObject::connect(&controller, &InteractionClientController::ReceiptReceived,
                         [this](const InteractionReceipt& receipt) { told += receipt.Code; });
        controller.BeginConnection(8);
    }

    bool Receive(const InteractionProjection& state) { return controller.HandleState(Encoded(state)); }
    bool ReceiveReceipt(const InteractionReply& reply, bool accepted) {
        const InteractionReceipt receipt{reply.CommandId, accepted, accepted ? "yes" : "no"};
        return controller.HandleReceipt(InteractionCodec::Encode(receipt, InteractionCodec::MaximumReplyBytes));
    }
    InteractionReply Sent(const QString& message) const {
        QStringList fields;
        EXPECT_EQ(MessageGame::TranslateMessage(message, fields), MessageGameType::InteractionReply);
        return InteractionCodec::Decode<InteractionReply>(fields.value(0), InteractionCodec::MaximumReplyBytes);
    }
    /// The code of the refusal, or nothing.
    QString Answer(const QString& offerId, const InteractionDecision& decision = {}) {
        QString error;
        EXPECT_EQ(controller.TrySubmitOffer(offerId, decision, error), error.isEmpty());
        return error;
    }

    InteractionClientController controller;
    QStringList sent;
    QStringList told;
};

TEST_F(InteractionClientTest, TakesOnlyNewerStatesOfItsGame) {
    InteractionProjection other = SampleState(8, 1);
    other.GameInstanceId = QUuid::createUuid();
    InteractionProjection older = SampleState(8, 6);
    older.Revision = 4;

    EXPECT_TRUE(Receive(SampleState(8, 5)));
    EXPECT_FALSE(Receive(SampleState(8, 5)));
    EXPECT_FALSE(Receive(SampleState(8, 4)));
    EXPECT_FALSE(Receive(older));
    EXPECT_TRUE(Receive(SampleState(8, 6)));
    EXPECT_TRUE(Receive(other));
    EXPECT_FALSE(Receive(SampleState(8, 9))) << "The game has been replaced.";
    EXPECT_THAT(told, ElementsAre("game", "state", "game"));
    EXPECT_EQ(controller.Current()->GameInstanceId, other.GameInstanceId);
}

TEST_F(InteractionClientTest, AsksForANewLinkWhenItCannotReadWhatComes) {
    Receive(SampleState());
    for (const auto& [broken, code] :
         {std::pair(QString("e30="), "InvalidState"), std::pair(Encoded(SampleState(9, 2)), "WrongScenario")}) {
        told.clear();
        EXPECT_FALSE(controller.HandleState(broken));
        EXPECT_THAT(told, ElementsAre(code));
        EXPECT_FALSE(controller.CanInteract());
        EXPECT_EQ(Answer("action"), "AwaitingSnapshot");
    }
    EXPECT_FALSE(controller.HandleReceipt(u"e30="));
    EXPECT_EQ(told.last(), "InvalidReceipt");
    EXPECT_TRUE(Receive(SampleState(8, 2)));
    EXPECT_TRUE(controller.CanInteract());
}

TEST_F(InteractionClientTest, SendsAReplyAgainAfterACutUnlessItsOfferHasChanged) {
    Receive(SampleState(8, 1));
    EXPECT_EQ(Answer("action"), "");
    EXPECT_EQ(Answer("player", {.Target = 5}), "");
    EXPECT_EQ(Answer("choice", {.Choice = "no"}), "");
    EXPECT_EQ(Answer("choice", {.Choice = "yes"}), "PendingReply");
    const QStringList before = std::exchange(sent, {});
    ASSERT_EQ(before.size(), 3);
    EXPECT_EQ(Sent(before[1]).Target, 5);
    EXPECT_EQ(Sent(before[2]).Choice, "no");
    EXPECT_TRUE(ReceiveReceipt(Sent(before[0]), true));

    controller.Disconnect();
    controller.BeginConnection(8);
    EXPECT_FALSE(controller.Retry(Sent(before[1]).CommandId));
    InteractionProjection snapshot = SampleState(8, 2);
    snapshot.Private->Domain.Offers[2].Revision = 2;
    Receive(snapshot);
    EXPECT_THAT(sent, ElementsAre(before[1]));
    EXPECT_EQ(Answer("choice", {.Choice = "yes"}), "") << "It is another decision by now.";

    // The answer to the outdated one may still come; then it is settled.
    told.clear();
    EXPECT_TRUE(ReceiveReceipt(Sent(before[2]), false));
    EXPECT_FALSE(ReceiveReceipt(Sent(before[2]), false));
    EXPECT_THAT(told, ElementsAre("no"));
}

TEST_F(InteractionClientTest, GoesOnWithItsLastStateAfterACutWhenTheRoomHasNoNewerOne) {
    Receive(SampleState(8, 5));
    Answer("action");
    const QStringList before = std::exchange(sent, {});
    told.clear();
    controller.Disconnect();
    controller.BeginConnection(8);
    Time::Advance(5);
    EXPECT_FALSE(Receive(SampleState(8, 5)));
    EXPECT_EQ(sent, before);
    EXPECT_EQ(Answer("player", {.Target = 5}), "");
    EXPECT_EQ(controller.PublicRemainingMs(), 25'000);
    EXPECT_THAT(told, IsEmpty());
}

TEST_F(InteractionClientTest, HoldsAnAcceptedReplyUntilAStateShowsIt) {
    Receive(SampleState(8, 7));
    Answer("action");
    ReceiveReceipt(Sent(sent[0]), true);
    EXPECT_EQ(Answer("action"), "PendingReply");
    Receive(SampleState(8, 8));
    EXPECT_EQ(Answer("action"), "");

    Receive(SampleState(8, 9));
    ReceiveReceipt(Sent(sent[1]), true);
    EXPECT_THAT(controller.PendingCommands(), IsEmpty()) << "The state was newer than the reply.";
}

TEST_F(InteractionClientTest, HoldsAProposalUntilItsTargetIsTaken) {
    controller.BeginConnection(18);
    InteractionProjection state = SampleState(18, 1);
    state.Private->Domain.Offers[1].AbilityId = "zive.proposal-first";
    Receive(state);
    Answer("player", {.Target = 5});
    ReceiveReceipt(Sent(sent[0]), true);
    state.Sequence = 2;
    Receive(state);
    EXPECT_TRUE(controller.IsOfferPending("player"));
    state.Sequence = 3;
    state.Private->Domain.Offers[1].AllowedTargets = {2};
    Receive(state);
    EXPECT_FALSE(controller.IsOfferPending("player"));
}

TEST_F(InteractionClientTest, RefusesWhatTheOfferDoesNotTake) {
    InteractionProjection state = SampleState();
    InteractionOffer form = SampleOffer("form", OfferMode::Form);
    form.FormFields = {{.Id = FieldId::Target, .Required = true, .AllowedTargets = {3, 4}},
                       {.Id = FieldId::Origin, .AllowedTargets = {3, 4}, .DifferentFromField = FieldId::Target}};
    InteractionOffer used = SampleOffer("used", OfferMode::Action);
    used.RemainingUses = 0;
    state.Private->Domain.Offers += {form, used, SampleOffer("empty", OfferMode::Form)};
    Receive(state);

    const std::tuple<QString, InteractionDecision, QString> cases[] = {
        {"gone", {}, "StaleOffer"},
        {"used", {}, "StaleOffer"},
        {"action", {.Target = 1}, "UnexpectedInput"},
        {"player", {}, "ForbiddenTarget"},
        {"player", {.Target = 3}, "ForbiddenTarget"},
        {"player", {.Target = 5, .Origin = 5}, "ForbiddenTarget"},
        {"choice", {.Choice = "perhaps"}, "InvalidChoice"},
        {"empty", {}, "UnsupportedForm"},
        {"form", {}, "ForbiddenTarget"},
        {"form", {.Target = 3, .Origin = 3}, "ForbiddenTarget"},
        {"form", {.Target = 3, .Choice = "yes"}, "UnexpectedInput"},
        {"form", {.Target = 3}, ""},
    };
    for (const auto& [offer, decision, code] : cases)
        EXPECT_EQ(Answer(offer, decision), code) << offer.toStdString();
    EXPECT_EQ(sent.size(), 1);

    state.Sequence = 2;
    state.PublicState.Paused = true;
    Receive(state);
    EXPECT_EQ(Answer("action"), "GamePaused");
}

TEST_F(InteractionClientTest, LetsAModeratorSteerAsFarAsTheServerOffersIt) {
    InteractionProjection state = SampleState();
    state.Private->Domain.Controls =
        InteractionControls{.Id = 4, .Revision = 2, .Commands = {"control.pause", "control.remove"}};
    Receive(state);
    const auto control = [&](const QString& name, std::optional<int> target, std::optional<QString> choice) {
        QString error;
        controller.TrySubmitControl(name, target, choice, error);
        return error;
    };
    EXPECT_EQ(control("control.skip", {}, {}), "ControlNotOffered");
    EXPECT_EQ(control("control.pause", {}, "perhaps"), "InvalidControl");
    EXPECT_EQ(control("control.remove", 16, {}), "InvalidControl");
    EXPECT_EQ(control("control.pause", {}, "yes"), "");
    EXPECT_EQ(control("control.pause", {}, "no"), "PendingReply");
    EXPECT_EQ(Sent(sent[0]).WindowId, 4);
    ReceiveReceipt(Sent(sent[0]), true);
    EXPECT_EQ(control("control.pause", {}, "no"), "");
}

TEST_F(InteractionClientTest, FetchesPagesWhichReplaceNoState) {
    InteractionProjection state = SampleState(8, 1);
    state.Journal = InteractionJournalPage{.AudienceKey = "all"};
    state.PublicState.Finished = true;
    state.Result = InteractionGameResult{.PageCount = 2};
    Receive(state);
    QString error;
    EXPECT_FALSE(controller.RequestResultPage(2, error));
    EXPECT_EQ(error, "InvalidResultPage");
    EXPECT_TRUE(controller.RequestResultPage(1, error));
    EXPECT_FALSE(controller.RequestJournalPage(0, error));
    EXPECT_TRUE(controller.RequestJournalPage({}, error));
    EXPECT_EQ(Sent(sent[0]).Choice, "1");
    EXPECT_EQ(Sent(sent[1]).Choice, std::nullopt);

    state.Sequence = 2;
    state.JournalPageOnly = true;
    EXPECT_TRUE(Receive(state));
    EXPECT_FALSE(Receive(state));
    EXPECT_EQ(controller.Current()->Sequence, 1);
    EXPECT_FALSE(controller.IsOfferPending(InteractionClientController::JournalPage));
    EXPECT_EQ(told.last(), "page");
}

TEST_F(InteractionClientTest, CountsDownFromTheArrivalOfTheState) {
    InteractionProjection state = SampleState();
    state.Private->Domain.Offers[0].SelectionRemainingMs = std::numeric_limits<int>::max();
    Receive(state);
    Time::Advance(5);
    EXPECT_EQ(controller.PublicRemainingMs(), 25'000);
    EXPECT_EQ(controller.SelectionRemainingMs(*controller.FindOffer("player")), 15'000);
    EXPECT_EQ(controller.SelectionRemainingMs(*controller.FindOffer("action")),
              std::numeric_limits<int>::max() - 5'000);
    Time::Advance(60);
    EXPECT_EQ(controller.PublicRemainingMs(), 0);

    state.Sequence = 2;
    state.PublicState.TimerMode = PhaseClock::Frozen;
    Receive(state);
    Time::Advance(5);
    EXPECT_EQ(controller.PublicRemainingMs(), 30'000);
}

TEST_F(InteractionClientTest, PlaysNothingTwiceAndNothingOfThePast) {
    Receive(SampleState(8, 40));
    EXPECT_FALSE(controller.TryConsumeTransient("notice", "1", 40));
    Receive(SampleState(8, 41));
    EXPECT_FALSE(controller.TryConsumeTransient("notice", "1", 41));
    EXPECT_TRUE(controller.TryConsumeTransient("notice", "2", 41));
    EXPECT_FALSE(controller.TryConsumeTransient("notice", "2", 41));
    EXPECT_FALSE(controller.TryConsumeTransient("notice", "3", 42));
    controller.Disconnect();
    controller.BeginConnection(8);
    Receive(SampleState(8, 50));
    EXPECT_FALSE(controller.TryConsumeTransient("notice", "4", 50));
}

TEST(InteractionFormDraft, HoldsOnlyWhatTheOfferAllows) {
    InteractionOffer offer = SampleOffer("form", OfferMode::Form);
    offer.FormFields = {{.Id = FieldId::Target, .Required = true, .AllowedTargets = {3, 4}},
                        {.Id = FieldId::Origin, .AllowedTargets = {3, 4}, .DifferentFromField = FieldId::Target},
                        {.Id = FieldId::Choice, .Kind = FieldKind::Choice, .Required = true, .Options = {{.Id = "a"}}}};
    InteractionFormDraft draft(offer);
    EXPECT_TRUE(draft.SetPlayer(FieldId::Origin, 3));
    EXPECT_FALSE(draft.SetPlayer(FieldId::Target, 5));
    EXPECT_TRUE(draft.SetPlayer(FieldId::Target, 3));
    EXPECT_EQ(draft.Decision(), InteractionDecision{.Target = 3}) << "The two must differ.";
    EXPECT_FALSE(draft.SetPlayer(FieldId::Origin, 3));
    EXPECT_FALSE(draft.IsComplete());
    EXPECT_FALSE(draft.SetChoice("b"));
    EXPECT_TRUE(draft.SetChoice("a"));
    EXPECT_TRUE(draft.IsComplete());

    offer.FormFields[2].Options = {{.Id = "b"}};
    draft.Rebind(offer, true);
    EXPECT_EQ(draft.Decision(), InteractionDecision{.Target = 3}) << "The option is gone.";
    offer.Revision = 2;
    draft.Rebind(offer, true);
    EXPECT_EQ(draft.Decision(), InteractionDecision());
}

TEST(InteractionFormDraft, AsksForOneSeatOrChoiceUnderTheHeader) {
    InteractionFormDraft seat(SampleOffer("a", OfferMode::Player));
    EXPECT_EQ(seat.Fields().first().Label, "نجات پزشک");
    EXPECT_FALSE(seat.IsComplete());
    EXPECT_TRUE(seat.SetPlayer(FieldId::Target, 5) && seat.IsComplete());
    InteractionFormDraft choice(SampleOffer("a", OfferMode::Choice));
    EXPECT_TRUE(choice.SetChoice("yes") && choice.IsComplete());
    EXPECT_TRUE(InteractionFormDraft(SampleOffer("a", OfferMode::Action)).IsComplete());
    EXPECT_FALSE(InteractionFormDraft(SampleOffer("a", OfferMode::Form)).IsComplete());
}

} // namespace
} // namespace Dravelin::NewScenariosClient
