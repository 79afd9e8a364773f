#pragma once

#include "protocol/interaction/InteractionFeedback.h"
#include "protocol/interaction/InteractionOffer.h"

namespace Dravelin::NewScenariosClient {

struct InteractionScenarioDescriptor {
    int Id = 0;
    QString Key;
    QString DisplayName;
    int ImageId = 0;
    QString ConfigurationVersion;

    RECORD(Id | Present() | Within(GameMode::FirstNewer, GameMode::LastNewer), Key | Present() | Filled(), DisplayName,
           ImageId, ConfigurationVersion)
};

struct InteractionPublicPlayer {
    int Seat = 0;
    bool IsDead = false;
    bool Disconnected = false;

    RECORD(Seat | PlayerSeat, IsDead, Disconnected)
};

enum class VoteOutcome { None, Defence, Exit };
constexpr std::array<std::string_view, 3> NamesOf(VoteOutcome) {
    return {"none", "defence", "exit"};
}

/// What the board shows of orders, ballots, challenges and dang rounds. The ids tell one of them from the next.
struct InteractionDayUi {
    QString OrderId;
    QList<int> OrderedSeats;
    QString BallotId;
    /// False hides what was voted.
    std::optional<bool> VoteDisplayActive;
    QList<int> BallotCandidates;
    std::optional<int> VoteTarget;
    std::optional<int> Threshold;
    /// By seat; stands in for the public votes.
    QMap<int, int> Votes;
    QMap<int, QList<int>> VotersByTarget;
    bool InquiryActive = false;
    QList<int> CurrentVoters;
    QMap<int, VoteOutcome> VoteStatus;
    QString ChallengeTurnId;
    std::optional<int> ChallengeSpeaker;
    QList<int> ChallengeRequesters;
    std::optional<int> ChallengeRecipient;
    QString DangRoundId;
    bool DangActive = false;
    /// Which seat each seat chose.
    QMap<int, int> DangChoices;

    RECORD(OrderId | UpTo(128), OrderedSeats | PlayerSeats, BallotId | UpTo(128), VoteDisplayActive,
           BallotCandidates | PlayerSeats, VoteTarget | PlayerSeat, Threshold | Within(0, 256),
           Votes | Keys(PlayerSeat) | Each(Within(0, 256)), VotersByTarget | Keys(PlayerSeat) | Each(PlayerSeats),
           InquiryActive, CurrentVoters | PlayerSeats, VoteStatus | Keys(PlayerSeat), ChallengeTurnId | UpTo(128),
           ChallengeSpeaker | PlayerSeat, ChallengeRequesters | PlayerSeats, ChallengeRecipient | PlayerSeat,
           DangRoundId | UpTo(128), DangActive, DangChoices | Keys(PlayerSeat) | Each(PlayerSeat))
};

enum class PhaseClock { Running, Break, Frozen };
constexpr std::array<std::string_view, 3> NamesOf(PhaseClock) {
    return {"running", "break", "frozen"};
}

/// What everybody at the table knows.
struct InteractionPublicState {
    int Day = 0;
    QString Phase;
    /// "Speech" while the seat in `Turn` speaks.
    QString Step;
    /// What the phase had left as the state was sent.
    int RemainingMs = 0;
    /// 1 by day, 2 by night.
    int Cycle = 0;
    /// By day, 6 is the chaos.
    int Section = 0;
    int Turn = 0;
    /// The number of the music that plays.
    int SoundEffect = 0;
    bool ReactionsAllowed = false;
    bool Paused = false;
    bool Finished = false;
    QList<InteractionPublicPlayer> Players;
    QList<int> Microphones;
    QList<int> Defenders;
    QList<int> Volunteers;
    QMap<int, int> Votes;
    QMap<int, QString> RevealedSides;
    /// Of a shape that each scenario has for itself.
    Json Details;
    /// Without it, the clock runs unless the game is paused.
    std::optional<PhaseClock> TimerMode;
    std::optional<InteractionDayUi> Ui;

