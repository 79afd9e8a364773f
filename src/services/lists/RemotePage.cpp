#include "services/lists/RemotePage.h"

namespace Dravelin {

qint64 RemotePage::NextRead() {
    viewer = {};
    SetOutcome(true);
    return ++version;
}

void RemotePage::SetLoading() {
    Publish(loading, true);
    Publish(failed, false);
}

void RemotePage::SetOutcome(bool succeeded) {
    Publish(failed, !succeeded);
    SetLoadFinished();
}

} // namespace Dravelin
