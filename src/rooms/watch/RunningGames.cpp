#include "rooms/watch/RunningGames.h"

#include "core/Log.h"
#include "net/NetworkManager.h"
#include "net/Notices.h"
#include "net/RoomPlayer.h"
#include "rooms/common/RoomRules.h"
#include "scenarios/catalog/ScenarioCatalogState.h"
#include "services/legacy/MorvaneService.h"
#include "settings/GameState.h"
#include "shell/UIManager.h"
#include "ui/Toast.h"

#include <list>

namespace Dravelin {

using NewScenariosClient::ScenarioCatalogState;

namespace {

std::optional<RoomDefenation> RoomOf(const RunnedGame& game) {
    try {
        // The backend puts one more character after the record.
        QString record = GameState::instance->encrypt.DecryptFromString(game.roomDefenation);
        record.chop(1);
        return RoomDefenation::Parse(record);
    } catch (const CipherError&) {
        return std::nullopt;
    }
}

QString ShortTime(const QDateTime& time) {
    // The neutral locale counts seconds even in its short form.
    const QLocale locale;
    return locale.toString(time.toLocalTime().time(), locale.timeFormat(QLocale::ShortFormat).remove(":ss"));
}

} // namespace

QML_COMPONENT(RunningGames)
QML_COMPONENT(RunnedGameItem)

void RunningGames::OnCreated() {
    m_rows.DrawRow = [this](const QQuickItem* row, int index) {
        componentOf<RunnedGameItem>(row)->BindUI(m_listed[index]);
    };
}

void RunningGames::ShowRunnedGamesPage() {
    const int price = GameState::instance->baseINFO.KeyViewGame;
    if (price > 0 && GameState::instance->CashUserData->Key < price)
        return Toast::Show("کلید کافی ندارید");
    MorvaneService::instance->GetRunnedGames([self = QPointer(this)](const auto& games) {
        if (self && games)
            self->Draw(*games);
    });
}

void RunningGames::Draw(const QList<RunnedGame>& games) {
    if (games.isEmpty()) {
        // The games that are still listed have ended.
        hide(element());
        return Toast::Show("اتاقی پیدا نشد!");
    }
    std::list<RunnedGame> ordered(games.begin(), games.end());
    if (RoomPlayer::IsStaff())
        ordered.sort(
            [](const auto& one, const auto& other) { return one.adminRequestCount > other.adminRequestCount; });
    m_listed = QList<RunnedGame>(ordered.begin(), ordered.end());
    m_rows.Resize(int(m_listed.size()));
    m_rows.RefreshShown();
    show(element());
}

void RunningGames::Watch(const RunnedGame& game) {
    if (!m_askedFor.expired())
        return;
    const auto asked = std::make_shared<const RunnedGame>(game);
    m_askedFor = asked;
    MorvaneService::instance->GetRoomIsActivated(game.guid, [self = QPointer(this), asked](bool isActive) {
        if (!isActive)
            Toast::Show("بازی به اتمام رسیده است!");
        else if (self)
            self->Enter(*asked);
    });
}

void RunningGames::Enter(const RunnedGame& game) {
    const std::optional<RoomDefenation> room = RoomOf(game);
    if (!room) {
        Log::Warning("Room", "A running game's definition cannot be read. Is \"client.cipher\" the backend's?");
        return Toast::Show(Notices::ConnectionError);
    }
    NetworkManager::instance->SetBaseUI(UIManager::instance->panelGame);
    NetworkManager::instance->WatchGame(room->ToDetails());
}

void RunnedGameItem::OnCreated() {
    connect(&ScenarioCatalogState::Combined(), &ScenarioCatalogState::Changed, this,
            &RunnedGameItem::RefreshScenarioName);
}

void RunnedGameItem::BindUI(const RunnedGame& item) {
    runnedGame = item;
    Publish(guid, item.guid);
    setText(txtRoomName, UIManager::RemoveTag(item.name));
    setText(txtDate, ShortTime(item.dateStart));
    setValue(imgSenario, "scenario", item.senario);
    RefreshScenarioName();
    setText(txtAdminRequestCount, QString::number(item.adminRequestCount));
    setShown(txtAdminRequestCount, RoomPlayer::IsStaff());
}

void RunnedGameItem::RefreshScenarioName() {
    setText(txtSenario, RoomRules::ScenarioName(runnedGame.senario));
}

} // namespace Dravelin
