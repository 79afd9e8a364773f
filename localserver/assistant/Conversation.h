#pragma once

#include "assistant/RateLimit.h"
#include "protocol/assistant/WireMessage.h"

namespace Dravelin::Local {

class AccountStore;

/// The assistant's side of one connection: a sparring partner that understands a few commands and nothing else.
class Conversation {
public:
    struct Options {
        /// When set, whoever does not identify as one of these accounts is sent away, and pictures are sent.
        AccountStore* accounts = nullptr;
        QString pictureUrl;
    };

    /// Says the welcome. `say` is called with every message, and `end` when the connection must be closed.
    Conversation(Options options, std::function<void(const Assistant::WireMessage&)> say, Action end);

    void Handle(const QByteArray& json);

private:
    void Identify(const Assistant::WireMessage& request);
    void Answer(const Assistant::WireMessage& request);
    void Say(const QString& type, const Assistant::WireMessage& request, Assistant::WireMessage message = {});

    const Options m_options;
    const std::function<void(const Assistant::WireMessage&)> m_say;
    const Action m_end;
    const QString m_sessionId = QUuid::createUuid().toString(QUuid::Id128);
    Assistant::RateLimit m_rate;
    bool m_isIdentified = false;
};

} // namespace Dravelin::Local
