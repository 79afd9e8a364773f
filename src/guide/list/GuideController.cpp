#include "guide/list/GuideController.h"

#include "guide/client/GuideNotices.h"
#include "guide/details/GuideDetailsView.h"
#include "net/NetworkManager.h"

namespace Dravelin::Guide {

QML_COMPONENT(GuideController)

void GuideController::OpenRoomGuide() {
    if (!NetworkManager::instance)
        return;
    Publish(isRoomEntry, true);
    show(element());
    if (details)
        details->Open({.Id = NetworkManager::instance->gameMode});
}

void GuideController::ChangeSort(int value) {
    if (value == sort)
        return;
    Publish(sort, value);
    m_pages.Refresh();
}

void GuideController::OpenScenario(int id) {
    if (const int row = m_scenarios.IndexOf(id); row >= 0 && details)
        details->Open(m_scenarios.Records()[row]);
}

void GuideController::CloseDetails() {
    if (details)
        hide(details->element());
    if (isRoomEntry)
        hide(element());
}

void GuideController::OnCreated() {
    if (details)
        connect(details, &GuideDetailsView::received, this, [this](const GuideScenario& scenario) {
            if (m_scenarios.IndexOf(scenario.Id) >= 0)
                m_scenarios.Put(scenario.ToSummary());
        });
}

void GuideController::OnShown() {
    if (isRoomEntry)
        ReadContext();
    else
        m_pages.Refresh();
}

void GuideController::OnHidden() {
    Empty();
    m_session.Stop();
    Publish(isRoomEntry, false);
}

Task<> GuideController::LoadList(PagedLoad::Part part) {
    if (part == PagedLoad::First)
        Empty();
    const auto context = ReadContext();
    if (!context)
        co_return m_pages.Tell(GuideNotices::Unavailable);
    const auto load = m_pages.Begin(part, context->Ended());
    const int number = m_pages.NextCursor().value_or(0) + 1;
    const auto page = co_await load(context->Client.Scenarios(GuideSort(sort), number, load.Token()));
    if (page.IsFailure())
        co_return m_pages.Fail(GuideNotices::Of(page.Error()));
    m_scenarios.Append(page.Value().Items);
    m_pages.Continue(page.Value().More ? std::optional(number) : std::nullopt);
}

std::optional<GuideContext> GuideController::ReadContext() {
    auto context = GuideContext::ReadCurrent();
    if (context)
        m_session.Watch(context->Session, [this] {
            Empty();
            m_pages.Tell(GuideNotices::AnotherAccount);
            CloseDetails();
        });
    return context;
}

void GuideController::Empty() {
    m_scenarios.Set({});
    m_pages.Clear();
}

} // namespace Dravelin::Guide
