#include "localserver/guide/GuideService.h"

#include "core/Files.h"
#include "localserver/service/Services.h"

namespace Dravelin::Local {

using namespace Guide;

namespace {

constexpr int Accepted = 1;
constexpr int BadRequest = -1;
constexpr int NotFound = -4;

Response Answer(const Json& data) {
    return Response::FromJson({{"success", true}, {"code", Accepted}, {"data", data}});
}

Response Refusal(int code) {
    return Response::FromJson({{"success", false}, {"code", code}});
}

template <class T>
Response PageOf(const QList<T>& rows, const Request& request) {
    const int number = request.Number("page").value_or(0);
    if (number < 1 || request.Number("pageSize") != GuidePage<T>::Size)
        return Refusal(BadRequest);
    const qsizetype first = qsizetype(number - 1) * GuidePage<T>::Size;
    const GuidePage<T> page{.Number = number,
                            .Items = rows.mid(first, GuidePage<T>::Size),
                            .More = first + GuidePage<T>::Size < rows.size()};
    return Answer(ToJson(page));
}

/// What the scenarios are ordered by, highest first.
std::pair<qint64, QString> RankOf(const GuideBook::Chapter& chapter, GuideSort sort) {
    const GuideScenario& scenario = chapter.scenario;
    switch (sort) {
    case GuideSort::Newest: return {0, scenario.UpdatedAt};
    case GuideSort::HotOverall: return {scenario.Plays + scenario.Views, {}};
    case GuideSort::TrendOverall: return {scenario.Score, {}};
    case GuideSort::TrendDaily: return {chapter.scoreToday, {}};
    case GuideSort::TrendWeekly: return {chapter.scoreThisWeek, {}};
    case GuideSort::MostDerazWins: return {scenario.DerazWins, {}};
    case GuideSort::MostCitizensWins: return {scenario.CityWins, {}};
    case GuideSort::MostIndependentWins: return {scenario.IndependentWins, {}};
    }
    return {};
}

/// Only a picture of the art: the address comes from outside.
Response Picture(const QString& name) {
    static const QRegularExpression allowed("^(delivered|scenarios)(/[a-z-]+)+(/[0-9]+)+\\.png$");
    const auto content = allowed.match(name).hasMatch() ? ReadFile(ArtFolder() + '/' + name) : std::nullopt;
    return content ? Response::Bytes(*content, "image/png") : Response::Status(404);
}

} // namespace

GuideService::GuideService(Services& services) : chapters(GuideBook::Write(services.Https().BaseUrl() + PicturesPath)) {
    services.Serve("GET", "Senarios/GetScenarios", [this](const Request& request) { return Scenarios(request); });
    services.Serve("GET", "Senarios/GetScenario", [this](const Request& request) {
        const GuideBook::Chapter* chapter = Asked(request);
        if (!chapter)
            return Refusal(NotFound);
        Json answer = ToJson(chapter->scenario);
        answer["scenarioGuide"] = chapter->scenario.Guide;
        answer["updatedAt"] = chapter->scenario.UpdatedAt;
        return Answer(answer);
    });
    services.Serve("GET", "Senarios/GetScenarioRoles", [this](const Request& request) {
        const GuideBook::Chapter* chapter = Asked(request);
        return chapter ? PageOf(chapter->roles, request) : Refusal(NotFound);
    });
    services.Serve("GET", "Senarios/GetScenarioRoleGuide", [this](const Request& request) {
        const GuideBook::Chapter* chapter = Asked(request);
        const QList<GuideRole> roles = chapter ? chapter->roles : QList<GuideRole>();
        const auto role = std::ranges::find(roles, request.Number("roleCode"), &GuideRole::Code);
        if (role == roles.end())
            return Refusal(NotFound);
        Json answer = ToJson(*role);
        answer["scenarioId"] = chapter->scenario.Id;
        answer["roleGuide"] = role->Guide;
        return Answer(answer);
    });
    services.Https().Route("GET", QString(PicturesPath) + "{name...}",
                           [](const Request& request) { return Picture(request.Value("name")); });
}

Response GuideService::Scenarios(const Request& request) const {
    constexpr auto names = NamesOf(GuideSort());
    const auto name = std::ranges::find(names, request.Value("sortMode").toStdString());
    if (name == names.end())
        return Refusal(BadRequest);
    QList<GuideBook::Chapter> sorted = chapters;
    std::ranges::sort(sorted, std::greater(), [sort = GuideSort(name - names.begin())](const auto& chapter) {
        return std::pair(RankOf(chapter, sort), chapter.scenario.Id);
    });
    QList<GuideScenario> rows;
    for (const GuideBook::Chapter& chapter : std::as_const(sorted))
        rows.append(chapter.scenario);
    return PageOf(rows, request);
}

const GuideBook::Chapter* GuideService::Asked(const Request& request) const {
    const auto found = std::ranges::find(chapters, request.Number("scenarioId"),
                                         [](const GuideBook::Chapter& chapter) { return chapter.scenario.Id; });
    return found == chapters.end() ? nullptr : &*found;
}

} // namespace Dravelin::Local
