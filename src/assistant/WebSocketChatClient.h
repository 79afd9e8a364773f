#pragma once

#include "assistant/ChatClient.h"
#include "assistant/SessionCredentials.h"

namespace Dravelin {
class PinnedCertificateHandler;
}

namespace Dravelin::Assistant {

/// Opens one connection to each of the service's addresses, and keeps the first that welcomes it. Only that one learns
/// who the player is.
class WebSocketChatClient : public ChatClient {
    Q_OBJECT

public:
    static constexpr qsizetype MostAddresses = 8;
    static constexpr qsizetype MostInitialImages = 16;

    struct Options {
        /// Also accepts "ws" addresses on this machine.
        bool allowInsecureLoopback = false;
        /// When set it takes the place of the system's chain of trust.
        std::shared_ptr<const PinnedCertificateHandler> certificateHandler;
    };

    explicit WebSocketChatClient(Dispatch dispatch, Options options);
    ~WebSocketChatClient() override;

    bool IsConnecting() const { return m_attempt != nullptr; }
    bool IsConnected() const { return IsSessionReady(); }

    /// For the attempts after this. Throws a SessionCredentials::Error, which changes nothing.
    void SetCredentials(const QString& username, const QString& token) { m_credentials = {username, token}; }
    /// Done when there is a session, or there will be none. What went wrong is told by Error.
    Completion<> ConnectAsync(const QStringList& endpoints);
    void DisconnectAsync() override;

protected:
    QString TextOf(Failure failure, const QString& detail) const override;
    bool IsKnown(const QString& type) const override { return type == "image" || ChatClient::IsKnown(type); }

private:
    /// A connection that may become the session.
    struct Candidate;
    struct Attempt;

    /// Throws a DataFormatError for the player.
    QStringList CheckedAddresses(const QStringList& endpoints) const;
    void Probe(const QString& address);
    void HandleCandidate(Candidate& candidate, const MessageChannel::Event& event);
    void HandleSession(const MessageChannel::Event& event);
    /// Throw for a message that breaks the protocol.
    void HandleWelcome(Candidate& candidate, const WireMessage& welcome);
    void HandleIdentification(Candidate& candidate, const WireMessage& message);
    void Drop(Candidate& candidate, const QString& problem = "It does not answer in time.");
    void Win(Candidate& candidate);

    const Options m_options;
    SessionCredentials m_credentials;
    std::unique_ptr<Attempt> m_attempt;
    ServerProblems m_problems;
};

} // namespace Dravelin::Assistant