    RECORD(Day, Phase, Step, RemainingMs | AtLeast(0), Cycle, Section, Turn, SoundEffect, ReactionsAllowed, Paused,
           Finished, Players | UpTo(Seats::PlayerCount) | Distinct(&InteractionPublicPlayer::Seat),
           Microphones | TableSeats, Defenders | PlayerSeats, Volunteers | PlayerSeats, Votes | UpTo(16),
           RevealedSides | UpTo(16), Details, TimerMode, Ui)
};

/// What a moderator can have done to the running game.
namespace ControlCommand {
inline constexpr auto Skip = "control.skip";
/// With the choice "yes" or, to go on, "no".
inline constexpr auto Pause = "control.pause";
inline constexpr auto Remove = "control.remove";
inline constexpr auto Restore = "control.restore";
} // namespace ControlCommand

/// The commands that a moderator may send.
struct InteractionControls {
    qint64 Id = 0;
    qint64 Revision = 0;
    QStringList Commands;

    RECORD(Id | Present() | AtLeast(1), Revision | Present() | AtLeast(1),
           Commands | UpTo(4) |
               Each(OneOf(ControlCommand::Skip, ControlCommand::Pause, ControlCommand::Remove,
                          ControlCommand::Restore)))
};

struct InteractionDomain {
    /// The role of each seat that this player knows.
    QMap<int, int> KnownRoles;
    QList<InteractionOffer> Offers;
    bool Moderator = false;
    std::optional<InteractionControls> Controls;
    /// Of a shape that each scenario has for itself. Scenario 8 sends the last three instead.
    Json Details;
    Json Actions;
    Json InquiryResults;
    Json Report;

    RECORD(KnownRoles | UpTo(16), Offers | UpTo(128) | Distinct(&InteractionOffer::Id), Moderator, Controls, Details,
           Actions, InquiryResults, Report)
};

/// What only the recipient knows.
struct InteractionRecipientState {
    InteractionDomain Domain;
    bool Moderator = false;
    bool MicrophoneAllowed = false;
    QList<int> AudibleMicrophones;
    /// Nobody else is to be seen speaking.
    bool HideSpeakerIdentities = false;

    RECORD(Domain | Present(), Moderator, MicrophoneAllowed, AudibleMicrophones | TableSeats, HideSpeakerIdentities)
};

/// One bit for each player's seat.
struct InteractionMicrophoneIndicators {
    int VisibleMask = 0;
    int OpenMask = 0;

    bool MayDisplay(int seat) const { return Seats::IsPlayer(seat) && (VisibleMask >> seat & 1) != 0; }

    std::string_view Contradiction() const { return OpenMask & ~VisibleMask ? "opens what is hidden" : ""; }
    RECORD(VisibleMask | Within(0, 0xFFFF), OpenMask | AtLeast(0))
};

/// A game of a newer scenario as one recipient may see it. The server sends it after every change.
struct InteractionProjection {
    int Version = 1;
    QUuid GameInstanceId;
    /// Rises with every state of the game.
    qint64 Sequence = 0;
    qint64 Revision = 0;
    InteractionScenarioDescriptor Scenario;
    InteractionPublicState PublicState;
    std::optional<InteractionRecipientState> Private;
    std::optional<InteractionScenarioEvent> Event;
    std::optional<InteractionPresentationMessage> Presentation;
    std::optional<InteractionGameResult> Result;
    std::optional<QList<InteractionTimedPresentation>> PresentationSequence;
    std::optional<InteractionJournalPage> Journal;
    std::optional<InteractionNotice> Notice;
    std::optional<InteractionInquiry> Inquiry;
    std::optional<InteractionOneShot> OneShot;
    /// It only brings a page of the journal, and is no new state.
    bool JournalPageOnly = false;
    std::optional<InteractionMicrophoneIndicators> MicrophoneIndicators;

    std::string_view Contradiction() const {
        if (MicrophoneIndicators && Scenario.Id != GameMode::Zive)
            return "has microphone indicators, which its scenario does not know";
        return Result && !PublicState.Finished ? "has the result of a game that goes on" : "";
    }
    RECORD(Version | Present() | Within(1, 1), GameInstanceId | Present() | Filled(), Sequence | Present() | AtLeast(1),
           Revision | Present() | AtLeast(0), Scenario | Present(), PublicState | Present(), Private, Event,
           Presentation, Result, PresentationSequence | UpTo(64), Journal, Notice, Inquiry, OneShot, JournalPageOnly,
           MicrophoneIndicators)
};

} // namespace Dravelin::NewScenariosClient
