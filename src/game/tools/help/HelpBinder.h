#pragma once

#include "engine/scene/Component.h"
#include "game/tools/help/HelpInRoleGame.h"
#include "protocol/rooms/GameKinds.h"

Q_MOC_INCLUDE("media/roles/PublicRoleImageBinding.h")

namespace Dravelin {

class PublicRoleImageBinding;

/// The role help: a card for each role of a scenario, by side, and the detail view that a card opens. The
/// lobby and the board each hold one; it closes with the page it stands on.
class HelpBinder : public Component {
    Q_OBJECT
    ELEMENT(txtSenarioName)
    TEMPLATE(templateHelp)
    ELEMENT(rootDeraz)
    ELEMENT(rootCity)
    ELEMENT(rootMostaghel)
    ELEMENT(panelRoleDetail)
    ELEMENT(txtBinderRoleName)
    ELEMENT(txtBinderRoleDetail)
    REFERENCE(Dravelin::PublicRoleImageBinding, deliveredRoleDetail)

public:
    int senarioIndex = GameMode::Mozakere;
    /// Opened from the lobby, so the masks tell of the coming game.
    bool lobbyMode = false;
    HelpInRoleGame helpInRoleGame;

    Q_INVOKABLE void SetSenarioByNetworkManager();
    Q_INVOKABLE void SetSenarioByNetworkManagerLobby();
    Q_INVOKABLE void SetSenario(int mode);

    /// The roles are those that the server has told of.
    bool ShowsNewer() const { return m_isNewer; }
    QString RoleName(int role) const;
    void ShowRoleDetail(int role);
    Q_INVOKABLE void ClearRoleDetailImage();

protected:
    void OnCreated() override;
    void OnShown() override;
    void OnHidden() override;

private:
    /// Role ids under the columns of their sides.
    using Columns = QList<std::pair<QQuickItem*, QList<int>>>;

    Columns Roles() const;
    void Draw();
    void Refresh();
    void Clear();

    bool m_isNewer = false;
    Columns m_drawn;
};

} // namespace Dravelin
