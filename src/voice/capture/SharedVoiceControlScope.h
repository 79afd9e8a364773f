#pragma once

#include "core/MainThread.h"

#include <memory>

namespace Dravelin {

/// Stands for the handling of a message that may change who can speak. What its thread puts into a queue meanwhile, and
/// what that queues in turn, belongs to the message: the right to send speech is held until all of it was run. Scopes
/// end on their thread, the innermost first.
class SharedVoiceControlScope {
public:
    /// `failed` is called when a part of the message fails or is thrown away, for then the right is not to return.
    SharedVoiceControlScope(std::shared_ptr<void> hold, Action failed);
    SharedVoiceControlScope(const SharedVoiceControlScope&) = delete;
    SharedVoiceControlScope& operator=(const SharedVoiceControlScope&) = delete;
    ~SharedVoiceControlScope();

    /// Whether this thread is handling such a message.
    static bool IsApplyingControl();
    /// Whoever queues an action passes it through here. Outside a scope it stays as it is.
    static Action Wrap(Action action);
    /// For whoever deals with an error itself. Outside a scope nothing happens.
    static void Fail();

private:
    struct Control {
        std::shared_ptr<void> hold;
        Action failed;
    };
    class Work;

    explicit SharedVoiceControlScope(std::shared_ptr<const Control> control);

    static thread_local std::shared_ptr<const Control> current;

    std::shared_ptr<const Control> m_outer;
};

} // namespace Dravelin
