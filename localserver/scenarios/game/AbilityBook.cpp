#include "localserver/scenarios/game/AbilityBook.h"

#include "localserver/scenarios/book/ScenarioBook.h"
#include "scenarios/catalog/ScenarioPresentationNames.h"

namespace Dravelin::Local::AbilityBook {
namespace {

using namespace NewScenariosClient;

/// By Ability, from `GameMode::FirstNewer`.
constexpr const char* Names[][7] = {
    {"deraz-shot", "heal", "shadow", "appoint-boss", "detective", "revenge-shot", "day.vote"},
    {"deraz-shot", "heal", "shield", "lobby", "watch", "ranger-shot", "day.vote"},
    {"deraz-shot", "antidote", "armor", "bullet-order", "detective", "kapo-shot", "day.vote"},
    {"deraz-shot", "heal", "guard", "nato", "commissioner", "fire-gun", "day.vote"},
    {"deraz-shot", "heal-1", "counter-block", "recruit", "detective", "fire-gun", "day.vote"},
    {"slaughter", "heal", "unreachable", "conceal", "inspect", "gun-choice", "day.vote"},
    {"deraz-shot", "heal", "anti-silence", "sabotage", "detective", "gun-shot", "day.vote"},
    {"shot", "heal", "lawyer", "betrayal", "inquiry", "rebel", "exit-vote"},
    {"deraz-shot", "shield", "simorgh-feather", "feather-decision", "inquiry-blood", "bow-fire", "special-exit-vote"},
    {"deraz-shot", "heal", "protect", "select-card", "mark", "fire-gun", "day.vote"},
    {"deraz-shot", "heal", "evil-block", "choose-plan", "compare", "fire-gun", "day.vote"},
};
static_assert(std::size(Names) == GameMode::LastNewer - GameMode::FirstNewer + 1);

struct Form {
    OfferMode mode;
    OfferTrigger trigger;
    bool isConfirmed;
    int picture;
    const char* text;
};

constexpr const char* UseTonight = "امشب از این توانایی استفاده می‌کنید؟";

Form FormOf(Ability ability) {
    using enum OfferMode;
    using enum OfferTrigger;
    switch (ability) {
    case Ability::Shot: return {Player, Drop, false, 1, "روی بازیکنی رها کنید که باید از بازی بیرون برود."};
    case Ability::Rescue:
        return {Player, Drop, false, 9,
                "روی بازیکنی رها کنید که امشب نجات می‌یابد."};
    case Ability::Preparation: return {Action, Click, true, 10, UseTonight};
    case Ability::Choice: return {Choice, Click, false, 25, UseTonight};
    case Ability::Inquiry: return {Form, Click, true, 14, "درباره‌ی چه کسی می‌پرسید؟"};
    case Ability::DayShot:
        return {Player, Drop, true, 3,
                "روی بازیکنی رها کنید که به او شلیک می‌کنید."};
    case Ability::ExitVote: return {Player, Click, false, 26, ""};
    }
    return {};
}

constexpr int DayMark = 31;
constexpr int NightMark = 32;

} // namespace

InteractionOffer OfferOf(int scenarioId, Ability ability) {
    const QString name = Names[scenarioId - GameMode::FirstNewer][int(ability)];
    const bool isNamespaced = !name.startsWith(u"day.");
    const Form form = FormOf(ability);
    const bool isOfTheDay = ability == Ability::DayShot || ability == Ability::ExitVote;
    return {.AbilityId = isNamespaced ? ScenarioBook::Of(scenarioId).Key + '.' + name : name,
            .Header = ScenarioPresentationNames::AbilityName(scenarioId, name),
            .Text = form.text,
            .Trigger = form.trigger,
            .Confirmation = form.isConfirmed,
            .ImageLayers = {form.picture, isOfTheDay ? DayMark : NightMark},
            .Mode = form.mode,
            .Lifetime = ability == Ability::DayShot ? "day" : "window"};
}

} // namespace Dravelin::Local::AbilityBook
