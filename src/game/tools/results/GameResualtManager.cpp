#include "game/tools/results/GameResualtManager.h"

#include "game/board/GamePlayManager.h"
#include "game/board/GameSession.h"
#include "game/tools/results/GameResaultItem.h"
#include "net/NetworkManager.h"
#include "ui/lists/Rows.h"

namespace Dravelin {

QML_COMPONENT(GameResualtManager)

void GameResualtManager::OnCreated() {
    if (GameSession::instance)
        connect(GameSession::instance, &GameSession::resultsShown, this, &GameResualtManager::Bind);
}

void GameResualtManager::Bind() {
    if (NetworkManager::instance->neighbours.scenarios->NewProtocolRoom())
        return;
    Publish(headline, {});
    Publish(awaitsWorks, false);
    const GamePlayManager& board = *GamePlayManager::instance;
    QList<FillRow> rows;
    for (const RoomUser& member : std::as_const(NetworkManager::instance->users))
        rows += [&board, member](GameResaultItem& row) {
            row.Bind(member, board.AwardOf(member.IdInRoom), board.WorksList.value(member.IdInRoom));
        };
    ShowRows(rows);
    ShowBanner(BannerOf(board.WinnerID));
}

void GameResualtManager::ShowRows(const QList<FillRow>& fills) {
    m_making.Stop();
    while (m_rows.size() > fills.size())
        if (const auto row = m_rows.takeLast())
            destroy(row->element());
    for (qsizetype row = 0; row < m_rows.size(); ++row)
        fills[row](*m_rows[row]);
    m_making = StartRoutine(MakeRows(fills));
}

Routine GameResualtManager::MakeRows(QList<FillRow> fills) {
    while (m_rows.size() < fills.size()) {
        m_rows.append(&AddRow<GameResaultItem>(templateResault, parentInstantiate));
        fills[m_rows.size() - 1](*m_rows.last());
        co_await NextFrame();
    }
}

void GameResualtManager::ShowOutcome(const QString& winner, const QString& text, bool awaitsMore) {
    Publish(headline, text);
    Publish(awaitsWorks, awaitsMore);
    ShowBanner(winner == u"City" ? bannerShahrvand : winner == u"Deraz" ? bannerDeraz : bannerOther);
}

void GameResualtManager::ShowBanner(const QQuickItem* shown) {
    for (QQuickItem* banner : {bannerDeraz, bannerShahrvand, bannerJack, bannerZudiac, bannerSherlook, bannerOther})
        setShown(banner, banner == shown);
}

QQuickItem* GameResualtManager::BannerOf(int winnerId) const {
    switch (winnerId) {
    case 0: return bannerShahrvand;
    case 1: return bannerDeraz;
    case 2: return bannerJack;
    case 4: return bannerSherlook;
    default: return bannerZudiac;
    }
}

void GameResualtManager::CloseWindow() {
    NetworkManager::instance->ShutDownNetworkManager(true, false);
}

} // namespace Dravelin
