#include "chat/assistant/commands/UlmarChatCommandMenu.h"

namespace Dravelin::Assistant {

QML_COMPONENT(UlmarChatCommandMenu)

void UlmarChatCommandMenu::SetCommands(const QList<CommandInfo>& commands) {
    m_commands = commands;
    QStringList next;
    for (const CommandInfo& command : commands)
        next += command.title;
    Publish(titles, next);
}

void UlmarChatCommandMenu::SetStatus(bool ready, bool free) {
    Publish(heading, m_commands.isEmpty()
                         ? "پس از اتصال، دستورات اینجا نمایش داده می‌شوند"
                     : ready ? "دستورات"
                             : "برای ارسال دستور، دوباره متصل شوید");
    Publish(canSend, ready && free);
}

} // namespace Dravelin::Assistant
