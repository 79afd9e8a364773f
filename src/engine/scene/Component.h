#pragma once

#include "core/Log.h"
#include "core/Routine.h"
#include "core/ScopeOwner.h"
#include "core/Time.h"
#include "engine/scene/Elements.h"

#include <QPointer>
#include <QQmlComponent>
#include <QQmlEngine>
#include <QQmlParserStatus>
#include <QQuickItem>

// What a scene fills in. Each line declares a public member (and leaves the class in its public section) that reads as
// absent once its object is gone. QML cannot set a name that begins with a capital: the _AS forms give it another.
#define REFERENCE_AS(Type, inScene, name)                                                                              \
    Q_PROPERTY(Type* inScene MEMBER name)                                                                              \
public:                                                                                                                \
    QPointer<Type> name;
#define REFERENCE(Type, name) REFERENCE_AS(Type, name, name)
#define ELEMENT_AS(inScene, name) REFERENCE_AS(QQuickItem, inScene, name)
#define ELEMENT(name) REFERENCE_AS(QQuickItem, name, name)
#define TEMPLATE_AS(inScene, name) REFERENCE_AS(QQmlComponent, inScene, name)
#define TEMPLATE(name) REFERENCE_AS(QQmlComponent, name, name)
#define SETTING_AS(Type, inScene, name, initial)                                                                       \
    Q_PROPERTY(Type inScene MEMBER name)                                                                               \
public:                                                                                                                \
    Type name = initial;
#define SETTING(Type, name, initial) SETTING_AS(Type, name, name, initial)
#define ELEMENTS(name) SETTING(QList<QQuickItem*>, name, {})

/// A value that the scene's bindings follow. Change it with Publish.
#define SHOWN_VALUE(Type, name, initial)                                                                               \
    Q_PROPERTY(Type name MEMBER name NOTIFY published)                                                                 \
public:                                                                                                                \
    Type name = initial;

/// Makes the first living object of the class known as `Class::name` in C++ and as `Class.instance` in QML, from its
/// construction until it is destroyed.
#define SCENE_INSTANCE(Class, name)                                                                                    \
public:                                                                                                                \
    static inline QPointer<Class> name;                                                                                \
    static Dravelin::InstanceAccess* qmlAttachedProperties(QObject* user) {                                            \
        return new Dravelin::InstanceAccess([]() -> QObject* { return name; }, user);                                  \
    }                                                                                                                  \
    Dravelin::InstanceClaim name##Claim{name, this};

// In a .cpp file, inside the namespace: offers a class to scenes, in the QML module of its folder.
#define QML_COMPONENT(Class)                                                                                           \
    static const int registered##Class = qmlRegisterType<Dravelin::Guarded<Class>>(DRAVELIN_QML_MODULE, 1, 0, #Class);
/// For an item, a model or any other object that is no Component.
#define QML_TYPE(Class) static const int registered##Class = qmlRegisterType<Class>(DRAVELIN_QML_MODULE, 1, 0, #Class);
#define QML_SINGLETON_TYPE(Class)                                                                                      \
    static const int registered##Class = qmlRegisterSingletonType<Class>(                                              \
        DRAVELIN_QML_MODULE, 1, 0, #Class, [](QQmlEngine*, QJSEngine*) { return new Class; });

namespace Dravelin {

/// A controller that lives on an element: declared inside a plain Item of a scene, or added by addComponent. The
/// element owns it. An error that leaves a hook, or an operation called from QML, is logged and ends only that call.
class Component : public QObject, public QQmlParserStatus, public ScopeOwner {
    Q_OBJECT
    Q_INTERFACES(QQmlParserStatus)
    Q_PROPERTY(bool enabled READ IsEnabled WRITE SetEnabled)

public:
    Component();
    ~Component() override;

    /// The item it is declared in.
    QQuickItem* element() const { return m_element; }

    /// Enabled, on an element that is shown with all its parents: true from OnShown until OnHidden.
    bool IsActive() const { return m_active; }
    bool IsEnabled() const { return m_enabled; }
    void SetEnabled(bool enabled);

