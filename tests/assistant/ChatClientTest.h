#pragma once

#include "assistant/ChatClient.h"
#include "tests/support/core/CoreTest.h"

namespace Dravelin::Assistant {

/// Collects what a client tells its owner, who takes it when it likes.
class ChatClientTest : public CoreTest {
public:
    ChatClient::Dispatch Dispatch() {
        return [this](Action action) { posted.Add(std::move(action)); };
    }

    void Listen(ChatClient& client) {
        const auto hear = [&](auto signal, const QString& name) {
            QObject::connect(&client, signal, [this, name](const WireMessage& message) {
                told += name + message.type + message.messageId;
            });
        };
        QObject::connect(&client, &ChatClient::Connected, [this] { told += "connected"; });
        hear(&ChatClient::SessionStarted, "started: ");
        hear(&ChatClient::MessageReceived, "");
        hear(&ChatClient::MessageSent, "sent: ");
        QObject::connect(&client, &ChatClient::Error, [this](const QString& text) { told += "error: " + text; });
        QObject::connect(&client, &ChatClient::Disconnected,
                         [this](const QString& text) { told += "disconnected: " + text; });
    }

    /// What was told since the last call.
    QStringList Told() {
        posted.RunUntilEmpty();
        return std::exchange(told, {});
    }
    /// Waits until this is told, and leaves it out.
    [[nodiscard]] bool WaitToHear(const QString& last) {
        return WaitFor([&] {
            posted.RunUntilEmpty();
            return told.removeAll(last) > 0;
        });
    }

    ActionQueue posted;
    QStringList told;
};

} // namespace Dravelin::Assistant
