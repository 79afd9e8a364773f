#include "social/profile/SelfProfileTitle.h"

#include "settings/GameState.h"
#include "ui/text/InteractionText.h"

namespace Dravelin::Social {

QML_COMPONENT(SelfProfileTitle)

QString TitleOf(const QString& giftName) {
    const QString title = InteractionText::Plain(giftName).trimmed();
    return title.isEmpty() ? "عادی" : title;
}

void SelfProfileTitle::OnShown() {
    const auto refresh = [this] {
        const auto& account = GameState::instance->CashUserData;
        Publish(value, account ? TitleOf(account->AdminGiftName) : QString());
    };
    connect(GameState::instance, &GameState::accountChanged, this, refresh);
    refresh();
}

void SelfProfileTitle::OnHidden() {
    disconnect(GameState::instance, nullptr, this, nullptr);
}

} // namespace Dravelin::Social
