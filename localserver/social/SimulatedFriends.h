#pragma once

#include "core/Time.h"
#include "realtime/protocol/Contracts.h"

#include <QObject>

namespace Dravelin::Local {

class RealtimeService;
class Services;
class SocialService;

/// Lets friends write to each other, and nobody else. Made-up friends read what they get, and answer.
class SimulatedFriends : public QObject {
public:
    explicit SimulatedFriends(Services& services);

private:
    /// The ready account's conversations of the last days.
    void MakeUpTalks();
    void Receive(const Realtime::DirectMessageReceived& message);
    void Read(const Realtime::DirectMessageReceived& message);
    void Answer(const Realtime::DirectMessageReceived& message);

    Services& m_services;
    SocialService& m_social;
    RealtimeService& m_chat;
    /// What each of them does next, by conversation.
    std::map<qint64, Timer> m_next;
};

} // namespace Dravelin::Local
