#pragma once

#include "engine/scene/Component.h"

Q_MOC_INCLUDE("media/emoji/EmojiPickerController.h")

namespace Dravelin {

class EmojiPickerController;

/// The emoji panel of the lobby page or of the game page.
class EmoiPanel : public Component {
    Q_OBJECT
    /// For a panel without a picker: the lock marks by emoji id, each a child of its emoji's button.
    ELEMENTS(locks)
    REFERENCE(Dravelin::EmojiPickerController, deliveredPicker)

public:
    void loadEmojies();
    Q_INVOKABLE void SendEmoji(int id);

private:
    void UnlockBoughtEmoji();
};

} // namespace Dravelin