    /// Runs the first step inside this call. The routine ends when the component is hidden or destroyed; a component
    /// that is not active starts none.
    RoutineHandle StartRoutine(Routine routine);
    /// A routine that waits, and then calls `action`.
    RoutineHandle After(RoutineWait wait, Action action);
    void StopAllRoutines();

signals:
    void published();

protected:
    /// Once, when the scene or copy has been put together, hidden or not.
    virtual void OnCreated() {}
    /// Shown and hidden run inside the call that caused them, parents first.
    virtual void OnShown() {}
    /// Once, before the first frame in which it is active.
    virtual void OnStarted() {}
    virtual void OnFrame() {}
    virtual void OnLateFrame() {}
    virtual void OnHidden() {}
    virtual void OnDestroyed() {}
    virtual void OnPaused(bool /*paused*/) {}
    virtual void OnQuitting() {}
    virtual void OnLowMemory() {}

    /// Assigns to a SHOWN_VALUE and lets the scene's bindings follow.
    template <class T>
    void Publish(T& value, std::type_identity_t<T> next) {
        if (value == next)
            return;
        value = std::move(next);
        emit published();
    }

    void classBegin() final;
    void componentComplete() final;

private:
    friend class Lifecycle;

    virtual bool HasFrameHook() const { return true; }
    virtual bool HasLateFrameHook() const { return true; }

    QPointer<QQuickItem> m_element;
    std::vector<RoutineHandle> m_routines;
    quint64 m_order;
    bool m_enabled = true;
    bool m_created = false;
    bool m_active = false;
    bool m_started = false;
    bool m_retired = false;
};

namespace Detail {
void Attach(Component* component, QQuickItem* element);
void Retire(Component* component);
} // namespace Detail

/// The form in which components are made: it catches what their operations throw, runs the last hooks while the object
/// is still whole when Qt itself deletes it, and knows whether frames have anything to run.
template <class T>
class Guarded : public T {
public:
    using T::T;
    ~Guarded() override { Detail::Retire(this); }

    int qt_metacall(QMetaObject::Call call, int index, void** arguments) override {
        try {
            return T::qt_metacall(call, index, arguments);
        } catch (...) {
            Log::CurrentError(T::staticMetaObject.className());
            return -1;
        }
    }

private:
    /// A hook that no class has overridden is still a member of Component.
    template <class Hook>
    static constexpr bool IsOverridden = !std::is_same_v<Hook, void (Component::*)()>;

    bool HasFrameHook() const final { return IsOverridden<decltype(&Guarded::OnFrame)>; }
    bool HasLateFrameHook() const final { return IsOverridden<decltype(&Guarded::OnLateFrame)>; }
};

/// Adds a component to an element from code. Its created and shown hooks have run when this returns.
template <class T>
T* addComponent(QQuickItem* element) {
    if (!element)
        return nullptr;
    T* component = new Guarded<T>;
    Detail::Attach(component, element);
    return component;
}

template <class T>
T* ensureComponent(QQuickItem* element) {
    T* present = componentOf<T>(element);
    return present ? present : addComponent<T>(element);
}

/// What `Class.instance` reads in QML.
class InstanceAccess : public QObject {
    Q_OBJECT
    Q_PROPERTY(QObject* instance READ Instance CONSTANT)

public:
    InstanceAccess(QObject* (*find)(), QObject* user) : QObject(user), m_find(find) {}
    QObject* Instance() const { return m_find(); }

private:
    QObject* (*m_find)();
};

struct InstanceClaim {
    template <class T>
    InstanceClaim(QPointer<T>& instance, T* candidate) {
        if (!instance)
            instance = candidate;
    }
};

} // namespace Dravelin

/// Offers `Class.instance` to scenes.
template <class T>
    requires requires { &T::qmlAttachedProperties; }
class QQmlTypeInfo<Dravelin::Guarded<T>> {
public:
    enum { hasAttachedProperties = 1 };
};
