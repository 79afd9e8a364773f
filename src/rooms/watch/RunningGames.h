#pragma once

#include "engine/scene/Component.h"
#include "protocol/records/Games.h"

namespace Dravelin {

/// The controller of the page of games that can be watched.
class RunningGames : public Component {
    Q_OBJECT
    SCENE_INSTANCE(RunningGames, instance)
    ELEMENT(rootRunnedGame)
    TEMPLATE(templateRunnedGame)

public:
    /// Shows the page once there is something to list.
    Q_INVOKABLE void ShowRunnedGamesPage();
    void ClearRunnedGamesPage() { destroyChildren(rootRunnedGame); }
    /// Connects into the game if it still runs. Nothing happens while an earlier request is on its way.
    void Watch(const RunnedGame& game);

protected:
    void OnHidden() override { ClearRunnedGamesPage(); }

private:
    void Draw(const QList<RunnedGame>& games);
    void Enter(const RunnedGame& game);

    /// Held by the request's callback, so it expires however the request ends.
    std::weak_ptr<const RunnedGame> m_askedFor;
};

/// One row of that page.
class RunnedGameItem : public Component {
    Q_OBJECT
    ELEMENT(txtRoomName)
    ELEMENT(txtDate)
    ELEMENT(txtSenario)
    ELEMENT(imgSenario)
    ELEMENT(txtAdminRequestCount)

public:
    RunnedGame runnedGame;

    void BindUI(const RunnedGame& item);
    Q_INVOKABLE void Watch() { RunningGames::instance->Watch(runnedGame); }

protected:
    void OnCreated() override;

private:
    void RefreshScenarioName();
};

} // namespace Dravelin
