#pragma once

#include "protocol/interaction/SeatRules.h"

#include <QUuid>

namespace Dravelin::NewScenariosClient {

/// What a reply to an offer carries: nothing, a seat, one of the options, or what the fields ask for.
enum class OfferMode { Action, Player, Choice, Form };
constexpr std::array<std::string_view, 4> NamesOf(OfferMode) {
    return {"action", "player", "choice", "form"};
}

enum class OfferTrigger { Click, Drop };
constexpr std::array<std::string_view, 2> NamesOf(OfferTrigger) {
    return {"click", "drop"};
}

enum class OfferLayout { Horizontal, Vertical };
constexpr std::array<std::string_view, 2> NamesOf(OfferLayout) {
    return {"horizontal", "vertical"};
}

/// The member of a reply that a field fills.
enum class FieldId { Target, Origin, Choice };
constexpr std::array<std::string_view, 3> NamesOf(FieldId) {
    return {"Target", "Origin", "Choice"};
}

enum class FieldKind { Player, Choice };
constexpr std::array<std::string_view, 2> NamesOf(FieldKind) {
    return {"player", "choice"};
}

struct InteractionOption {
    QString Id;
    QString Text;
    std::optional<int> ImageId;

    RECORD(Id | Present() | Filled() | UpTo(64), Text, ImageId)
};

inline bool HasOption(const QList<InteractionOption>& options, const QString& id) {
    return std::ranges::find(options, id, &InteractionOption::Id) != options.end();
}

struct InteractionField {
    FieldId Id = FieldId::Target;
    FieldKind Kind = FieldKind::Player;
    QString Label;
    bool Required = false;
    QList<int> AllowedTargets;
    QList<InteractionOption> Options;
    /// The seat chosen here must not be the one chosen there.
    std::optional<FieldId> DifferentFromField;

    std::string_view Contradiction() const {
        return (Kind == FieldKind::Choice) == (Id == FieldId::Choice) ? "" : "is of the wrong kind";
    }
    RECORD(Id | Present(), Kind | Present(), Label, Required, AllowedTargets | PlayerSeats,
           Options | UpTo(128) | Distinct(&InteractionOption::Id), DifferentFromField)
};

/// One decision that the server asks of a player.
struct InteractionOffer {
    QString Id;
    qint64 Revision = 0;
    qint64 WindowId = 0;
    QString AbilityId;
    QString Header;
    QString Text;
    OfferTrigger Trigger = OfferTrigger::Click;
    bool Confirmation = false;
    OfferLayout Layout = OfferLayout::Horizontal;
    /// Pictures that lie on top of each other.
    QList<int> ImageLayers;
    OfferMode Mode = OfferMode::Action;
    int MinimumSelections = 0;
    int MaximumSelections = 0;
    QList<InteractionOption> Options;
    QList<int> AllowedTargets;
    int RemainingUses = 0;
    /// Both count from the arrival of the state, and stand still while the game is paused.
    int SelectionRemainingMs = 0;
    int CollectionRemainingMs = 0;
    /// At most one for each FieldId.
    QList<InteractionField> FormFields;
    /// What begins with "day" stands among the abilities of the day.
    QString Lifetime = QStringLiteral("window");

    std::string_view Contradiction() const {
        if (MinimumSelections > MaximumSelections)
            return "asks for more selections than it allows";
        for (const InteractionField& field : FormFields)
            if (field.DifferentFromField && (field.DifferentFromField == field.Id || !Find(*field.DifferentFromField)))
                return "has a field that depends on no other";
        return {};
    }
    /// With another revision, or in another window, an offer asks for a new decision.
    using DecisionKey = std::tuple<QString, qint64, qint64>;
    DecisionKey Key() const { return {Id, Revision, WindowId}; }

    const InteractionField* Find(FieldId id) const {
        const auto field = std::ranges::find(FormFields, id, &InteractionField::Id);
        return field != FormFields.end() ? &*field : nullptr;
    }

    static void Fields(auto& self, auto&& field) {
        field("Id", self.Id | Present() | Filled() | UpTo(128));
        field("Revision", self.Revision | Present() | AtLeast(1));
        field("WindowId", self.WindowId | Present() | AtLeast(1));
        field("AbilityId", self.AbilityId | Present() | Filled() | UpTo(128));
        field("Header", self.Header);
        field("Text", self.Text);
        field("Trigger", self.Trigger | Present());
        field("Confirmation", self.Confirmation);
        field("Layout", self.Layout | Present());
        field("ImageLayers", self.ImageLayers | UpTo(8) | Each(AtLeast(0)));
        field("Mode", self.Mode | Present());
        field("MinimumSelections", self.MinimumSelections | AtLeast(0));
        field("MaximumSelections", self.MaximumSelections | Within(0, 1));
        field("Options", self.Options | UpTo(128) | Distinct(&InteractionOption::Id));
        field("AllowedTargets", self.AllowedTargets | PlayerSeats);
        field("RemainingUses", self.RemainingUses | AtLeast(0));
        field("SelectionRemainingMs", self.SelectionRemainingMs | AtLeast(0));
        field("CollectionRemainingMs", self.CollectionRemainingMs | AtLeast(0));
        field("Fields", self.FormFields | UpTo(3) | Distinct(&InteractionField::Id));
        field("Lifetime", self.Lifetime);
    }
};

/// The answer to an offer, a moderator's command, or the request for a page of the result or the journal.
struct InteractionReply {
    int Version = 1;
    QUuid GameInstanceId;
    /// Its receipt names it. The same reply sent again has the same one, and acts once.
    QUuid CommandId;
    QString OfferId;
    qint64 OfferRevision = 1;
    qint64 WindowId = 1;
    std::optional<int> Target;
    std::optional<int> Origin;
    std::optional<QString> Choice;

    RECORD(Version | Present() | Within(1, 1), GameInstanceId | Present() | Filled(), CommandId | Present() | Filled(),
           OfferId | Present() | Filled() | UpTo(128), OfferRevision | Present() | AtLeast(1),
           WindowId | Present() | AtLeast(1), Target | PlayerSeat, Origin | PlayerSeat, Choice | UpTo(64))
};

struct InteractionReceipt {
    QUuid CommandId;
    bool Accepted = false;
    /// Why the reply was refused.
    QString Code;

    RECORD(CommandId | Present() | Filled(), Accepted | Present(), Code | Present() | Filled() | UpTo(128))
};

} // namespace Dravelin::NewScenariosClient
