#pragma once

#include "assistant/UlmarChatClient.h"
#include "chat/assistant/row/UlmarChatMessageItem.h"

namespace Dravelin::Assistant {

class UlmarChatCommandMenu;

/// The conversation in the assistant's window. It goes on while the window is hidden, and ends with it. What goes wrong
/// in it becomes a row.
class UlmarChatView : public Component {
    Q_OBJECT
    Q_MOC_INCLUDE("chat/assistant/commands/UlmarChatCommandMenu.h")
    /// Holds the rows.
    ELEMENT(conversation)
    /// Its "text" is what the player writes.
    ELEMENT(messageInput)
    TEMPLATE(messageTemplate)
    REFERENCE(Dravelin::Assistant::UlmarChatCommandMenu, commandMenu)
    SETTING(int, maxVisibleMessages, 200)

    SHOWN_VALUE(QString, connectionText, {})
    SHOWN_VALUE(bool, canSendInput, false)
    /// Under the input; empty when there is nothing to say.
    SHOWN_VALUE(QString, inputHint, {})
    SHOWN_VALUE(bool, isInputWrong, false)

public:
    /// Unless there is a connection already. Throws a SessionCredentials::Error.
    void Connect(const QString& username, const QString& token);

    Q_INVOKABLE void SendInput() { Forget(SendInputAsync()); }
    /// The input's text has changed.
    Q_INVOKABLE void OnInputChanged();
    Q_INVOKABLE void OnInputSelected();

signals:
    /// The conversation should be scrolled to its end.
    void messageAdded();

protected:
    void OnCreated() override;
    void OnShown() override;
    void OnHidden() override;
    void OnDestroyed() override;

private:
    static constexpr int ShownCountFrom = 450;

    void OnSessionStarted(const WireMessage& welcome);
    void OnDisconnected();
    void OnMessageSent(const WireMessage& message);
    void OnMessageReceived(const WireMessage& message);
    void OnError();

    Task<> SendInputAsync();
    Task<> SendCommandAsync(QString command);
    /// False when the text is refused, which the player has been told.
    Task<bool> SendAsync(QString text);

    UlmarChatMessageItem* AddMessage(const QString& sender, const QString& body, const QString& url = {},
                                     UlmarChatMessageItem::Delivery delivery = UlmarChatMessageItem::NotOurs);
    void RefreshControls();

    UlmarChatClient m_client;
    bool m_isSending = false;
    /// By the id of the request that the row's answer will name.
    QHash<QString, QPointer<UlmarChatMessageItem>> m_unanswered;
    QString m_previousInput;
    Timer m_nextSecond;
};

} // namespace Dravelin::Assistant
