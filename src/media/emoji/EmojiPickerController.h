#pragma once

#include "account/SessionEndWatch.h"
#include "media/appearance/SelfProfileAppearanceContext.h"
#include "media/emoji/DeliveredEmojiView.h"

namespace Dravelin {

/// One cell of the picker's grid.
class EmojiPickerEntry : public Component {
    Q_OBJECT
    SETTING_AS(int, itemId, ItemId, 0)
    ELEMENT_AS(button, Button)
    ELEMENT_AS(lock, Lock)
    REFERENCE_AS(Dravelin::DeliveredEmojiView, preview, Preview)
};

/// Unlocks, among the cells below its element, the emoji that the account owns and has active, and sends the chosen
/// one to the room. It hides its element after each one sent.
class EmojiPickerController : public Component {
    Q_OBJECT

public:
    using Sender = std::function<bool(int id)>;

    /// False without a connected room link.
    static bool SendNetwork(int id);

    void SetSource(std::shared_ptr<ISelfProfileAppearanceSource> value, Sender send = SendNetwork);
    QList<EmojiPickerEntry*> Entries() const { return componentsInChildren<EmojiPickerEntry>(element()); }

    Q_INVOKABLE void Refresh();
    /// Locks the grid and stops the previews.
    Q_INVOKABLE void Clear();
    Q_INVOKABLE bool Send(int id);

protected:
    void OnShown() override { Refresh(); }
    void OnHidden() override { Clear(); }
    void OnDestroyed() override { Clear(); }

private:
    void Unlock();
    Task<> PreviewAsync(QPointer<EmojiPickerEntry> entry, AssetDeliveryService* assets);

    std::shared_ptr<ISelfProfileAppearanceSource> m_source = std::make_shared<GameSelfProfileAppearanceSource>();
    Sender m_sender = SendNetwork;
    SessionEndWatch m_session;
    RoutineHandle m_refresh;
};

} // namespace Dravelin
