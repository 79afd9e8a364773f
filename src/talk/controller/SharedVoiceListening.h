#pragma once

#include "net/RoomConnection.h"

namespace Dravelin::ClientVoice {

/// An administrator listens to a room without a place in it, as long as the room goes on allowing it.
class SharedVoiceListening {
public:
    static constexpr double SecondsBetweenRequests = 10;
    static constexpr double LongestWaitForFirstReply = 8;
    static constexpr double LongestWaitForReply = 25;

    enum class Turn {
        Nothing,
        Allowed,
        /// Over, and the room knows.
        Ended,
        /// Over, and the room is to be told.
        GivenUp,
    };
    /// `notice` is for the player, and may be empty.
    struct Change {
        Turn turn = Turn::Nothing;
        QString notice;
    };

    /// Why it cannot begin; empty when it can.
    static QString Refusal(const RoomConnection& room, bool publicOnly);

    /// Asks the room. Only the talk that all may hear, if `publicOnly`.
    SharedVoiceListening(RoomConnection& room, bool publicOnly);
    void TellEnd();

    /// The listener id, once the room has allowed it.
    std::optional<int> Seat() const { return m_seat; }

    Change Receive(const QStringList& reply);
    /// Once a frame.
    Change Tick();

private:
    void Ask();

    const QPointer<RoomConnection> m_room;
    const bool m_publicOnly;
    const QString m_request = QUuid::createUuid().toString(QUuid::Id128);
    std::optional<int> m_seat;
    double m_lastReply;
    double m_lastRequest = 0;
};

} // namespace Dravelin::ClientVoice
