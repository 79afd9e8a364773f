#include "app/menu/history/PanelGameHistoryBinder.h"

#include "app/menu/history/GameHistoryUIElement.h"
#include "results/votes/GameResultsBridge.h"
#include "scenarios/catalog/ScenarioCatalogState.h"
#include "services/legacy/MorvaneService.h"
#include "ui/Toast.h"

namespace Dravelin {

using NewScenariosClient::ScenarioCatalogState;

QML_COMPONENT(PanelGameHistoryBinder)

PanelGameHistoryBinder::PanelGameHistoryBinder()
    : PageLoader([](int userId, int lastGameId, Callback<bool, Page> completion) {
          MorvaneService::instance->GetUserArchivedGames(userId, lastGameId, std::move(completion));
      }) {}

void PanelGameHistoryBinder::OnCreated() {
    PagedRecords::OnCreated();
    // A newer game is told by its scenario's name.
    connect(&ScenarioCatalogState::Combined(), &ScenarioCatalogState::Changed, this,
            [this] { Listview()->RefreshShown(); });
}

void PanelGameHistoryBinder::OpenResults() {
    if (Results::GameResultsBridge::instance)
        Results::GameResultsBridge::instance->OpenHistory();
}

void PanelGameHistoryBinder::BindGameHistoryHistory() {
    Publish(playerName, CachedAccount().DisplayName);
    BeginRead(CachedAccount().ID);
    PageLoader(target, -1, Continuing([this](bool ok, const Page& games) {
                   if (!ok) {
                       Toast::Show("خطا در بارگذاری سابقه؛ دوباره تلاش کنید.");
                       return false;
                   }
                   drawConversation(games.value_or(QList<UserGameHistory>()));
                   if (Data().isEmpty())
                       Toast::Show("سابقه‌ای پیدا نشد.");
                   return true;
               }));
}

void PanelGameHistoryBinder::drawConversation(const QList<UserGameHistory>& values) {
    BeginRead(target >= 1 ? target : CachedAccount().ID);
    hasMore = loadNextPaging(values);
}

void PanelGameHistoryBinder::LoadNextPage() {
    PageLoader(target, LastKey(), Continuing([this](bool ok, const Page& games) {
                   if (ok)
                       hasMore = games && loadNextPaging(*games);
                   else
                       Toast::Show("دریافت ادامهٔ سابقه انجام نشد؛ دوباره تلاش کنید.");
                   return ok;
               }));
}

void PanelGameHistoryBinder::DrawRow(QQuickItem* row, int index) {
    componentOf<GameHistoryUIElement>(row)->Bind(Data()[index]);
}

} // namespace Dravelin
