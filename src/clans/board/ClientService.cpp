#include "clans/board/ClientService.h"

#include "core/Setting.h"
#include "core/Time.h"
#include "protocol/clans/ClanChatSettings.h"
#include "settings/Dal.h"

namespace Dravelin::Clans {

ClientService::ClientService(int clanId, QObject* parent)
    : Link("ClanChat", Setting<ClanChatSettings>().server, Setting<ClanChatSettings>().port, parent), m_clan(clanId),
      m_username(Dal::GetUserName()), m_token(Dal::GetTokenDB()) {
    if (!Setting<ClanChatSettings>().server.isEmpty())
        Open();
}

void ClientService::OnMessage(QStringView text) {
    using enum MessageBR::MessageType;
    const auto message = MessageBR::Grammar().Parse(text, Sender::Server);
    switch (message.type) {
    case ConnectedToServer: return Transmit(MessageBR::Grammar().Create(authentication, m_username, m_token, ""));
    case authenticationResualt:
        // Another result need not be a refusal. What the server sends next tells.
        if (message.Integer(0) == 1)
            Accept();
        Transmit(MessageBR::Grammar().Create(Subscribe, m_clan));
        return m_next.Start(ConfirmationSeconds, [this] {
            // Also without a sign of life: it may have accepted all the same, on a quiet board.
            emit subscribed();
            if (isAuthenticated)
                return;
            TellRefusal();
            TryLater();
        });
    case DoOK: return OnSubscribed();
    case SendMessageToRoom:
        if (ClanMessage arrived = MessageBR::ReadMessage(message); arrived.ClanID == m_clan) {
            // The server may write its dates in another form. The message has only just been written.
            if (!arrived.MessageDate.isValid())
                arrived.MessageDate = Time::UtcNow();
            // What came before it may be missing.
            if (!IsSubscribed())
                OnSubscribed();
            emit received(arrived);
        }
        return;
    case DeleteMessage:
        if (message.Integer(0) == m_clan)
            emit deleted(message.Integer(1));
        return;
    case Unknown: return LogDropped(MessageBR::Grammar().ForLog(text));
    default: return;
    }
}

void ClientService::TryLater() {
    Close();
    m_next.Start(RetrySeconds, [this] { Open(); });
}

void ClientService::OnSubscribed() {
    Accept();
    m_next.Stop();
    emit subscribed();
}

} // namespace Dravelin::Clans
