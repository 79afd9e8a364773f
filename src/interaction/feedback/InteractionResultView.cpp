#include "interaction/feedback/InteractionResultView.h"

#include "game/board/GamePlayManager.h"
#include "game/tools/results/GameResaultItem.h"
#include "game/tools/results/GameResualtManager.h"
#include "interaction/bridge/NewScenarioClientBridge.h"
#include "net/NetworkManager.h"
#include "scenarios/catalog/ScenarioCatalogState.h"
#include "shell/UIManager.h"

namespace Dravelin::NewScenariosClient {
namespace {

constexpr double PageTimeoutSeconds = 3;

QString RoleName(int scenario, int role) {
    const InteractionRoleDescriptor* known = ScenarioCatalogState::Combined().TryGetRole(scenario, role);
    return known ? known->Name : "بازیکن";
}

} // namespace

QML_COMPONENT(InteractionResultView)

void InteractionResultView::Apply(const InteractionProjection& projection) {
    if (!projection.PublicState.Finished || !projection.Result)
        return;
    if (projection.GameInstanceId != m_game)
        Clear();
    m_game = projection.GameInstanceId;
    m_scenario = projection.Scenario.Id;
    m_result = projection.Result;
    if (m_result->PageIndex < MostPages)
        m_pages[m_result->PageIndex] = m_result->Works;
    m_requests = 0;
    Refresh();
    m_nextRequest.Start(0, [this] { RequestMissingPage(); });
}

void InteractionResultView::Clear() {
    m_game = {};
    m_result.reset();
    m_pages.clear();
    m_nextRequest.Stop();
}

void InteractionResultView::RequestMissingPage() {
    int missing = 0;
    while (m_pages.contains(missing))
        ++missing;
    if (missing >= PageCount())
        return;
    if (++m_requests > MostRequests)
        return Refresh();
    NewScenarioClientBridge::RequestResultPage(missing);
    m_nextRequest.Start(PageTimeoutSeconds, [this] { RequestMissingPage(); });
}

void InteractionResultView::Refresh() {
    QQuickItem* page = UIManager::instance->panelResault;
    auto* results = componentOf<GameResualtManager>(page);
    if (!m_result || !results || !isShown(page))
        return;

    QMap<int, QList<InteractionWork>> works;
    for (const QList<InteractionWork>& held : std::as_const(m_pages))
        for (const InteractionWork& work : held)
            works[work.Actor] += work;
    QList<GameResualtManager::FillRow> rows;
    for (const InteractionFinalRole& role : std::as_const(m_result->Roles))
        if (const RoomUser* member = NetworkManager::instance->MemberAt(role.Seat))
            rows += [member = *member, scenario = m_scenario, role, works = works[role.Seat]](GameResaultItem& row) {
                const Award* award = GamePlayManager::instance->AwardOf(role.Seat);
                row.BindInteraction(member, scenario, role, award, works);
            };
    results->ShowRows(rows);
    const bool awaitsPages = m_pages.size() < PageCount() && m_requests <= MostRequests;
    results->ShowOutcome(m_result->Winner, Headline(), awaitsPages);
}

QString InteractionResultView::Headline() const {
    if (m_result->Winner == u"City")
        return "پیروزی شهروندان";
    if (m_result->Winner == u"Deraz")
        return "پیروزی تیم دراز";
    QStringList winners;
    if (m_result->Winner == u"Independent")
        for (const InteractionFinalRole& role : m_result->Roles)
            if (m_result->Winners.contains(role.Seat))
                winners += RoleName(m_scenario, role.RoleId);
    winners.removeDuplicates();
    return winners.isEmpty() ? "پایان بازی" : "پیروزی " + winners.join("، ");
}

} // namespace Dravelin::NewScenariosClient
