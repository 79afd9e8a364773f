#include "guide/details/GuideDetailsView.h"

#include "guide/client/GuideNotices.h"
#include "ui/text/TextChunks.h"

namespace Dravelin::Guide {

QML_COMPONENT(GuideDetailsView)

void GuideDetailsView::Open(const GuideScenario& known) {
    if (loading && !showsRoles && known.Id == m_selected.Id)
        return;
    Empty();
    m_selected = known;
    Publish(scenario, known.Title.isEmpty() ? QVariantMap() : ToVariant(known).toMap());
    show(element());
    Forget(LoadGuide());
}

void GuideDetailsView::SelectRoleTab(bool show) {
    if (show == showsRoles || !hasGuide)
        return;
    m_load.End();
    Publish(showsRoles, show);
    Publish(problem, {});
    Publish(canRetry, false);
    if (show && m_rolePage == 0)
        Forget(LoadRoles(true));
}

void GuideDetailsView::LoadMore() {
    if (!loading && hasMore)
        Forget(LoadRoles(false));
}

void GuideDetailsView::Refresh() {
    Forget(showsRoles ? LoadRoles(true) : LoadGuide());
}

void GuideDetailsView::Retry() {
    Forget(showsRoles ? LoadRoles(m_rolePage == 0) : LoadGuide());
}

void GuideDetailsView::OnHidden() {
    hide(element());
    Empty();
}

Task<> GuideDetailsView::LoadGuide() {
    ClearRoles();
    Publish(hasGuide, false);
    Publish(text, {});
    const auto context = ReadContext();
    if (!context)
        co_return;
    const Scope load = m_load.Begin(context->Ended());
    Publish(loading, true);
    const auto end = load.AtEnd([this] { Publish(loading, false); });
    const auto guide = co_await load(context->Client.Scenario(m_selected.Id, load.Token()));
    if (guide.IsFailure())
        co_return Fail(guide.Error());

    m_selected = guide.Value();
    Publish(scenario, ToVariant(m_selected).toMap());
    const bool isBlank = m_selected.Guide.trimmed().isEmpty();
    Publish(text, isBlank ? QStringList("راهنمایی برای این سناریو ثبت نشده است.") : TextChunks(m_selected.Guide));
    Publish(hasGuide, true);
    emit Received(m_selected);
}

Task<> GuideDetailsView::LoadRoles(bool reset) {
    if (reset)
        ClearRoles();
    const auto context = ReadContext();
    if (!context)
        co_return;
    const Scope load = m_load.Begin(context->Ended());
    Publish(loading, true);
    const auto end = load.AtEnd([this] { Publish(loading, false); });
    const int number = m_rolePage + 1;
    const auto page = co_await load(context->Client.Roles(m_selected.Id, number, load.Token()));
    if (page.IsFailure())
        co_return Fail(page.Error());

    m_rolePage = number;
    for (const GuideRole& role : page.Value().Items)
        if (std::ranges::count(m_roles, role.Code, &GuideRole::Code) == 0)
            m_roles.append(role);
    Publish(hasMore, page.Value().More);
    DrawRoles();
}

std::optional<GuideContext> GuideDetailsView::ReadContext() {
    const auto context = GuideContext::ReadCurrent();
    Publish(problem, context ? QString() : GuideNotices::Unavailable);
    Publish(canRetry, false);
    return context;
}

void GuideDetailsView::Fail(const ApiError& error) {
    Publish(problem, GuideNotices::Of(error));
    Publish(canRetry, true);
}

void GuideDetailsView::DrawRoles() {
    const auto place = [](const GuideRole& role) {
        const int rank = role.Side == GuideSide::Deraz ? 0 : role.Side == GuideSide::Citizen ? 1 : 2;
        return std::tuple(rank, role.Order, role.Code);
    };
    QList<GuideRole> sorted = m_roles;
    std::ranges::sort(sorted, {}, place);

    QList<GuideRoleLine> lines;
    for (const GuideRole& role : std::as_const(sorted)) {
        const bool isFirst = lines.isEmpty() || lines.last().Side != role.Side;
        if (isFirst || lines.last().Roles.size() == LineLength)
            lines.append({int(lines.size()), role.Side, isFirst});
        lines.last().Roles.append(role);
    }
    m_lines.Set(lines);
}

void GuideDetailsView::ClearRoles() {
    m_rolePage = 0;
    m_roles.clear();
    m_lines.Set({});
    Publish(hasMore, false);
}

void GuideDetailsView::Empty() {
    m_load.End();
    m_selected = {};
    ClearRoles();
    Publish(scenario, {});
    Publish(text, {});
    Publish(showsRoles, false);
    Publish(hasGuide, false);
    Publish(loading, false);
    Publish(problem, {});
    Publish(canRetry, false);
}

} // namespace Dravelin::Guide
