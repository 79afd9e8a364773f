#pragma once

#include "engine/scene/Component.h"

namespace Dravelin {

/// The sticker packs of a room's reaction sheet, each on a tab after that of the emoji. All can be looked at; only the
/// stickers of an owned pack can be sent.
class ReactionPickerController : public Component {
    Q_OBJECT
    SHOWN_VALUE(QList<int>, packs, {})
    SHOWN_VALUE(QList<int>, ownedPacks, {})
    /// A pack, or EmojiTab.
    SHOWN_VALUE(int, selectedPack, EmojiTab)
    /// The last one sent from this tab.
    SHOWN_VALUE(QString, selectedSticker, {})

public:
    static constexpr int EmojiTab = 0;

    Q_INVOKABLE void Refresh();
    Q_INVOKABLE void SelectPack(int pack);
    /// Sends a sticker of the selected pack, unless another is on its way. The sheet closes once the room has it.
    Q_INVOKABLE void Choose(const QString& key);

protected:
    void OnShown() override { Refresh(); }
};

} // namespace Dravelin
