#pragma once

#include <QDateTime>
#include <QString>

namespace Dravelin {

/// The older record of one chat message.
struct MessageChat {
    enum class MessageType {
        RealtimePerson,
        RealTimeGroup,
        MessagePerson,
        MessageGroup,
        CmdToServer,
        CmdToPerson,
        CmdToGroup,
        Non,
    };

    int Id = 0;
    /// Given by the server.
    QString _id;
    QString session;
    QString payload;
    QDateTime date;
    int state = 0;
    MessageType type = MessageType::RealtimePerson;
    int sessionID = 0;
    QString SenderID;
    QString ReciverID;

    /// For logs; leaves out sender and receiver.
    QString ToString() const;
};

} // namespace Dravelin
