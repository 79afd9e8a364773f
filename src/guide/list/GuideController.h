#pragma once

#include "account/SessionEndWatch.h"
#include "core/Scope.h"
#include "guide/client/GuideContext.h"
#include "ui/lists/RecordRows.h"

Q_MOC_INCLUDE("guide/details/GuideDetailsView.h")

namespace Dravelin::Guide {

class GuideDetailsView;

/// The guide's window: the list of scenarios, and what opens over it. From a room it opens with the guide of the room's
/// scenario alone.
class GuideController : public Component {
    Q_OBJECT
    Q_PROPERTY(QAbstractItemModel* scenarios READ Scenarios CONSTANT)
    REFERENCE(Dravelin::Guide::GuideDetailsView, details)

    /// A `GuideSort`. It outlives the window's closing.
    SHOWN_VALUE(int, sort, 0)
    SHOWN_VALUE(bool, loading, false)
    SHOWN_VALUE(bool, hasMore, false)
    /// Why the last load has brought nothing.
    SHOWN_VALUE(QString, problem, {})
    SHOWN_VALUE(bool, canRetry, false)
    SHOWN_VALUE(bool, isRoomEntry, false)

public:
    QAbstractItemModel* Scenarios() { return &m_scenarios; }

    Q_INVOKABLE void OpenRoomGuide();
    Q_INVOKABLE void ChangeSort(int value);
    Q_INVOKABLE void LoadMore();
    /// Begins the list anew.
    Q_INVOKABLE void Refresh() { Forget(LoadList(true)); }
    /// Asks again for the page that has failed.
    Q_INVOKABLE void Retry() { Forget(LoadList(m_page == 0)); }
    Q_INVOKABLE void OpenScenario(int id);
    /// Closes the whole window when there is nothing below.
    Q_INVOKABLE void CloseDetails();

protected:
    void OnCreated() override;
    void OnShown() override;
    void OnHidden() override;

private:
    Task<> LoadList(bool reset);
    /// From then on it hears of the session's end.
    std::optional<GuideContext> ReadContext();
    void Empty();

    RecordRows<GuideScenario, &GuideScenario::Id> m_scenarios;
    LoadScope m_load{this};
    SessionEndWatch m_session;
    /// The last one shown; 0 before the first.
    int m_page = 0;
};

} // namespace Dravelin::Guide
