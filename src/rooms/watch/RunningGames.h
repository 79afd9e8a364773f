#pragma once

#include "engine/scene/Component.h"
#include "protocol/records/Games.h"
#include "ui/lists/VirtualRows.h"

namespace Dravelin {

/// The controller of the page of games that can be watched.
class RunningGames : public Component {
    Q_OBJECT
    Q_PROPERTY(Dravelin::VirtualRows* rows READ Rows CONSTANT)
    SCENE_INSTANCE(RunningGames, instance)

public:
    VirtualRows* Rows() { return &m_rows; }

    /// Shows the page once there is something to list.
    Q_INVOKABLE void ShowRunnedGamesPage();
    void ClearRunnedGamesPage() { m_rows.Reset(0); }
    /// Connects into the game if it still runs. Nothing happens while an earlier request is on its way.
    void Watch(const RunnedGame& game);

protected:
    void OnCreated() override;
    void OnHidden() override { ClearRunnedGamesPage(); }

private:
    void Draw(const QList<RunnedGame>& games);
    void Enter(const RunnedGame& game);

    VirtualRows m_rows;
    /// The games of the rows.
    QList<RunnedGame> m_listed;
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
    SHOWN_VALUE(QString, guid, {})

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
