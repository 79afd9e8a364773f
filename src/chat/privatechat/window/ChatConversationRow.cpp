#include "chat/privatechat/window/ChatConversationRow.h"

#include "core/Time.h"
#include "ui/text/InteractionText.h"

#include <QTextBoundaryFinder>

namespace Dravelin::PrivateChat {

QML_COMPONENT(ChatConversationRow)

QString ChatConversationRow::Letter(const QString& name) {
    const QString text = InteractionText::Plain(name);
    QTextBoundaryFinder finder(QTextBoundaryFinder::Grapheme, text);
    for (qsizetype from = 0, to = finder.toNextBoundary(); to > 0; from = to, to = finder.toNextBoundary()) {
        const QString letter = text.mid(from, to - from);
        if (QChar::isLetterOrNumber(letter.toUcs4().constFirst()))
            return letter;
    }
    return "#";
}

void ChatConversationRow::Bind(const ChatConversationView& item, qint64 selected) {
    const QString number = QString("#%1").arg(item.PeerId);
    const QString shown = item.Name.trimmed().isEmpty() ? number : item.Name;
    const QDateTime activity = QDateTime::fromMSecsSinceEpoch(item.Activity);
    const bool isToday = activity.date() == Time::UtcNow().toLocalTime().date();
    Publish(conversation, QString::number(item.Id));
    Publish(peer, item.PeerId);
    Publish(name, shown);
    Publish(initial, Letter(item.Name));
    Publish(isUnread, item.Unread.value_or(0) >= 1);
    Publish(detail, isUnread ? "پیام جدید" : number);
    Publish(time, item.Activity > 0 ? activity.toString(isToday ? "HH:mm" : "MM/dd") : QString());
    Publish(isSelected, item.Id == selected);
}

} // namespace Dravelin::PrivateChat
