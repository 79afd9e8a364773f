#pragma once

#include "protocol/messages/ZFrame.h"
#include "tests/support/core/TestLoop.h"

#include <QTcpSocket>

namespace Dravelin {

/// A further person at a local server, who speaks the protocol by hand. Messages are without their header.
class Guest {
public:
    Guest(TestLoop& loop, int port);

    void Say(const QString& message);
    void HangUp() { m_socket.abort(); }

    /// Waits for a message that begins so, and returns it with all that came before. Throws when it never comes.
    QStringList Hear(const QString& beginning);
    /// The same, while time passes.
    QStringList HearLater(const QString& beginning);

private:
    bool TakeUpTo(const QString& beginning, QStringList& taken);

    TestLoop& m_loop;
    ZFrame m_frames;
    QStringList m_heard;
    QTcpSocket m_socket;
};

} // namespace Dravelin
