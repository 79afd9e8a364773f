#include "core/FreeRoutine.h"
#include "core/MainThread.h"
#include "localserver/game/SimulatedGames.h"
#include "localserver/rooms/GameServers.h"
#include "localserver/rooms/Room.h"
#include "localserver/scenarios/game/SimulatedScenarios.h"
#include "localserver/scenarios/settings/ScenarioService.h"
#include "localserver/service/Services.h"
#include "protocol/interaction/InteractionCodec.h"
#include "protocol/rooms/GameRecords.h"
#include "scenarios/catalog/ScenarioCatalogState.h"
#include "scenarios/client/InteractionClientController.h"
#include "scenarios/client/InteractionJournalModel.h"
#include "scenarios/details/InteractionDetailsFormatter.h"
#include "tests/support/core/CoreTest.h"
#include "tests/support/guest/Guest.h"

#include <QCoreApplication>

namespace Dravelin::Local {
namespace {

using namespace NewScenariosClient;
using State = InteractionProjection;

struct Servers : Services {
    Servers() : Services({}) {
        Add<GameServers>();
        Add<SimulatedGames>();
        Add<SimulatedScenarios>();
        Add<ScenarioService>();
    }
};

/// A person at the table, whose client is the real one without its screens.
class Client {
public:
    Client(TestLoop& loop, AccountStore& accounts, const Room& room, const QString& username, const QString& request,
           InteractionClientController& controller)
        : m_guest(loop, room.Port()), m_controller(controller) {
        Account* account = accounts.ByUsername(username);
        const QString token = accounts.IssueToken(account ? *account : accounts.Create(username, "secret", username));
        m_guest.Say(QString("ath^%1^%2^device^100").arg(username, token));
        m_guest.Hear("gau^");
        m_controller.SendRequested = [this](const QString& reply) { m_guest.Say("gcm^" + reply); };
        m_controller.BeginConnection(room.Record().SenarioIndex);
        m_guest.Say(request.arg(room.Record().id));
        m_guest.Hear("gau^");
    }

    Guest& Link() { return m_guest; }
    QList<InteractionReceipt> receipts;
    QString awards;

