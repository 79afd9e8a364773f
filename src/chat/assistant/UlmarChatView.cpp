#include "chat/assistant/UlmarChatView.h"

#include "chat/assistant/commands/UlmarChatCommandMenu.h"
#include "engine/platform/Platform.h"
#include "protocol/assistant/MessageInputValidator.h"

namespace Dravelin::Assistant {

QML_COMPONENT(UlmarChatView)

namespace {

bool IsPhone() {
    return Platform::Current().device->SdkLevel() >= 0;
}

/// The return key of a phone's keyboard writes a line break, which a pasted text may hold too.
bool IsSingleInsertedReturn(const QString& previous, const QString& value) {
    if (value.size() != previous.size() + 1)
        return false;
    const auto at = std::ranges::mismatch(value, previous).in1 - value.begin();
    return (value[at] == '\n' || value[at] == '\r') && QString(value).remove(at, 1) == previous;
}

} // namespace

void UlmarChatView::OnCreated() {
    connect(commandMenu, &UlmarChatCommandMenu::chosen, this,
            [this](const QString& command) { Forget(SendCommandAsync(command)); });
    connect(&m_client, &ChatClient::Connected, this, [this] {
        Publish(connectionText, "متصل شد؛ منتظر شروع گفتگو…");
        RefreshControls();
    });
    connect(&m_client, &ChatClient::SessionStarted, this, &UlmarChatView::OnSessionStarted);
    connect(&m_client, &ChatClient::Disconnected, this, &UlmarChatView::OnDisconnected);
    connect(&m_client, &ChatClient::MessageSent, this, &UlmarChatView::OnMessageSent);
    connect(&m_client, &ChatClient::MessageReceived, this, &UlmarChatView::OnMessageReceived);
    connect(&m_client, &ChatClient::Error, this, &UlmarChatView::OnError);
}

void UlmarChatView::OnShown() {
    // On a phone that would bring up the keyboard.
    if (messageInput && !IsPhone())
        messageInput->forceActiveFocus();
}

void UlmarChatView::OnHidden() {
    // Qt leaves the focus with a hidden field.
    if (messageInput)
        messageInput->setFocus(false);
}

void UlmarChatView::OnDestroyed() {
    // What these would change is gone already, though this is freed a little later.
    m_client.disconnect(this);
    m_nextSecond.Stop();
}

void UlmarChatView::Connect(const QString& username, const QString& token) {
    if (m_client.IsConnecting() || m_client.IsConnected())
        return;
    m_client.SetCredentials(username, token);
    Publish(connectionText, "در حال اتصال…");
    m_client.ConnectAsync();
}

void UlmarChatView::OnSessionStarted(const WireMessage& welcome) {
    Publish(connectionText, "متصل • آماده گفتگو");
    commandMenu->Close();
    commandMenu->SetCommands(welcome.commands);
    RefreshControls();
}

void UlmarChatView::OnDisconnected() {
    Publish(connectionText, "اتصال قطع شد");
    commandMenu->Close();
    for (const auto& row : std::exchange(m_unanswered, {}))
        if (row)
            row->SetDelivery(UlmarChatMessageItem::Unconfirmed);
    AddMessage("وضعیت", "اتصال قطع شد. برای ادامه دوباره متصل شوید.");
    RefreshControls();
}

void UlmarChatView::OnMessageSent(const WireMessage& message) {
    m_unanswered[message.requestId] = AddMessage("شما", message.text, {}, UlmarChatMessageItem::Waiting);
}

void UlmarChatView::OnMessageReceived(const WireMessage& message) {
    const bool isError = message.type == "error";
    if (const auto row = m_unanswered.take(message.requestId))
        row->SetDelivery(isError ? UlmarChatMessageItem::Refused : UlmarChatMessageItem::Answered);
    UlmarChatMessageItem* answer = AddMessage(isError ? "پیام سرویس" : "Ulmar", message.text, message.url);
    if (message.type == "image")
        answer->BindImage(message.imageUrl, message.imageFileName);
    RefreshControls();
}

void UlmarChatView::OnError() {
    if (!m_client.IsConnected())
        Publish(connectionText, "اتصال برقرار نشد");
    AddMessage("خطا", "ارتباط یا ارسال پیام ناموفق بود. دوباره تلاش کنید.");
    RefreshControls();
}

UlmarChatMessageItem* UlmarChatView::AddMessage(const QString& sender, const QString& body, const QString& url,
                                                UlmarChatMessageItem::Delivery delivery) {
    auto* row = componentOf<UlmarChatMessageItem>(instantiate(messageTemplate, conversation));
    row->Bind(sender, body, url, delivery);
    const qsizetype most = std::clamp(maxVisibleMessages, 20, 1000);
    while (conversation->childItems().size() > most)
        destroy(conversation->childItems().first());
    emit messageAdded();
    return row;
}

Task<> UlmarChatView::SendInputAsync() {
    const QString text = textOf(messageInput);
    const bool isSent = co_await SendAsync(text);
    // What was written meanwhile stays.
    if (!isSent || textOf(messageInput) != text)
        co_return;
    setText(messageInput, {});
    if (IsActive())
        messageInput->forceActiveFocus();
}

Task<> UlmarChatView::SendCommandAsync(QString command) {
    if (co_await SendAsync(command))
        commandMenu->Close();
}

Task<bool> UlmarChatView::SendAsync(QString text) {
    if (m_isSending || !m_client.IsSessionReady() || m_client.BlockedMilliseconds() > 0)
        co_return false;
    if (QString error; !MessageInputValidator::TryValidate(text, error)) {
        AddMessage("خطا", error);
        co_return false;
    }
    const Scope send(this, {});
    m_isSending = true;
    RefreshControls();
    const auto reset = send.AtEnd([this] {
        m_isSending = false;
        RefreshControls();
    });
    co_return co_await send(m_client.SendMessageAsync(text));
}

void UlmarChatView::OnInputChanged() {
    const QString text = textOf(messageInput);
    const QString previous = std::exchange(m_previousInput, text);
    if (IsPhone() && IsSingleInsertedReturn(previous, text)) {
        const int cursor = valueOf(messageInput, "cursorPosition").toInt();
        setText(messageInput, previous);
        setValue(messageInput, "cursorPosition", cursor - 1);
        SendInput();
    } else {
        RefreshControls();
    }
}

void UlmarChatView::OnInputSelected() {
    commandMenu->Close();
}

void UlmarChatView::RefreshControls() {
    const QString text = textOf(messageInput);
    const int most = MessageInputValidator::MaxCharacters;
    int count = 0;
    const bool isValid = MessageInputValidator::TryCountCharacters(text, count);
    const qint64 blocked = m_client.BlockedMilliseconds();
    const bool canSend = m_client.IsSessionReady() && !m_isSending && blocked == 0;
    if (blocked > 0)
        m_nextSecond.Start(double((blocked - 1) % 1000 + 1) / 1000, [this] { RefreshControls(); });

    Publish(canSendInput, canSend && isValid && count <= most && !text.trimmed().isEmpty());
    commandMenu->SetStatus(m_client.IsSessionReady(), canSend);
    Publish(isInputWrong, !isValid || count > most);
    if (!isValid)
        Publish(inputHint, "ورودی Unicode نامعتبر است؛ ارسال غیرفعال شد.");
    else if (count > most)
        Publish(inputHint, "متن بیش از ۵۰۰ کاراکتر است؛ ارسال غیرفعال شد.");
    else if (blocked > 0)
        Publish(inputHint, QString("برای ارسال بعدی %1 ثانیه صبر کنید.").arg((blocked + 999) / 1000));
    else
        Publish(inputHint, count < ShownCountFrom ? QString() : QString("%1 از ۵۰۰ کاراکتر").arg(count));
}

} // namespace Dravelin::Assistant
