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
    Refresh();
}

void GuideController::LoadMore() {
    if (!loading && hasMore)
        Forget(LoadList(false));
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
        connect(details, &GuideDetailsView::Received, this, [this](const GuideScenario& scenario) {
            if (m_scenarios.IndexOf(scenario.Id) >= 0)
                m_scenarios.Put(scenario.ToSummary());
        });
}

void GuideController::OnShown() {
    if (isRoomEntry)
        ReadContext();
    else
        Refresh();
}

void GuideController::OnHidden() {
    Empty();
    m_session.Stop();
    Publish(isRoomEntry, false);
}

Task<> GuideController::LoadList(bool reset) {
    if (reset)
        Empty();
    const auto context = ReadContext();
    if (!context) {
        Publish(problem, GuideNotices::Unavailable);
        co_return;
    }

    const Scope load = m_load.Begin(context->Ended());
    Publish(problem, {});
    Publish(canRetry, false);
    Publish(loading, true);
    const auto end = load.AtEnd([this] { Publish(loading, false); });
    const int number = m_page + 1;
    const auto page = co_await load(context->Client.Scenarios(GuideSort(sort), number, load.Token()));
    if (page.IsFailure()) {
        Publish(problem, GuideNotices::Of(page.Error()));
        Publish(canRetry, true);
        co_return;
    }
    m_page = number;
    m_scenarios.Append(page.Value().Items);
    Publish(hasMore, page.Value().More);
}

std::optional<GuideContext> GuideController::ReadContext() {
    auto context = GuideContext::ReadCurrent();
    if (context)
        m_session.Watch(context->Session, [this] {
            Empty();
            Publish(problem, GuideNotices::AnotherAccount);
            CloseDetails();
        });
    return context;
}

void GuideController::Empty() {
    m_load.End();
    m_page = 0;
    m_scenarios.Set({});
    Publish(loading, false);
    Publish(hasMore, false);
    Publish(canRetry, false);
    Publish(problem, {});
}

} // namespace Dravelin::Guide
