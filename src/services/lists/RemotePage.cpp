#include "services/lists/RemotePage.h"

namespace Dravelin {

bool RemotePage::IsReadCurrent(qint64 captured) const {
    return IsActive() && captured == version && viewer.Find();
}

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
