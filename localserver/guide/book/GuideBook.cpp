#include "localserver/guide/book/GuideBook.h"

#include "localserver/guide/book/OwnGuide.h"
#include "localserver/guide/book/PlayersGuide.h"
#include "localserver/scenarios/book/ScenarioBook.h"
#include "protocol/rooms/ServerTables.h"
#include "ui/text/TextValues.h"

namespace Dravelin::Local {

using namespace Guide;

namespace {

using enum TopicLanguage;

constexpr std::array RoleNames{RoleNameNato, RoleNameMozakere, RoleNameBazpors, RoleNamePedarkhande,
                               RoleNameJack, RoleNameZudiac,   RoleFact,        RoleNameSherlook};
constexpr std::array RoleHelp{HelpNato, HelpMozakere, HelpBazpors, HelpPedarkhande,
                              HelpJack, HelpZudiac,   HelpFact,    HelpSherlook};

constexpr int FirstOfPlayers = 1001;

constexpr auto DayRules = R"(روز چگونه می‌گذرد
هر بازیکن به نوبت حرف می‌زند و می‌تواند یک چالش بدهد یا بگیرد. پس از دور نخست رأی‌گیری می‌شود. کسانی که رأی کافی بیاورند به دفاعیه می‌روند و شهر پس از شنیدن دفاع آن‌ها دوباره رأی می‌دهد.

شب چگونه می‌گذرد
نخست درازها بیدار می‌شوند و بی‌صدا هدفشان را برمی‌گزینند. سپس شهروندانی که توانایی دارند یکی‌یکی کار خود را می‌کنند. صبح گرداننده تنها می‌گوید چه کسی از بازی رفته است.

چه کسی می‌برد
شهر وقتی می‌برد که هیچ درازی نمانده باشد. درازها وقتی می‌برند که شمارشان به شمار شهروندان برسد. بازیکن مستقل راه خودش را دارد که در نقشش نوشته شده است.)";

/// Spreads numbers over a range, always in the same way.
qint64 Scatter(int id, int salt, int range) {
    return (qint64(id) * 7919 + salt * 104'729) % range;
}

void AddFigures(GuideBook::Chapter& chapter) {
    GuideScenario& scenario = chapter.scenario;
    const int fame = scenario.Official ? 12 : 1;
    scenario.Plays = fame * (40 + Scatter(scenario.Id, 1, 1900));
    scenario.Views = 3 * scenario.Plays + Scatter(scenario.Id, 2, 800);
    scenario.DerazWins = scenario.Plays * (35 + Scatter(scenario.Id, 3, 20)) / 100;
    scenario.IndependentWins = scenario.Plays * Scatter(scenario.Id, 4, 9) / 100;
    scenario.CityWins = scenario.Plays - scenario.DerazWins - scenario.IndependentWins;
    scenario.Score = scenario.Plays / 4 + Scatter(scenario.Id, 5, 500);
    chapter.scoreToday = Scatter(scenario.Id, 6, 100);
    chapter.scoreThisWeek = 3 * chapter.scoreToday + Scatter(scenario.Id, 7, 300);
}

GuideSide SideOf(const QString& newer) {
    return newer == "City" ? GuideSide::Citizen : newer == "Deraz" ? GuideSide::Deraz : GuideSide::Independent;
}

QList<GuideRole> ClassicRoles(int scenario) {
    const auto text = [](TopicLanguage topic, int role) {
        return TextValues::Strings(topic).value(role).Texts.value(0);
    };
    const std::pair<GuideSide, QList<int>> sides[] = {
        {GuideSide::Citizen, ServerTables::GetCityRoleId(scenario)},
        {GuideSide::Deraz, ServerTables::GetDerazRoleId(scenario)},
        {GuideSide::Independent, ServerTables::GetMostaghelRoleId(scenario)},
    };
    QList<GuideRole> roles;
    for (const auto& [side, ids] : sides)
        for (const int id : ids)
            roles.append({.Code = id,
                          .Side = side,
                          .Order = int(roles.size()),
                          .Name = text(RoleNames[scenario], id),
                          .Image = {.Preset = id},
                          .Guide = text(RoleHelp[scenario], id)});
    return roles;
}

QList<GuideRole> NewerRoles(int scenario) {
    QList<GuideRole> roles;
    for (const auto& role : *ScenarioBook::Of(scenario).Roles) {
        const QString guide = role.Id == 0 ? TextValues::Strings(HelpNato).first().Texts.first()
                                           : QString(OwnGuide::OfNewer(scenario).roles.at(role.Id - 1));
        roles.append({.Code = role.Id,
                      .Side = SideOf(role.Side),
                      .Order = int(roles.size()),
                      .Name = role.Name,
                      .Image = {.Preset = role.Id},
                      .Guide = guide});
    }
    return roles;
}

GuideBook::Chapter Own(int id) {
    const bool isClassic = GameMode::IsOlder(id);
    const OwnGuide::Entry& entry = isClassic ? OwnGuide::OfClassic(id) : OwnGuide::OfNewer(id);
    const GuideScenario scenario{.Id = id,
                                 .Approval = GuideScenario::FullApproval,
                                 .Official = true,
                                 .Title = ScenarioBook::Of(id).DisplayName,
                                 .Description = entry.summary,
                                 .Image = {.Preset = id},
                                 .Guide = QString("%1\n\n%2").arg(entry.guide, DayRules),
                                 .UpdatedAt = QString("2026-%1-01T08:00:00Z").arg(1 + id / 2, 2, 10, QChar('0'))};
    return {.scenario = scenario, .roles = isClassic ? ClassicRoles(id) : NewerRoles(id)};
}

GuideBook::Chapter OfPlayer(int number, const QString& pictures) {
    const Variation& variation = Variations()[number];
    const GuideImage image = variation.picture
                                 ? GuideImage{.Url = QString("%1delivered/%2.png").arg(pictures, variation.picture)}
                                 : GuideImage{.Preset = variation.from.first()};
    const QString changes = variation.changes;
    GuideBook::Chapter chapter{
        .scenario = {.Id = FirstOfPlayers + number,
                     .CreatorId = 910'000 + number,
                     .Approval = number % 3 == 0 ? GuideScenario::FullApproval : GuideScenario::TrialApproval,
                     .Title = variation.title,
                     .Creator = variation.creator,
                     .Description = variation.summary,
                     .Image = image,
                     .Guide = changes.isEmpty() ? QString() : QString("%1\n\n%2").arg(changes, DayRules),
                     .UpdatedAt = QString("2026-11-%1T19:30:00Z").arg(1 + number, 2, 10, QChar('0'))}};
    for (const int scenario : variation.from) {
        for (GuideRole role : NewerRoles(scenario)) {
            if (role.Code == 0 && !chapter.roles.isEmpty())
                continue;
            role.Image = {.Url =
                              QString("%1scenarios/modern-role/%2/%3.png").arg(pictures).arg(scenario).arg(role.Code)};
            role.Code = role.Order = int(chapter.roles.size());
            chapter.roles.append(role);
        }
    }
    return chapter;
}

} // namespace

QList<GuideBook::Chapter> GuideBook::Write(const QString& pictures) {
    QList<Chapter> chapters;
    for (int id = 0; id <= GameMode::LastNewer; ++id)
        chapters.append(Own(id));
    for (int number = 0; number < Variations().size(); ++number)
        chapters.append(OfPlayer(number, pictures));
    for (Chapter& chapter : chapters)
        AddFigures(chapter);
    return chapters;
}

} // namespace Dravelin::Local
