#pragma once

#include "engine/scene/Component.h"

namespace Dravelin {

/// Writes the account's name and balances, and the backend's prices and switches, on the main page whenever
/// UIManager::BindMainUIText asks for it.
class MainPagePresenter : public Component {
    Q_OBJECT
    ELEMENT(txtMainDisplayName)
    ELEMENT(txtMainCup)
    ELEMENT(txtMainGem)
    ELEMENT(txtMainKey)
    ELEMENT(txtPriceMatchmakerMozakere)
    ELEMENT(txtPriceViewGame)
    ELEMENT(txtPriceCustomRoom)
    ELEMENT(btnMatchmaker)
    ELEMENT(btnFriend)
    ELEMENT(btnViewGame)
    ELEMENT(lockbtnMatchmaker)
    ELEMENT(lockbtnFriend)
    ELEMENT(lockbtnViewGame)
    ELEMENT(btnMMTofangdar)
    ELEMENT(btnMMMozakere)
    ELEMENT(btnMMBazpors)
    ELEMENT(btnMMPedarkhande)
    ELEMENT(lockMMTofangdar)
    ELEMENT(lockMMMozakere)
    ELEMENT(lockMMBazpors)
    ELEMENT(lockMMPedarkhande)
    SHOWN_VALUE(bool, hasMessages, false)

protected:
    void OnCreated() override;

private:
    void Bind();
};

} // namespace Dravelin
