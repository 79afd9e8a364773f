#pragma once

#include "engine/scene/Component.h"

namespace Dravelin {

/// A component that writes its hooks into one list, and does in them what a test asks.
class Probe : public Component {
    Q_OBJECT
    SCENE_INSTANCE(Probe, instance)
    SETTING(QString, name, {})
    ELEMENT(label)
    TEMPLATE(row)
    REFERENCE(Dravelin::Probe, friendly)
    SHOWN_VALUE(int, count, 0)

public:
    static inline QStringList hooks;

    Q_INVOKABLE void Fail() { throw std::logic_error("on purpose"); }
    Q_INVOKABLE void RemoveSelf() { destroy(element()); }
    Q_INVOKABLE void Count() { Publish(count, count + 1); }

    Action whenShown;

protected:
    void OnCreated() override { hooks += name + " created"; }
    void OnStarted() override { hooks += name + " started"; }
    void OnFrame() override { hooks += name + " frame"; }
    void OnLateFrame() override { hooks += name + " late"; }
    void OnHidden() override { hooks += name + " hidden"; }
    void OnDestroyed() override { hooks += name + " destroyed"; }
    void OnShown() override {
        hooks += name + " shown";
        if (whenShown)
            whenShown();
    }
};

} // namespace Dravelin
