#include "realtime/protocol/MessageTypes.h"

#include <QMetaEnum>

namespace Dravelin::Realtime {

QString NameOf(RealtimeMessageType type) {
    const int number = qToUnderlying(type);
    const char* name = QMetaEnum::fromType<RealtimeMessageType>().valueToKey(number);
    return name ? QString(name) : QString::number(number);
}

} // namespace Dravelin::Realtime
