#pragma once

#include "engine/scene/Component.h"
#include "protocol/assistant/WireMessage.h"

namespace Dravelin::Assistant {

/// The commands that the assistant knows, in a strip under the conversation.
class UlmarChatCommandMenu : public Component {
    Q_OBJECT
    SHOWN_VALUE(bool, isOpen, false)
    SHOWN_VALUE(QString, heading, {})
    SHOWN_VALUE(QStringList, titles, {})
    SHOWN_VALUE(bool, canSend, false)

public:
    Q_INVOKABLE void Toggle() { SetOpen(!isOpen); }
    void SetOpen(bool open) { Publish(isOpen, open); }
    void Close() { SetOpen(false); }

    void SetCommands(const QList<CommandInfo>& commands);
    /// `ready`: the conversation has begun; `free`: nothing else is being sent, and the service takes more.
    void SetStatus(bool ready, bool free);
    Q_INVOKABLE void Choose(int index) { emit chosen(m_commands.at(index).command); }

signals:
    void chosen(const QString& command);

protected:
    void OnCreated() override { SetStatus(false, false); }
    void OnHidden() override { Close(); }

private:
    QList<CommandInfo> m_commands;
};

} // namespace Dravelin::Assistant
