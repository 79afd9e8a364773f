#include "voice/capture/SharedVoiceControlScope.h"

#include "core/Log.h"

#include <utility>

namespace Dravelin {

thread_local std::shared_ptr<const SharedVoiceControlScope::Control> SharedVoiceControlScope::current;

/// One queued action. Destroying it unrun is how a queue throws it away.
class SharedVoiceControlScope::Work {
public:
    Work(std::shared_ptr<const Control> control, Action action)
        : m_control(std::move(control)), m_action(std::move(action)) {}
    Work(const Work&) = delete;
    Work& operator=(const Work&) = delete;

    ~Work() {
        if (m_control)
            RunGuarded("Voice", m_control->failed);
    }

    void Run() {
        if (!m_control)
            return;
        const SharedVoiceControlScope scope(std::exchange(m_control, nullptr));
        try {
            m_action();
        } catch (...) {
            Fail();
            throw;
        }
    }

private:
    std::shared_ptr<const Control> m_control;
    Action m_action;
};

SharedVoiceControlScope::SharedVoiceControlScope(std::shared_ptr<void> hold, Action failed)
    : SharedVoiceControlScope(std::make_shared<const Control>(std::move(hold), std::move(failed))) {}

SharedVoiceControlScope::SharedVoiceControlScope(std::shared_ptr<const Control> control)
    : m_outer(std::exchange(current, std::move(control))) {}

SharedVoiceControlScope::~SharedVoiceControlScope() {
    current = std::move(m_outer);
}

bool SharedVoiceControlScope::IsApplyingControl() {
    return current != nullptr;
}

Action SharedVoiceControlScope::Wrap(Action action) {
    if (!current || !action)
        return action;
    return [work = std::make_shared<Work>(current, std::move(action))] { work->Run(); };
}

void SharedVoiceControlScope::Fail() {
    if (current)
        current->failed();
}

} // namespace Dravelin
