#include "protocol/records/MessageChat.h"

namespace Dravelin {

QString MessageChat::ToString() const {
    static const QStringList typeNames = {"RealtimePerson", "RealTimeGroup", "MessagePerson", "MessageGroup",
                                          "CmdToServer",    "CmdToPerson",   "CmdToGroup",    "Non"};
    return QString("[Message: Id=%1, _id=%2,  session=%3, payload=%4, date=%5, state=%6, type=%7, sessionID=%8]")
        .arg(QString::number(Id), _id, session, payload, date.toString("HH:mm"), QString::number(state),
             typeNames.value(int(type), QString::number(int(type))), QString::number(sessionID));
}

} // namespace Dravelin
