#include "table/emoji/EmoiPanel.h"

#include "media/emoji/EmojiPickerController.h"
#include "protocol/records/Customize.h"
#include "settings/GameState.h"

namespace Dravelin {

QML_COMPONENT(EmoiPanel)

void EmoiPanel::loadEmojies() {
    if (deliveredPicker)
        deliveredPicker->Refresh();
    else
        UnlockBoughtEmoji();
}

void EmoiPanel::UnlockBoughtEmoji() {
    constexpr int EmojiGroup = 3;
    if (!GameState::instance->CashUserData)
        return;
    const QString& text = GameState::instance->CashUserData->CustomizationModelStr;
    const auto model = ParseRecord<QList<CustomizeConfig>>(text);
    if (!model)
        return;

    for (int id = 0; id < locks.size(); ++id) {
        const bool bought = std::ranges::any_of(*model, [id](const CustomizeConfig& item) {
            return item.idGroup == EmojiGroup && item.idItem == id && item.isBuy;
        });
        setShown(locks[id], !bought);
        setInteractable(locks[id]->parentItem(), bought);
    }
}

void EmoiPanel::SendEmoji(int id) {
    if (deliveredPicker)
        deliveredPicker->Send(id);
    else
        EmojiPickerController::SendNetwork(id);
}

} // namespace Dravelin
