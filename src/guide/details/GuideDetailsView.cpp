#include "guide/details/GuideDetailsView.h"

#include "guide/client/GuideNotices.h"
#include "ui/text/InteractionText.h"
#include "ui/text/TextChunks.h"

namespace Dravelin::Guide {
namespace {

QVariantMap Shown(GuideScenario scenario) {
    scenario.Description = InteractionText::FromRight(scenario.Description);
    return ToVariant(scenario).toMap();
}

} // namespace

QML_COMPONENT(GuideDetailsView)

void GuideDetailsView::Open(const GuideScenario& known) {
    if (m_pages.IsLoading() && !showsRoles && known.Id == m_selected.Id)
        return;
    Empty();
    m_selected = known;
    Publish(scenario, known.Title.isEmpty() ? QVariantMap() : Shown(known));
    show(element());
    Forget(LoadGuide());
}

void GuideDetailsView::SelectRoleTab(bool show) {
    if (show == showsRoles || !hasGuide)
        return;
    m_pages.End();
    m_pages.Tell({});
    Publish(showsRoles, show);
    if (show && m_roles.isEmpty())
        m_pages.Refresh();
}

void GuideDetailsView::OnHidden() {
    hide(element());
    Empty();
}

Task<> GuideDetailsView::LoadGuide() {
    ClearRoles();
    Publish(hasGuide, false);
    Publish(text, {});
    const auto context = GuideContext::ReadCurrent();
    if (!context)
        co_return m_pages.Tell(GuideNotices::Unavailable);
    const auto load = m_pages.Begin(PagedLoad::First, context->Ended());
    const auto guide = co_await load(context->Client.Scenario(m_selected.Id, load.Token()));
    if (guide.IsFailure())
        co_return m_pages.Fail(GuideNotices::Of(guide.Error()));

    m_selected = guide.Value();
    Publish(scenario, Shown(m_selected));
    const bool isBlank = m_selected.Guide.trimmed().isEmpty();
    Publish(text, isBlank ? QStringList("راهنمایی برای این سناریو ثبت نشده است.") : TextChunks(m_selected.Guide));
    Publish(hasGuide, true);
    emit received(m_selected);
}

Task<> GuideDetailsView::LoadRoles(PagedLoad::Part part) {
    if (part == PagedLoad::First)
        ClearRoles();
    const auto context = GuideContext::ReadCurrent();
    if (!context)
        co_return m_pages.Tell(GuideNotices::Unavailable);
    const auto load = m_pages.Begin(part, context->Ended());
    const int number = m_pages.NextCursor().value_or(0) + 1;
    const auto page = co_await load(context->Client.Roles(m_selected.Id, number, load.Token()));
    if (page.IsFailure())
        co_return m_pages.Fail(GuideNotices::Of(page.Error()));

    for (const GuideRole& role : page.Value().Items)
        if (std::ranges::count(m_roles, role.Code, &GuideRole::Code) == 0)
            m_roles.append(role);
    m_pages.Continue(page.Value().More ? std::optional(number) : std::nullopt);
    DrawRoles();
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
    m_roles.clear();
    m_lines.Set({});
}

void GuideDetailsView::Empty() {
    m_pages.Clear();
    m_selected = {};
    ClearRoles();
    Publish(scenario, {});
    Publish(text, {});
    Publish(showsRoles, false);
    Publish(hasGuide, false);
}

} // namespace Dravelin::Guide
