#pragma once

#include "protocol/interaction/SeatRules.h"

namespace Dravelin::NewScenariosClient {

struct InteractionScenarioEvent {
    QString Kind;
    int Day = 0;
    QString Phase;
    std::optional<int> Actor;
    std::optional<int> Target;
    std::optional<int> Value;

    RECORD(Kind, Day, Phase, Actor, Target, Value)
};

struct InteractionPresentationMessage {
    QString Body;
    QString Header;
    /// 0 is the narrator's line on the board; anything else a popup.
    int Position = 0;
    /// 0 keeps it until the next.
    int DurationMs = 0;
    /// What the narrator says along with it.
    QStringList Voices;

    RECORD(Body, Header, Position, DurationMs | AtLeast(0), Voices | UpTo(128))
};

struct InteractionTimedPresentation {
    /// Counted from the arrival of the state.
    int StartsAtMs = 0;
    InteractionPresentationMessage Message;

    RECORD(StartsAtMs | AtLeast(0), Message | Present())
};

struct InteractionJournalEntry {
    qint64 Id = 0;
    int Day = 0;
    QString Phase;
    QString Category;
    QString Header;
    QString Body;
    bool Private = false;

    bool operator==(const InteractionJournalEntry&) const = default;
    RECORD(Id | Present() | AtLeast(1), Day | AtLeast(0), Phase | Present() | UpTo(128),
           Category | Present() | UpTo(32), Header | Present() | UpTo(512), Body | Present() | UpTo(8192), Private)
};

struct InteractionJournalPage {
    /// Whose journal it is.
    QString AudienceKey;
    QList<InteractionJournalEntry> Entries;
    /// Older entries have ids below it.
    std::optional<qint64> BeforeId;
    bool HasMore = false;

    std::string_view Contradiction() const { return HasMore && !BeforeId ? "does not say what comes before it" : ""; }
    RECORD(AudienceKey | Present() | Filled() | UpTo(128), Entries | UpTo(64) | Distinct(&InteractionJournalEntry::Id),
           BeforeId | AtLeast(1), HasMore)
};

struct InteractionNotice {
    qint64 Id = 0;
    QString Category;
    QString Header;
    QString Body;
    int DurationMs = 0;

    RECORD(Id | Present() | AtLeast(1), Category | Present() | UpTo(32), Header | Present() | UpTo(512),
           Body | Present() | UpTo(8192), DurationMs | Within(0, 60'000))
};

enum class InquiryKind { Counts, Roles };
constexpr std::array<std::string_view, 2> NamesOf(InquiryKind) {
    return {"counts", "roles"};
}

struct InteractionInquiry {
    qint64 Id = 0;
    InquiryKind Kind = InquiryKind::Counts;
    QString Header;
    QString Body;
    int DurationMs = 0;
    std::optional<QMap<QString, int>> Counts;

    std::string_view Contradiction() const {
        const auto isLong = [](const QString& label) { return label.size() > 32; };
        return Counts && std::ranges::any_of(Counts->keys(), isLong) ? "counts under too long a label" : "";
    }
    RECORD(Id | Present() | AtLeast(1), Kind | Present(), Header | Present() | UpTo(512), Body | Present() | UpTo(8192),
           DurationMs | Within(0, 1'800'000), Counts | UpTo(8) | Each(Within(0, 256)))
};

struct InteractionOneShot {
    qint64 Id = 0;
    int SoundEffect = 0;

    RECORD(Id | Present() | AtLeast(1), SoundEffect | Within(0, 0))
};

struct InteractionFinalRole {
    int Seat = 0;
    int RoleId = 0;
    QString Side;

    RECORD(Seat, RoleId, Side)
};

struct InteractionWork {
    int Actor = 0;
    QString Ability;
    int Target = 0;

    RECORD(Actor, Ability, Target)
};

/// How a game ended, with one page of what was done in it.
struct InteractionGameResult {
    /// "City", "Deraz" or "Independent".
    QString Winner;
    int WinnerId = 0;
    QList<int> Winners;
    QList<InteractionFinalRole> Roles;
    int PageIndex = 0;
    int PageCount = 0;
    QList<InteractionWork> Works;

    std::string_view Contradiction() const { return PageIndex < PageCount ? "" : "is a page beyond the last"; }
    RECORD(Winner, WinnerId, Winners | PlayerSeats, Roles | UpTo(16), PageIndex | AtLeast(0),
           PageCount | Present() | AtLeast(1), Works | UpTo(128))
};

} // namespace Dravelin::NewScenariosClient
