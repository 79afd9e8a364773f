#include "game/tools/results/GameResualtManager.h"

#include "game/board/GamePlayManager.h"
#include "game/board/GameSession.h"
#include "game/tools/results/GameResaultItem.h"
#include "net/NetworkManager.h"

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
    destroyChildren(parentInstantiate);
    for (const RoomUser& member : std::as_const(NetworkManager::instance->users)) {
        const auto award = std::ranges::find(board.awards, member.IdInRoom, &Award::roomIdNumber);
        if (auto* row = componentOf<GameResaultItem>(instantiate(templateResault, parentInstantiate)))
            row->Bind(member, award == board.awards.end() ? nullptr : &*award, board.WorksList.value(member.IdInRoom));
    }
    ShowBanner(BannerOf(board.WinnerID));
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
