#include "engine/scene/References.h"

#include "engine/scene/Component.h"

#include <QQmlInfo>
#include <QQmlProperty>

namespace Dravelin {

QML_TYPE(References)

void References::componentComplete() {
    if (!m_target) {
        qmlWarning(this) << "The target is absent, so nobody gets these references.";
        return;
    }
    const QMetaObject* declared = metaObject();
    for (int index = staticMetaObject.propertyCount(); index < declared->propertyCount(); ++index) {
        const QMetaProperty reference = declared->property(index);
        if (!QQmlProperty::write(m_target, reference.name(), reference.read(this)))
            qWarning("Cannot fill \"%s\" of a %s.", reference.name(), m_target->metaObject()->className());
    }
}

} // namespace Dravelin
