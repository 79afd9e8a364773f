#include "shell/pages/Page.h"

namespace Dravelin {

QML_COMPONENT(Page)
QML_COMPONENT(PageStack)

void Page::OnCreated() {
    if (!source.isEmpty())
        return;
    if (!m_item)
        m_item = element();
    m_item->setZ(layer);
}

QVariant Page::Open() {
    Make();
    show(m_item);
    return Item();
}

QVariant Page::Make() {
    if (!holder && PageStack::instance)
        holder = PageStack::instance->element();
    if (!m_item && !source.isEmpty() && holder) {
        m_item = instantiate(source, holder, {{"visible", false}, {"z", layer}});
        emit published();
    }
    if (m_item && m_item != m_item->parentItem()->childItems().last())
        m_item->stackAfter(m_item->parentItem()->childItems().last());
    return Item();
}

bool Page::IsInFront() const {
    if (!isShown(m_item))
        return false;
    const QList<QQuickItem*> siblings = m_item->parentItem()->childItems();
    return std::ranges::none_of(Living<Page>::All(), [&](const Page* other) {
        return other->layer == layer && isShown(other->m_item) &&
               siblings.indexOf(other->m_item) > siblings.indexOf(m_item);
    });
}

void Page::Discard() {
    if (source.isEmpty() || !m_item)
        return;
    destroy(m_item);
    emit published();
}

void Page::Tell(Event event) {
    const QList<Page*> living = Living<Page>::All();
    const QList<QPointer<Page>> pages(living.cbegin(), living.cend());
    for (const QPointer<Page>& page : pages) {
        if (!page)
            continue;
        if (page->closedBy & event)
            page->Close();
        if (event == SignOut)
            page->Discard();
    }
}

} // namespace Dravelin
