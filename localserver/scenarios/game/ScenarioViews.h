#pragma once

#include "localserver/game/Steering.h"
#include "localserver/rooms/Room.h"
#include "localserver/scenarios/book/ScenarioBook.h"
#include "protocol/interaction/InteractionProjection.h"
#include "scenarios/client/InteractionFormDraft.h"

namespace Dravelin::Local {

/// A newer game as each of its clients may see it; the game owns this. It decides what a seat knows, and takes the
/// replies: each gets its receipt, and acts once however often it comes.
class ScenarioViews {
public:
    using State = NewScenariosClient::InteractionProjection;
    using Offer = NewScenariosClient::InteractionOffer;
    using Decision = NewScenariosClient::InteractionDecision;
    using Reply = NewScenariosClient::InteractionReply;
    static constexpr int Everybody = Room::Everybody;

    /// `onControl` gets what moderators command.
    ScenarioViews(Room& room, Cast& cast, Steering& steering, std::function<void(const Reply&)> onControl);

    /// What all may know. The players, the clock and the microphones are put in as each state is sent.
    NewScenariosClient::InteractionPublicState table;

    /// The state as it is now, to everybody or to one id, along with what is told only this once.
    void Send(int id = Everybody, const State& news = {});
    /// To those for whom a microphone or a link has changed since their last state.
    void SendChanges();
    /// Writes it into the journal of one seat, or of everybody.
    void Note(int id, const QString& category, const QString& header, const QString& body);
    /// What a seat alone knows: "Actions", "Inquiries", and whatever its scenario has besides.
    Json& DetailsOf(int seat) { return m_details[seat]; }

    /// Asks a player who is a person. The id, the window, the revision and the clocks are put in.
    void Ask(int seat, Offer offer, std::function<void(const Decision&)> onAnswer);
    /// Takes back what is asked under that ability, of one seat or of all.
    void Withdraw(const QString& ability, int seat = Everybody);
    /// Begins a new window, for which nothing is asked yet.
    void OpenWindow();
    /// Takes back whatever is not open for the whole day.
    void WithdrawWindow();
    void EndDay() { m_questions.clear(); }
    bool IsAsked(int seat) const;
    /// A dead player decides nothing, and is nobody's target.
    void Bury(int seat);

    /// The works go out in pages.
    void Finish(const NewScenariosClient::InteractionGameResult& result) { m_result = result; }

    void OnReply(int id, const QString& encoded);

private:
    struct Question {
        int seat;
        Offer offer;
        std::function<void(const Decision&)> onAnswer;
    };
    /// A moderator has forbidden it to the player.
    bool IsBarred(const Question& question) const;

    struct JournalEntry {
        /// Or `Everybody`.
        int reader;
        NewScenariosClient::InteractionJournalEntry entry;
    };

    /// What changes without the game.
    struct Circumstances {
        /// As far as they are heard.
        QList<int> openMicrophones;
        QList<int> awaySeats;
        bool mayVote = true;
        bool mayUseAbilities = true;

        /// QList's own comparison hands null pointers to memcmp.
        bool operator==(const Circumstances& other) const {
            return std::ranges::equal(openMicrophones, other.openMicrophones) &&
                   std::ranges::equal(awaySeats, other.awaySeats) && mayVote == other.mayVote &&
                   mayUseAbilities == other.mayUseAbilities;
        }
    };

    void SendState(int id, State state);
    Circumstances CircumstancesOf(int id);
    NewScenariosClient::InteractionRecipientState PrivateStateOf(int id);
    QMap<int, int> RolesKnownTo(int id);
    QList<int> SeatsHeardBy(int id);
    NewScenariosClient::InteractionMicrophoneIndicators IndicatorsFor(int id);
    NewScenariosClient::InteractionJournalPage JournalPage(int reader, std::optional<qint64> beforeId) const;
    NewScenariosClient::InteractionGameResult ResultPage(int index) const;

    Question* Find(int id, const Reply& reply);
    /// Why the reply cannot be taken, or nothing.
    QString RefusalOf(int id, const Reply& reply);
    QString RefusalOfControl(int id, const Reply& reply) const;
    void Act(int id, const Reply& reply);

    Room& m_room;
    Cast& m_cast;
    Steering& m_steering;
    const std::function<void(const Reply&)> m_onControl;
    const ScenarioBook::Scenario& m_scenario;
    qint64 m_sequence = 0;
    qint64 m_askedSoFar = 0;
    QList<Question> m_questions;
    QMap<int, Json> m_details;
    QList<JournalEntry> m_journal;
    /// As each id was last told.
    QMap<int, Circumstances> m_shown;
    std::optional<NewScenariosClient::InteractionGameResult> m_result;
    /// The refusals, or nothing, by command.
    QHash<QUuid, QString> m_settled;
};

} // namespace Dravelin::Local
