#include "rooms/lobby/RoomChat.h"

#include "net/NetworkManager.h"
#include "table/chat/DynamicChatItem.h"
#include "ui/text/InteractionText.h"

#include <QTextBoundaryFinder>

namespace Dravelin {

QML_COMPONENT(RoomChat)

namespace {
/// One line, cut between whole characters.
QString Shortened(const QString& text, int length) {
    const QString line = text.simplified();
    if (line.size() <= length)
        return line;
    QTextBoundaryFinder characters(QTextBoundaryFinder::Grapheme, line);
    characters.setPosition(length);
    return line.left(characters.toPreviousBoundary()) + "…";
}
} // namespace

void RoomChat::OnCreated() {
    const RoomEvents* room = NetworkManager::instance->roomEvents;
    connect(room, &RoomEvents::ChatReceived, this, &RoomChat::Receive);
    connect(room, &RoomEvents::LobbyEntered, this, &RoomChat::Clear);
    connect(room, &RoomEvents::Left, this, &RoomChat::Clear);
}

void RoomChat::Send() {
    if (NetworkManager::instance->SendTextMessage(textOf(txtMessage)))
        setText(txtMessage, {});
}

void RoomChat::Receive(int id, const QString& text) {
    NetworkManager& network = *NetworkManager::instance;
    if (network.phase != Phase::lobby || !network.roomConnection)
        return;
    const RoomUser* member = network.MemberAt(id);
    const QString sender = member ? InteractionText::Plain(member->DisplayName) : "تماشاگر";
    const QString line = Shortened(text, LongestLine);

    if (auto* row = componentOf<DynamicChatItem>(instantiate(templateRow, rows))) {
        row->SetMine(id == network.MyIdInRoom() || id == network.roomConnection->MyViewerId);
        row->SetMessage(member ? member->AvatarIndex : -1, sender, line,
                        Time::UtcNow().toLocalTime().toString("HH:mm"));
    }
    if (const auto shown = rows->childItems(); shown.size() > LinesKept)
        destroy(shown.first());
    // The isolates keep a name in another script from turning the line around.
    Publish(lastLine, "\u200F\u2068" + sender + "\u2069: " + line);
    Publish(unread, IsActive() ? 0 : unread + 1);
}

void RoomChat::Clear() {
    hide(element());
    destroyChildren(rows);
    setText(txtMessage, {});
    Publish(lastLine, {});
    Publish(unread, 0);
}

} // namespace Dravelin
