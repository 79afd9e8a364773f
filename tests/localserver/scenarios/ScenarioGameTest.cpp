/*
 * Plays one game of each newer scenario as a single person and records what that person's client
 * was shown. Client joins a Guest connection to the real InteractionClientController: states and
 * receipts go in, and replies come back out through SendRequested. The test answers each offer the
 * controller lets it submit and judges the collected sets once the game is over. Time moves
 * through Step(), which the fixture overrides to drive events, posted work and routines.
 */
#include "core/FreeRoutine.h"
#include "core/MainThread.h"
#include "localserver/game/SimulatedGames.h"
#include "localserver/rooms/GameServers.h"
#include "localserver/rooms/Room.h"
#include "localserver/scenarios/game/ScenarioGames.h"
#include "localserver/service/Services.h"
#include "protocol/messages/MessageGame.h"
#include "protocol/rooms/GameRecords.h"
#include "scenarios/client/InteractionClientController.h"
#include "tests/support/core/CoreTest.h"
#include "tests/support/guest/Guest.h"

namespace Dravelin::Local {
namespace {

using namespace NewScenariosClient;
using State = InteractionProjection;

// Another test has a Servers type with other services; the unnamed namespace keeps the two apart.
struct Servers : Services {
    Servers() : Services({}) {
        Add<GameServers>();
        Add<SimulatedGames>();
        Add<ScenarioGames>();
    }
};

/// A person at the table, whose client is the real one without its screens.
class Client {
public:
    // The order matters: sign in and wait for the answer, prepare the controller for the room's
    // scenario, and only then ask to join, so that it is ready for the first state.
    Client(TestLoop& loop, AccountStore& accounts, const Room& room, const QString& username, const QString& request,
           InteractionClientController& controller)
        : m_guest(loop, room.Port()), m_controller(controller) {
        Account* account = accounts.ByUsername(username);
        const QString token = accounts.IssueToken(account ? *account : accounts.Create(username, "secret", username));
        m_guest.Say(QString("ath^%1^%2^device^100").arg(username, token));
        m_guest.Hear("gau^");
        // The callback holds this Client's address. The Client must therefore not move, and
        // nothing may be submitted through the controller once it is gone.
        m_controller.SendRequested = [this](const QString& reply) { m_guest.Say("gcm^" + reply); };
        m_controller.BeginConnection(room.Record().SenarioIndex);
        m_guest.Say(request.arg(room.Record().id));
        m_guest.Hear("gau^");
    }

    Guest& Link() { return m_guest; }

    /// Takes what comes until the next state, and returns that. Null once the game is over.
    std::shared_ptr<const State> Next() {
        for (;;) {
            const QString message = m_guest.HearLater("").first();
            // Keeps everything after the first backtick, so "gcm^ixs`a`b" gives "a`b".
            const QString payload = message.section('`', 1);
            if (message.startsWith(u"gfn"))
                return nullptr;
            // A receipt is handed to the controller but does not end the wait: it fails the check
            // for "ixs" below, and the loop goes on to the next message.
            if (message.startsWith(u"gcm^ixa"))
                EXPECT_TRUE(m_controller.HandleReceipt(payload));
            if (!message.startsWith(u"gcm^ixs"))
                continue;
            EXPECT_TRUE(m_controller.HandleState(payload));
            return m_controller.Current();
        }
    }

private:
    Guest m_guest;
    InteractionClientController& m_controller;
};

class ScenarioGameTest : public CoreTest {
public:
    // Must come before Enter(), which dereferences room. The scenario number doubles as the seed,
    // so each scenario plays the same way on each run.
    void Open(int scenario, const QString& owner = {}) {
        servers.Get<SimulatedGames>().seed = scenario;
        room = &games.OpenRoom({.record = {.name = "میز", .CreatorUsername = owner, .SenarioIndex = scenario}});
    }
    std::unique_ptr<Client> Enter(const QString& username, InteractionClientController& controller,
                                  const QString& request = "jtr^%1^^{}") {
        return std::make_unique<Client>(*this, servers.Accounts(), *room, username, request, controller);
    }

