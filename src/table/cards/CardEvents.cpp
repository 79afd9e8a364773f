/*
 * Holds the one CardEvents object, made on first use.
 */
#include "table/cards/CardEvents.h"

namespace Dravelin {

CardEvents& CardEvents::Get() {
    static CardEvents events;
    return events;
}

} // namespace Dravelin
