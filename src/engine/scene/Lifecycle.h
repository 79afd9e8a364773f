#pragma once

#include <QHash>
#include <QPointer>

#include <map>
#include <vector>

class QQuickItem;

namespace Dravelin {

class Component;

/// Runs the hooks of all components at the right moments. Internal to the engine.
///
/// Qt announces a change of visibility children first, in the middle of its own walk, where nothing may be changed.
/// So every ancestor of a component is watched, and hooks run only once all of them have announced their state.
class Lifecycle : public QObject {
public:
    /// While one lives, the components that are made wait; it creates them together as it ends.
    class Assembly {
    public:
        Assembly();
        ~Assembly();

    private:
        std::vector<QPointer<Component>> m_outerWaiting;
        int m_outerIncomplete;
    };

    static Lifecycle& Get();

    void Begin(Component* component);
    void Complete();
    void Attach(Component* component, QQuickItem* element);
    /// Runs the shown or hidden hook if the component's state asks for one.
    void Refresh(Component* component);
    /// Runs the last hooks, once.
    void Retire(Component* component);

    void RunFrameHooks();
    void RunLateFrameHooks();
    void TellPaused(bool paused);
    void TellQuitting();
    void TellLowMemory();

private:
    using Components = std::vector<QPointer<Component>>;
    using ByOrder = std::map<quint64, Component*>;

    struct Watched {
        bool visible;
        QQuickItem* parent;
    };

    template <class Hook>
    void ForEach(const ByOrder& components, Hook hook);
    void Create(Components components);
    void Watch(QQuickItem* item);
    void MarkComponentsOf(QQuickItem* item);
    bool IsSettled(QQuickItem* item) const;
    void RefreshMarked();

    QHash<QQuickItem*, Watched> m_watched;
    ByOrder m_living;
    /// The active ones that wait for their started hook, and those with something to run in each frame.
    ByOrder m_starting;
    ByOrder m_withFrameHook;
    ByOrder m_withLateFrameHook;
    Components m_marked;
    Components m_waiting;
    int m_incomplete = 0;
};

} // namespace Dravelin
