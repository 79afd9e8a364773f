#pragma once

#include "account/SessionEndWatch.h"
#include "core/Scope.h"
#include "guide/client/GuideClient.h"
#include "ui/lists/PagedLoad.h"
#include "ui/lists/RecordRows.h"

Q_MOC_INCLUDE("guide/details/GuideDetailsView.h")

namespace Dravelin::Guide {

class GuideDetailsView;

/// The guide's window: the list of scenarios, and what opens over it. From a room it opens with the guide of the room's
/// scenario alone.
class GuideController : public Component {
    Q_OBJECT
    Q_PROPERTY(QAbstractItemModel* scenarios READ Scenarios CONSTANT)
    Q_PROPERTY(Dravelin::PagedLoad* pages READ Pages CONSTANT)
    REFERENCE(Dravelin::Guide::GuideDetailsView, details)

    /// A `GuideSort`. It outlives the window's closing.
    SHOWN_VALUE(int, sort, 0)
    SHOWN_VALUE(bool, isRoomEntry, false)

public:
    QAbstractItemModel* Scenarios() { return &m_scenarios; }
    PagedLoad* Pages() { return &m_pages; }

    Q_INVOKABLE void OpenRoomGuide();
    Q_INVOKABLE void ChangeSort(int value);
    Q_INVOKABLE void OpenScenario(int id);
    /// Closes the whole window when there is nothing below.
    Q_INVOKABLE void CloseDetails();

protected:
    void OnCreated() override;
    void OnShown() override;
    void OnHidden() override;

private:
    Task<> LoadList(PagedLoad::Part part);
    /// From then on it hears of the session's end.
    std::optional<GuideContext> ReadContext();
    void Empty();

    RecordRows<GuideScenario, &GuideScenario::Id> m_scenarios;
    /// A cursor is the number of the last page.
    PagesAfter<int> m_pages{this, [this](auto part) { return LoadList(part); }};
    SessionEndWatch m_session;
};

} // namespace Dravelin::Guide
