#include "app/menu/home/MainPagePresenter.h"

#include "settings/GameState.h"
#include "shell/UIManager.h"

namespace Dravelin {

QML_COMPONENT(MainPagePresenter)

namespace {

void ShowSwitch(QQuickItem* button, QQuickItem* lock, bool enabled) {
    setInteractable(button, enabled);
    setShown(lock, !enabled);
}

} // namespace

void MainPagePresenter::OnCreated() {
    connect(UIManager::instance, &UIManager::mainTextsChanged, this, &MainPagePresenter::Bind);
}

void MainPagePresenter::Bind() {
    const auto& account = GameState::instance->CashUserData;
    if (!account)
        return;
    setRichText(txtMainDisplayName, account->DisplayName);
    setText(txtMainCup, QString::number(account->Cup));
    setText(txtMainGem, QString::number(account->Gem));
    setText(txtMainKey, QString::number(account->Key));

    const BaseInfo& info = GameState::instance->baseINFO;
    setText(txtPriceMatchmakerMozakere, QString("x%1").arg(info.KeyMatchmaker));
    setText(txtPriceViewGame, QString("x%1").arg(info.KeyViewGame));
    setText(txtPriceCustomRoom, QString("x%1").arg(info.KeyGame));
    ShowSwitch(btnMatchmaker, lockbtnMatchmaker, info.EnableMatchmaker);
    ShowSwitch(btnFriend, lockbtnFriend, info.EnableFriend);
    ShowSwitch(btnViewGame, lockbtnViewGame, info.EnableViewGame);
    ShowSwitch(btnMMTofangdar, lockMMTofangdar, info.EnableMMTofangdar);
    ShowSwitch(btnMMMozakere, lockMMMozakere, info.EnableMMMozakere);
    ShowSwitch(btnMMBazpors, lockMMBazpors, info.EnableMMBazpors);
    ShowSwitch(btnMMPedarkhande, lockMMPedarkhande, info.EnableMMPedarkhande);
    // A number below 0 only ends the series.
    Publish(hasMessages, std::ranges::any_of(info.messages, [](const auto& message) { return message.IDmsg >= 0; }));
}

} // namespace Dravelin