    // games is initialised from servers and refers into it, so this order of members has to stay.
    Servers servers;
    GameServers& games = servers.Get<GameServers>();
    Room* room = nullptr;

protected:
    // Network events come first, then the work they may have posted, and only then does time
    // advance, so that routines see what has already arrived.
    void Step(double seconds) override {
        QCoreApplication::processEvents();
        MainThread::RunPosted();
        FreeRoutine::AdvanceAll(seconds);
    }
};

/// The first thing that the offer allows.
InteractionDecision AnswerTo(const InteractionOffer& offer) {
    // Choices take the first option and player fields the first allowed target, except that Origin
    // takes the second. With targets 3 and 5, Origin becomes 5 and another field 3, so one player
    // does not fill both. Origin therefore needs at least two targets.
    InteractionFormDraft draft(offer);
    for (const InteractionField& field : draft.Fields()) {
        if (field.Kind == FieldKind::Choice)
            draft.SetChoice(field.Options.first().Id);
        else
            draft.SetPlayer(field.Id, field.AllowedTargets[field.Id == FieldId::Origin ? 1 : 0]);
    }
    return draft.Decision();
}

TEST_F(ScenarioGameTest, EveryScenarioBringsAPersonAllThereIsToDo) {
    for (int scenario = GameMode::FirstNewer; scenario <= GameMode::LastNewer; ++scenario) {
        SCOPED_TRACE(scenario);
        Open(scenario);
        // Made anew for each scenario, and declared before the player because the Client keeps a
        // reference to it.
        InteractionClientController controller;
        const auto player = Enter("player", controller);
        ASSERT_TRUE(room->StartGame());

        // These live inside the loop, so each scenario has to show everything by itself; one
        // cannot make up for another.
        QSet<OfferMode> modes;
        QSet<OfferTrigger> triggers;
        QSet<bool> confirmations;
        QSet<QString> marks;
        while (const auto state = player->Next()) {
            const InteractionPublicState& table = state->PublicState;
            const auto mark = [&](const char* name, bool isThere) {
                if (isThere)
                    marks.insert(name);
            };
            mark("order", table.Ui && table.Ui->OrderedSeats.size() > 1);
            mark("dang", table.Ui && table.Ui->DangActive && !table.Ui->DangChoices.isEmpty());
            mark("vote", table.Ui && !table.Ui->Votes.isEmpty() && table.Ui->VoteTarget);
            mark("narration", state->Presentation && !state->Presentation->Voices.isEmpty());
            mark("notice", state->Notice.has_value());
            mark("inquiry", state->Inquiry.has_value());
            mark("journal", state->Journal->HasMore);
            for (const InteractionOffer& offer : state->Private->Domain.Offers) {
                modes.insert(offer.Mode);
                triggers.insert(offer.Trigger);
                confirmations.insert(offer.Confirmation);
                mark("day ability", offer.Lifetime == u"day");
                mark("pictures", !offer.Options.isEmpty() && offer.Options.first().ImageId);
                // Marks the ability under its own id, which is how the "day." names in the final
                // list get there. The set stores a QString copy, so the temporary text may go.
                mark(qPrintable(offer.AbilityId), offer.AbilityId.startsWith(u"day."));
                QString refusal;
                // Offers that cannot be submitted now still count in the sets above. One that can
                // be must also be accepted, and refusal then holds the reason to print.
                if (controller.CanSubmitOffer(offer.Id, refusal))
                    EXPECT_TRUE(controller.TrySubmitOffer(offer.Id, AnswerTo(offer), refusal)) << refusal.toStdString();
            }
        }
        EXPECT_EQ(modes.size(), 4);
        // Sizes count distinct values, so 2 confirmations means that offers both with and without
        // one were seen.
        EXPECT_EQ(triggers.size(), 2);
        EXPECT_EQ(confirmations.size(), 2);
        for (const char* wanted :
             {"order", "dang", "vote", "narration", "notice", "inquiry", "journal", "day ability", "pictures",
              "day.skip", "day.challenge.request", "day.challenge.grant", "day.report.open"})
            EXPECT_TRUE(marks.contains(wanted)) << wanted;
        // The last state handled before the end stays current, and it must carry the result.
        EXPECT_EQ(controller.Current()->Result->PageCount, 2);
    }
}

} // namespace
} // namespace Dravelin::Local
