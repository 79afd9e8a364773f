#pragma once

#include "engine/scene/Component.h"
#include "services/legacy/CallParts.h"

namespace Dravelin {

/// The controller of a page that the older calls (`MorvaneService`) fill. A page of the newer services has a
/// `PagedLoad` or a `LoadScope` instead. Each read has a number, and its answer counts only while no later read has
/// begun, the page has stayed shown and the same account is signed in.
class RemotePage : public Component {
    Q_OBJECT
    SHOWN_VALUE(bool, loading, false)
    SHOWN_VALUE(bool, failed, false)

public:
    bool IsReadCurrent(qint64 captured) const { return IsActive() && captured == version && viewer.Find(); }
    bool IsLoading() const { return loading; }
    void SetLoadFinished() { Publish(loading, false); }

protected:
    /// Ends the read before it, and gives the number of the new one.
    qint64 NextRead();
    qint64 CurrentRead() const { return version; }
    void SetLoading();
    void SetOutcome(bool succeeded);

    /// Begins a read and wraps `use`, so that it gets the answer only if that still counts. `use` returns whether the
    /// answer was a good one.
    template <class Use>
    auto Reading(Use use) {
        NextRead();
        return Continuing(std::move(use));
    }

    /// Wraps `use` for a further request of the current read, so that it gets the answer only if that still counts.
    template <class Use>
    auto Continuing(Use use) {
        SetLoading();
        return [self = QPointer(this), read = version, use](auto... answer) {
            if (self && self->IsReadCurrent(read))
                self->SetOutcome(use(std::move(answer)...));
        };
    }

    void OnHidden() override { NextRead(); }

private:
    qint64 version = 0;
    AccountMark viewer;
};

} // namespace Dravelin
