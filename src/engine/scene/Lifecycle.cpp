#include "engine/scene/Lifecycle.h"

#include "engine/scene/Component.h"

namespace Dravelin {

namespace {

int DepthOf(const QQuickItem* item) {
    int depth = 0;
    for (; item; item = item->parentItem())
        ++depth;
    return depth;
}

QQuickItem* EnclosingItem(QObject* object) {
    for (; object; object = object->parent())
        if (auto* item = qobject_cast<QQuickItem*>(object))
            return item;
    return nullptr;
}

} // namespace

Lifecycle::Assembly::Assembly()
    : m_outerWaiting(std::exchange(Get().m_waiting, {})), m_outerIncomplete(std::exchange(Get().m_incomplete, 1)) {}

Lifecycle::Assembly::~Assembly() {
    Get().m_incomplete = m_outerIncomplete;
    Get().Create(std::exchange(Get().m_waiting, std::move(m_outerWaiting)));
}

Lifecycle& Lifecycle::Get() {
    static Lifecycle lifecycle;
    return lifecycle;
}

void Lifecycle::Begin(Component* component) {
    m_waiting.emplace_back(component);
    ++m_incomplete;
}

void Lifecycle::Complete() {
    if (--m_incomplete == 0)
        Create(std::exchange(m_waiting, {}));
}

void Lifecycle::Attach(Component* component, QQuickItem* element) {
    component->setParent(element);
    Create({component});
}

void Lifecycle::Create(Components components) {
    for (Component* component : components) {
        if (!component)
            continue;
        component->m_element = EnclosingItem(component);
        Watch(component->m_element);
    }
    for (const QPointer<Component>& component : components) {
        if (!component || component->m_retired)
            continue;
        m_living[component->m_order] = component;
        RunGuarded(component->metaObject()->className(), [&] { component->OnCreated(); });
    }
    for (Component* component : components) {
        if (!component)
            continue;
        component->m_created = true;
        m_marked.emplace_back(component);
    }
    RefreshMarked();
}

void Lifecycle::Watch(QQuickItem* item) {
    for (; item && !m_watched.contains(item); item = item->parentItem()) {
        m_watched.insert(item, {item->isVisible(), item->parentItem()});
        connect(item, &QQuickItem::windowChanged, this, [this, item] { MarkComponentsOf(item); });
        connect(item, &QQuickItem::visibleChanged, this, [this, item] {
            m_watched[item].visible = item->isVisible();
            MarkComponentsOf(item);
            if (IsSettled(item))
                RefreshMarked();
        });
        connect(item, &QQuickItem::parentChanged, this, [this, item] {
            m_watched[item].parent = item->parentItem();
            Watch(item->parentItem());
            RefreshMarked();
        });
        connect(item, &QObject::destroyed, this, [this, item] { m_watched.remove(item); });
    }
}

void Lifecycle::MarkComponentsOf(QQuickItem* item) {
    for (Component* component : item->findChildren<Component*>(QString(), Qt::FindDirectChildrenOnly))
        m_marked.emplace_back(component);
}

bool Lifecycle::IsSettled(QQuickItem* item) const {
    for (; item; item = item->parentItem()) {
        const auto watched = m_watched.constFind(item);
        if (watched == m_watched.cend() || watched->visible != item->isVisible() ||
            watched->parent != item->parentItem())
            return false;
    }
    return true;
}

void Lifecycle::RefreshMarked() {
    struct Due {
        std::pair<int, quint64> rank;
        QPointer<Component> component;
    };
    std::vector<Due> due;
    std::erase_if(m_marked, [&](const QPointer<Component>& component) {
        if (component && !IsSettled(component->m_element))
            return false;
        if (component)
            due.push_back({{DepthOf(component->m_element), component->m_order}, component});
        return true;
    });
    std::ranges::sort(due, {}, &Due::rank);
    for (const Due& next : due)
        if (next.component)
            Refresh(next.component);
}

void Lifecycle::Refresh(Component* component) {
    const bool active =
        component->m_created && !component->m_retired && component->m_enabled && isShown(component->m_element);
    if (active == component->m_active)
        return;
    component->m_active = active;
    if (active) {
        if (!component->m_started)
            m_starting[component->m_order] = component;
        if (component->HasFrameHook())
            m_withFrameHook[component->m_order] = component;
        if (component->HasLateFrameHook())
            m_withLateFrameHook[component->m_order] = component;
        component->AdmitLoads();
        RunGuarded(component->metaObject()->className(), [&] { component->OnShown(); });
    } else {
        for (ByOrder* waiting : {&m_starting, &m_withFrameHook, &m_withLateFrameHook})
            waiting->erase(component->m_order);
        component->StopAllRoutines();
        component->EndLoads();
        RunGuarded(component->metaObject()->className(), [&] { component->OnHidden(); });
    }
}

void Lifecycle::Retire(Component* component) {
    if (std::exchange(component->m_retired, true))
        return;
    Refresh(component);
    component->EndScopes();
    if (m_living.erase(component->m_order))
        RunGuarded(component->metaObject()->className(), [&] { component->OnDestroyed(); });
}

/// Looks each next one up anew, since a hook may add and remove any.
template <class Hook>
void Lifecycle::ForEach(const ByOrder& components, Hook hook) {
    for (auto next = components.begin(); next != components.end();) {
        const auto [order, component] = *next;
        RunGuarded(component->metaObject()->className(), [&] { hook(*component); });
        next = components.upper_bound(order);
    }
}

void Lifecycle::RunFrameHooks() {
    RefreshMarked();
    ForEach(m_starting, [this](Component& component) {
        m_starting.erase(component.m_order);
        component.m_started = true;
        component.OnStarted();
    });
    ForEach(m_withFrameHook, [](Component& component) {
        if (component.m_started)
            component.OnFrame();
    });
}

void Lifecycle::RunLateFrameHooks() {
    ForEach(m_withLateFrameHook, [](Component& component) {
        if (component.m_started)
            component.OnLateFrame();
    });
}

void Lifecycle::TellPaused(bool paused) {
    ForEach(m_living, [paused](Component& component) { component.OnPaused(paused); });
}

void Lifecycle::TellQuitting() {
    ForEach(m_living, [](Component& component) { component.OnQuitting(); });
}

void Lifecycle::TellLowMemory() {
    ForEach(m_living, [](Component& component) { component.OnLowMemory(); });
}

} // namespace Dravelin
