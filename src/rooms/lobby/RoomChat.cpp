#include "rooms/lobby/RoomChat.h"

#include "net/NetworkManager.h"
#include "table/chat/DynamicChatItem.h"
#include "ui/lists/NewestRows.h"
#include "ui/text/InteractionText.h"
#include "ui/text/TextChunks.h"

namespace Dravelin {

QML_COMPONENT(RoomChat)

namespace {
/// As much of a line as the page's footer has room for.
constexpr qsizetype LongestGlance = 100;
} // namespace

void RoomChat::OnCreated() {
    const RoomEvents* room = NetworkManager::instance->roomEvents;
    connect(room, &RoomEvents::chatReceived, this, &RoomChat::Receive);
    connect(room, &RoomEvents::requestRejected, this, [this] { m_sent.GiveBackTo(txtMessage); });
    connect(room, &RoomEvents::lobbyEntered, this, &RoomChat::Clear);
    connect(room, &RoomEvents::left, this, &RoomChat::Clear);
    rows->DrawRow = [this](QQuickItem* row, int index) {
        const Line& line = m_lines[index];
        if (auto* item = componentOf<DynamicChatItem>(row)) {
            item->SetMine(line.isMine);
            item->SetMessage(line.avatar, line.sender, line.text, line.time);
        }
    };
}

void RoomChat::Send() {
    if (NetworkManager::instance->SendTextMessage(textOf(txtMessage)))
        m_sent.TakeFrom(txtMessage);
}

void RoomChat::Receive(int id, const QString& text) {
    NetworkManager& network = *NetworkManager::instance;
    if (network.phase != Phase::lobby || !network.roomConnection)
        return;
    const RoomUser* member = network.MemberAt(id);
    const QString sender = member ? InteractionText::Plain(member->DisplayName) : "تماشاگر";
    const QString line = Shortened(text.simplified(), LongestSaying);
    const bool isMine = id == network.MyIdInRoom() || id == network.roomConnection->MyViewerId;
    if (isMine)
        m_sent.Forget();

    AppendNewest(m_lines,
                 {.avatar = member ? member->AvatarIndex : -1,
                  .sender = sender,
                  .text = line,
                  .time = Time::UtcNow().toLocalTime().toString("HH:mm"),
                  .isMine = isMine},
                 LinesKept, *rows);
    Publish(lineCount, int(m_lines.size()));
    // The isolates keep a name in another script from turning the line around.
    Publish(lastLine,
            "\u200F\u2068" + sender + "\u2069: \u2068" + InteractionText::FromRight(Shortened(line, LongestGlance)));
    Publish(unread, IsActive() ? 0 : unread + 1);
}

void RoomChat::Clear() {
    hide(element());
    m_lines.clear();
    rows->Reset(0);
    m_sent.Forget();
    Publish(lineCount, 0);
    setText(txtMessage, {});
    Publish(lastLine, {});
    Publish(unread, 0);
}

} // namespace Dravelin
