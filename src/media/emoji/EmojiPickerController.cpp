/*
 * Keeps the grid locked until a ready context tells which emoji may be sent, then connects the
 * buttons and starts the previews. Refresh locks everything and unlocks one frame later, while a
 * click goes through Send, which checks again before it calls the sender. The end of the session
 * locks the grid.
 */
#include "media/emoji/EmojiPickerController.h"

#include "net/NetworkManager.h"

namespace Dravelin {

QML_COMPONENT(EmojiPickerEntry)
QML_COMPONENT(EmojiPickerController)

bool EmojiPickerController::SendNetwork(int id) {
    NetworkManager* network = NetworkManager::instance;
    if (!network || !network->IsRoomLinkUp())
        return false;
    if (network->phase == Phase::Game)
        network->roomConnection->SendAsyncFrameGameMessage(MessageGame::CreateMessageEmoji(network->MyIdInRoom(), id));
    else
        network->SendToRoom(Message::CreateMessageEmoji(network->MyIdInRoom(), id), {},
                            network->LockEmoji ? "ایموجی در این اتاق قفل است." : "");
    return true;
}

void EmojiPickerController::SetSource(std::shared_ptr<ISelfProfileAppearanceSource> value, Sender send) {
    // The cells stay locked after this call until the next Refresh reads the new source.
    Clear();
    m_source = std::move(value);
    m_sender = std::move(send);
}

void EmojiPickerController::Refresh() {
    if (!IsActive())
        return;
    // This also stops a refresh that is still waiting, so several calls within one frame unlock
    // the grid once.
    Clear();
    // The previews are shown after the picker, and take no binding before.
    m_refresh = After(NextFrame(), [this] {
        try {
            Unlock();
        } catch (const std::exception& error) {
            Clear();
            Log::Warning("EmojiPicker", "Ownership unavailable: " + ErrorTypeName(error));
        }
    });
}

void EmojiPickerController::Clear() {
    m_refresh.Stop();
    m_session.Stop();
    for (const EmojiPickerEntry* entry : Entries()) {
        setInteractable(entry->Button, false);
        // Unlock connects a handler each time; if the old ones stayed, one click would send the
        // emoji more than once.
        removeHandlers(entry->Button);
        show(entry->Lock);
        if (entry->Preview)
            entry->Preview->Clear();
    }
}

bool EmojiPickerController::Send(int id) {
    const auto context = IsActive() ? m_source->TryGetContext() : std::nullopt;
    if (!context)
        return false;
    // Ownership may have changed since the grid was unlocked, so it is read again here, and a
    // refusal brings the grid up to date.
    if (!EmojiAccess::CanSend(context->Owned(), id)) {
        Refresh();
        return false;
    }
    // The sender comes last in the condition, so an emoji without a registered asset never reaches
    // it. If either check fails, the picker stays open.
    if (!context->Assets->Registry()->Contains(DeliveredEmojiView::Key(id)) || !m_sender(id))
        return false;
    hide(element());
    return true;
}

void EmojiPickerController::Unlock() {
    const auto context = m_source->TryGetContext();
    if (!context)
        return;

    const MemoryOwnershipView owned = context->Owned();
    m_session.Watch(context->Session, [this] { Clear(); });
    for (EmojiPickerEntry* entry : Entries()) {
        const bool allowed = EmojiAccess::CanSend(owned, entry->ItemId);
        setShown(entry->Lock, !allowed);
        setInteractable(entry->Button, allowed);
        onClick(entry->Button, this, [this, id = entry->ItemId] { Send(id); });
        // Locked cells get their preview as well; ownership decides only about the lock and the
        // button.
        if (entry->Preview)
            Forget(PreviewAsync(entry, context->Assets));
    }
}

Task<> EmojiPickerController::PreviewAsync(QPointer<EmojiPickerEntry> entry, AssetDeliveryService* assets) {
    // Copied before the wait, because the entry may be gone when the error is logged.
    const int id = entry->ItemId;
    try {
        co_await entry->Preview->BindAsync(assets, id, true);
    } catch (const std::exception& error) {
        // An emoji whose preview fails can't be clicked, even if the account owns it.
        if (entry)
            setInteractable(entry->Button, false);
        Log::Warning("EmojiPicker", QString("Preview unavailable: %1 (%2).").arg(id).arg(ErrorTypeName(error)));
    }
}

} // namespace Dravelin
