#pragma once

#include "protocol/records/Games.h"
#include "services/lists/PagedList.h"

namespace Dravelin {

/// The player's finished games, in the backend's order. Paging ends at the first page that brings nothing new.
class PanelGameHistoryBinder : public PagedRecords<UserGameHistory, &UserGameHistory::Id> {
    Q_OBJECT
    SHOWN_VALUE(QString, playerName, {})

public:
    using Page = std::optional<QList<UserGameHistory>>;

    PanelGameHistoryBinder();

    /// Fetches the games of a user after a game's id; -1 asks for the newest.
    std::function<void(int userId, int lastGameId, Callback<bool, Page> completion)> PageLoader;

    Q_INVOKABLE void BindGameHistoryHistory();
    /// The scores and statistics of these games.
    Q_INVOKABLE void OpenResults();
    /// Shows a first page, of the signed-in account unless a read was begun for another.
    void drawConversation(const QList<UserGameHistory>& values);

protected:
    void OnCreated() override;
    void LoadNextPage() override;
    void DrawRow(QQuickItem* row, int index) override;
};

} // namespace Dravelin
