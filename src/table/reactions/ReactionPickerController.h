#pragma once

#include "engine/scene/Component.h"

namespace Dravelin {

/// What a room's reaction sheet offers: the emoji, and the sticker packs, each on a tab of its own after theirs. All
/// can be looked at; only the stickers of an owned pack can be sent.
class ReactionPickerController : public Component {
    Q_OBJECT
    SHOWN_VALUE(QList<int>, emoji, {})
    SHOWN_VALUE(QList<int>, packs, {})
    SHOWN_VALUE(QList<int>, ownedPacks, {})
    /// A pack, or EmojiTab.
    SHOWN_VALUE(int, selectedPack, EmojiTab)
    /// The sticker that was last sent from this tab.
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