    /// Takes what comes until the next state, and returns that. Null once the game is over.
    std::shared_ptr<const State> Next() {
        for (;;) {
            const QString message = m_guest.HearLater("").first();
            const QString payload = message.section('`', 1);
            if (message.startsWith(u"gfn"))
                return nullptr;
            if (message.startsWith(u"gcm^ixa")) {
                receipts.append(InteractionCodec::DecodeReceipt(payload));
                m_controller.HandleReceipt(payload);
            }
            if (message.startsWith(u"gcm^awd"))
                awards = payload;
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

class SimulatedScenarioTest : public CoreTest {
public:
    void Open(int scenario, const QString& owner = {}) {
        servers.Get<SimulatedGames>().seed = scenario;
        room = &games.OpenRoom({.record = {.name = "میز", .CreatorUsername = owner, .SenarioIndex = scenario}});
    }
    std::unique_ptr<Client> Enter(const QString& username, InteractionClientController& controller,
                                  const QString& request = "jtr^%1^^{}") {
        return std::make_unique<Client>(*this, servers.Accounts(), *room, username, request, controller);
    }

    Servers servers;
    GameServers& games = servers.Get<GameServers>();
    Room* room = nullptr;

protected:
    void Step(double seconds) override {
        QCoreApplication::processEvents();
        MainThread::RunPosted();
        FreeRoutine::AdvanceAll(seconds);
    }
};

/// With the first thing that the offer allows.
InteractionDecision AnswerTo(const InteractionOffer& offer) {
    InteractionFormDraft draft(offer);
    for (const InteractionField& field : draft.Fields()) {
        if (field.Kind == FieldKind::Choice)
            draft.SetChoice(field.Options.first().Id);
        else
            draft.SetPlayer(field.Id, field.AllowedTargets[field.Id == FieldId::Origin ? 1 : 0]);
    }
    return draft.Decision();
}

/// Answers every offer that can be answered.
void Answer(InteractionClientController& controller) {
    const auto state = controller.Current();
    for (const InteractionOffer& offer : state->Private->Domain.Offers) {
        QString refusal;
        if (controller.CanSubmitOffer(offer.Id, refusal))
            EXPECT_TRUE(controller.TrySubmitOffer(offer.Id, AnswerTo(offer), refusal)) << refusal.toStdString();
    }
}

TEST_F(SimulatedScenarioTest, EveryScenarioBringsAPersonAllThereIsToDo) {
    servers.Get<SimulatedGames>().roles = {{"player", 1}};
    for (int scenario = GameMode::FirstNewer; scenario <= GameMode::LastNewer; ++scenario) {
        SCOPED_TRACE(scenario);
        Open(scenario);
        InteractionClientController controller;
        const auto player = Enter("player", controller);
        ASSERT_TRUE(room->StartGame());

        InteractionJournalModel journal;
        const auto read = [&](const State& state) { journal.Apply(state); };
        QObject::connect(&controller, &InteractionClientController::StateChanged, read);
        QObject::connect(&controller, &InteractionClientController::JournalPageReceived, read);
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
            mark("proposal", state->Private->Domain.Details.contains("Draft"));
            mark("defence as proposed", table.Details.contains("Midday"));
            for (const InteractionOffer& offer : state->Private->Domain.Offers) {
                modes.insert(offer.Mode);
                triggers.insert(offer.Trigger);
                confirmations.insert(offer.Confirmation);
                mark("day ability", offer.Lifetime == u"day");
                mark("pictures", !offer.Options.isEmpty() && offer.Options.first().ImageId);
                mark(qPrintable(offer.AbilityId), offer.AbilityId.startsWith(u"day."));
            }
            Answer(controller);
        }
        EXPECT_EQ(modes.size(), 4);
        EXPECT_EQ(triggers.size(), 2);
        EXPECT_EQ(confirmations.size(), 2);
        for (const char* wanted :
             {"order", "dang", "vote", "narration", "notice", "inquiry", "journal", "day ability", "pictures",
              "day.skip", "day.challenge.request", "day.challenge.grant", "day.report.open"})
            EXPECT_TRUE(marks.contains(wanted)) << wanted;

        const InteractionDetailsDocument details =
            InteractionDetailsFormatter::Format(*controller.Current(), ScenarioCatalogState());
        EXPECT_FALSE(details.Public.isEmpty());
        EXPECT_GT(details.Private.size(), 4);
        EXPECT_EQ(details.OmittedUnknownRecords, 0);

        // Pages are still to be had after the end.
        QString refusal;
        EXPECT_TRUE(controller.RequestResultPage(1, refusal));
        EXPECT_EQ(player->Next()->Result->PageIndex, 1);
        while (journal.HasMore()) {
            ASSERT_TRUE(controller.RequestJournalPage(journal.BeforeId(), refusal));
            player->Next();
        }
        EXPECT_EQ(journal.Entries().firstKey(), 1);
        EXPECT_EQ(journal.Entries().lastKey(), journal.Entries().size());
        EXPECT_EQ(ParseRecord<QList<Award>>(player->awards)->size(), room->PlayerSeats().size());

        EXPECT_EQ(marks.contains("proposal"), scenario == GameMode::Zive);
        EXPECT_EQ(marks.contains("defence as proposed"), scenario == GameMode::Zive);
    }
}

TEST_F(SimulatedScenarioTest, TellsEachSeatOnlyWhatItMayKnow) {
    constexpr int boss = 9;
    constexpr int citizen = 0;
    servers.Get<SimulatedGames>().roles = {{"boss", boss}, {"citizen", citizen}};
    Open(GameMode::FirstNewer, "host");
    InteractionClientController controllers[4];
    const auto deraz = Enter("boss", controllers[0]);
    const auto city = Enter("citizen", controllers[1]);
    const auto host = Enter("host", controllers[2]);
    host->Link().Say("sag^host^{}");
    host->Link().Hear("sgr^1");
    const auto viewer = Enter("viewer", controllers[3], "jav^%1^");
    ASSERT_TRUE(room->StartGame());

    QStringList secrets;
    bool wasHeard = false;
    while (const auto state = deraz->Next()) {
        const InteractionDomain& domain = state->Private->Domain;
        if (state->PublicState.Phase == u"Deraz" && !wasHeard) {
            deraz->Link().Say("gcm^mco");
            deraz->Link().Say("mco^0");
            wasHeard = true;
        }
        if (!state->PublicState.Finished)
            EXPECT_EQ(domain.KnownRoles.size(), 3) << "the own team";
        Answer(controllers[0]);
        if (state->Notice)
            secrets.append(state->Notice->Body);
    }
    EXPECT_FALSE(secrets.isEmpty());

    const auto check = [&](Client& client, int knownRoles, bool mayDecide, bool mayCommand, bool hearsNight) {
        bool heardNight = false;
        while (const auto state = client.Next()) {
            const InteractionDomain& domain = state->Private->Domain;
            if (!state->PublicState.Finished)
                EXPECT_EQ(domain.KnownRoles.size(), knownRoles);
            EXPECT_TRUE(mayDecide || domain.Offers.isEmpty());
            EXPECT_EQ(domain.Controls.has_value(), mayCommand);
            EXPECT_FALSE(state->Notice) << "Only the boss has asked.";
            EXPECT_TRUE(domain.Actions.is_null());
            for (const InteractionOffer& offer : domain.Offers)
                EXPECT_NE(offer.AbilityId, "hanibal.deraz-shot");
            for (const InteractionJournalEntry& entry : state->Journal->Entries)
                EXPECT_FALSE(entry.Private);
            heardNight |= state->PublicState.Phase == u"Deraz" && state->PublicState.Microphones.contains(0);
        }
        EXPECT_EQ(heardNight, hearsNight);
    };
    check(*city, 1, true, false, false);
    check(*viewer, 0, false, false, false);
    check(*host, 10, false, true, true);
}

TEST_F(SimulatedScenarioTest, AModeratorSkipsPausesRemovesAndRestores) {
    Open(10, "host");
    InteractionClientController controllers[2];
    const auto player = Enter("player", controllers[0]);
    const auto host = Enter("host", controllers[1]);
    host->Link().Say("sag^host^{}");
    host->Link().Hear("sgr^1");
    ASSERT_TRUE(room->StartGame());
    const auto nextWith = [&](const std::function<bool(const InteractionPublicState&)>& holds) {
        auto state = host->Next();
        while (!holds(state->PublicState))
            state = host->Next();
        return state;
    };
    const auto command = [&](const QString& control, std::optional<int> target, std::optional<QString> choice) {
        QString refusal;
        EXPECT_TRUE(controllers[1].TrySubmitControl(control, target, choice, refusal)) << refusal.toStdString();
    };

    nextWith([](const auto& table) { return table.Turn == 1; });
    const double before = Time::Real();
    command("control.skip", {}, {});
    nextWith([](const auto& table) { return table.Turn == 2; });
    EXPECT_LT(Time::Real() - before, 2);

    command("control.pause", {}, "yes");
    const int left = nextWith([](const auto& table) { return table.Paused; })->PublicState.RemainingMs;
    Advance(30, 0.25);
    command("control.remove", 3, {});
    EXPECT_NEAR(nextWith([](const auto& table) { return table.Players[3].IsDead; })->PublicState.RemainingMs, left, 1);
    command("control.restore", 3, {});
    nextWith([](const auto& table) { return !table.Players[3].IsDead; });
    host->Link().HangUp();
    while (player->Next()->PublicState.Turn != 3)
        continue;
    EXPECT_FALSE(controllers[0].Current()->PublicState.Paused) << "Nobody else could end the pause.";
}

TEST_F(SimulatedScenarioTest, ADecisionActsOnceAndOutlivesTheLink) {
    servers.Get<SimulatedGames>().roles = {{"player", 1}};
    Open(9);
    InteractionClientController controller;
    auto player = Enter("player", controller);
    ASSERT_TRUE(room->StartGame());
    while (player->Next()->PublicState.Phase != u"City")
        continue;

    // The replies get lost, and come twice when the link is back.
    QStringList replies;
    controller.SendRequested = [&](const QString& reply) { replies.append(reply); };
    Answer(controller);
    ASSERT_EQ(replies.size(), 3);
    player->Link().HangUp();
    controller.Disconnect();
    player = Enter("player", controller);
    const auto snapshot = player->Next();
    EXPECT_EQ(snapshot->PublicState.Phase, u"City");
    EXPECT_EQ(snapshot->Private->Domain.KnownRoles.size(), 1);
    EXPECT_FALSE(snapshot->Presentation) << "The past is not told again.";
    EXPECT_TRUE(snapshot->Journal->HasMore || !snapshot->Journal->Entries.isEmpty());
    for (const QString& reply : replies)
        player->Link().Say("gcm^" + reply);
    while (player->Next())
        continue;
    EXPECT_EQ(player->receipts.size(), 2 * replies.size()) << "The client has sent them again by itself.";
    EXPECT_TRUE(std::ranges::all_of(player->receipts, &InteractionReceipt::Accepted));
    EXPECT_EQ(controller.Current()->Private->Domain.Details["Actions"].size(), replies.size());
}

} // namespace
} // namespace Dravelin::Local
