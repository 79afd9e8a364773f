#include "engine/scene/Component.h"

#include "engine/scene/Lifecycle.h"

namespace Dravelin {

namespace {

quint64 componentsMade = 0;

Routine WaitThenCall(RoutineWait wait, Action action) {
    co_await std::move(wait);
    action();
}

} // namespace

Component::Component() : m_order(++componentsMade) {}

Component::~Component() {
    Detail::Retire(this);
}

void Component::SetEnabled(bool enabled) {
    m_enabled = enabled;
    Lifecycle::Get().Refresh(this);
}

RoutineHandle Component::StartRoutine(Routine routine) {
    return m_active ? Detail::StartRoutine(std::move(routine), m_routines) : RoutineHandle();
}

RoutineHandle Component::After(RoutineWait wait, Action action) {
    return StartRoutine(WaitThenCall(std::move(wait), std::move(action)));
}

void Component::StopAllRoutines() {
    for (const RoutineHandle& routine : std::exchange(m_routines, {}))
        routine.Stop();
}

void Component::classBegin() {
    Lifecycle::Get().Begin(this);
}

void Component::componentComplete() {
    Lifecycle::Get().Complete();
}

void Detail::Attach(Component* component, QQuickItem* element) {
    Lifecycle::Get().Attach(component, element);
}

void Detail::Retire(Component* component) {
    Lifecycle::Get().Retire(component);
}

} // namespace Dravelin
