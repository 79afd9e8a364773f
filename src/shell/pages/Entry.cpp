#include "shell/pages/Entry.h"

namespace Dravelin {

QML_COMPONENT(Entry)

void Entry::OnCreated() {
    m_isReady = true;
    SetPlace(m_place);
}

void Entry::SetPlace(QQuickItem* place) {
    m_place = place;
    if (!m_isReady || (m_copy && m_copy->parentItem() == place))
        return;
    destroy(m_copy);
    m_copy = instantiate(content, place);
    if (!m_copy)
        return;
    const QList<Entry*> living = Living<Entry>::All();
    const auto next = std::find_if(living.cbegin() + living.indexOf(this) + 1, living.cend(), [&](const Entry* other) {
        return other->m_copy && other->m_copy->parentItem() == place;
    });
    if (next != living.cend())
        m_copy->stackBefore((*next)->m_copy);
}

} // namespace Dravelin
