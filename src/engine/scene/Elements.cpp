#include "engine/scene/Elements.h"

#include "engine/scene/Component.h"
#include "engine/scene/Lifecycle.h"
#include "engine/scene/Stage.h"

#include <QQmlContext>
#include <QQmlIncubator>
#include <private/qqmlcontextdata_p.h>
#include <private/qqmldata_p.h>
#include <private/qquickitem_p.h>

#include <ranges>

namespace Dravelin {

/// One handler added from code; a child of its element.
class CodeHandler : public QObject {
    Q_OBJECT

public:
    CodeHandler(QObject* element, Action action) : QObject(element), m_action(std::move(action)) {}

    /// Runs a copy, since the action may remove this handler.
    Q_SLOT void Run() { RunGuarded("handler", Action(m_action)); }

private:
    Action m_action;
};

namespace {

/// Makes every QPointer to the object read null now, although the object is freed later.
void ReadAsGone(QObject* object) {
    auto* count = QtSharedPointer::ExternalRefCountData::getAndRef(object);
    count->strongref.storeRelaxed(0);
    if (!count->weakref.deref())
        delete count;
}

/// Every copy of a template has a context of its own, which is no child of the one it stands in.
void ClearContextsOfCopies(const QQuickItem* item) {
    const QQmlData* data = QQmlData::get(item);
    if (data && data->outerContext && data->outerContext->contextObject() == item)
        data->outerContext->clearContextRecursively();
    for (const QQuickItem* child : item->childItems())
        ClearContextsOfCopies(child);
}

/// Those that read `parent` would fail once the element is detached.
void EndBindings(QQuickItem* element) {
    ClearContextsOfCopies(element);
    if (QQmlData* data = QQmlData::get(element))
        data->isQueuedForDeletion = true;
}

/// Puts the copy of a template under its parent before its bindings run. A template that makes a copy by itself keeps
/// all that it needed for that until it makes the next.
class Copying : public QQmlIncubator {
public:
    explicit Copying(QQuickItem* parent) : QQmlIncubator(Synchronous), m_parent(parent) {}

    QPointer<QQuickItem> copy;

protected:
    void setInitialState(QObject* made) override {
        QQmlEngine::setObjectOwnership(made, QQmlEngine::CppOwnership);
        copy = qobject_cast<QQuickItem*>(made);
        moveUnder(copy, m_parent);
    }

private:
    QQuickItem* m_parent;
};

/// The children from back to front. Those with a `z` below zero lie behind the parent itself.
QList<QQuickItem*> PaintOrder(const QQuickItem* parent) {
    return QQuickItemPrivate::get(parent)->paintOrderChildItems();
}

void CollectAt(QQuickItem* item, QPointF inScene, QList<QQuickItem*>& found) {
    const bool hit = item->contains(item->mapFromScene(inScene));
    if (!item->isVisible() || (item->clip() && !hit))
        return;
    const QList<QQuickItem*> children = PaintOrder(item);
    auto child = children.crbegin();
    for (; child != children.crend() && (*child)->z() >= 0; ++child)
        CollectAt(*child, inScene, found);
    if (hit)
        found += item;
    for (; child != children.crend(); ++child)
        CollectAt(*child, inScene, found);
}

/// Its place among its siblings at every level, from the root down.
std::vector<qsizetype> PaintPath(const QQuickItem* item) {
    std::vector<qsizetype> path;
    for (; item->parentItem(); item = item->parentItem())
        path.push_back(PaintOrder(item->parentItem()).indexOf(item));
    std::ranges::reverse(path);
    return path;
}

} // namespace

void setShown(QQuickItem* element, bool shown) {
    if (element)
        element->setVisible(shown);
}

void show(QQuickItem* element) {
    setShown(element, true);
}

void hide(QQuickItem* element) {
    setShown(element, false);
}

bool isShown(const QQuickItem* element) {
    return element && element->isVisible() && element->window();
}

bool isShownItself(const QQuickItem* element) {
    return element && QQuickItemPrivate::get(element)->explicitVisible;
}

void setValue(QObject* element, const char* property, const QVariant& value) {
    if (!element || QQmlData::wasDeleted(element))
        return;
    const QMetaObject* type = element->metaObject();
    if (!type->property(type->indexOfProperty(property)).write(element, value))
        qWarning("Cannot set \"%s\" of a %s.", property, type->className());
}

QVariant valueOf(const QObject* element, const char* property) {
    return element && !QQmlData::wasDeleted(element) ? element->property(property) : QVariant();
}

void setText(QQuickItem* element, const QString& text) {
    setValue(element, "text", text);
}

QString textOf(const QQuickItem* element) {
    return valueOf(element, "text").toString();
}

void setRichText(QQuickItem* element, const QString& text) {
    setValue(element, "source", text);
}

void setColour(QQuickItem* element, const QColor& colour) {
    setValue(element, "color", colour);
}

void setChecked(QQuickItem* element, bool checked) {
    setValue(element, "checked", checked);
}

bool isChecked(const QQuickItem* element) {
    return valueOf(element, "checked").toBool();
}

void setNumber(QQuickItem* element, double number) {
    setValue(element, "value", number);
}

double numberOf(const QQuickItem* element) {
    return valueOf(element, "value").toDouble();
}

void setInteractable(QQuickItem* element, bool interactable) {
    if (element)
        element->setEnabled(interactable);
}

void setOpacity(QQuickItem* element, double opacity) {
    if (element)
        element->setOpacity(opacity);
}

void setScale(QQuickItem* element, double scale) {
    if (element)
        element->setScale(scale);
}

void setPicture(QQuickItem* element, const QImage& picture) {
    setValue(element, "image", picture);
}

void setPictureKey(QObject* element, const QString& key) {
    setValue(element, "key", key);
}

void addHandler(QObject* element, const char* signal, QObject* owner, Action handler) {
    if (!element)
        return;
    const QMetaObject* type = element->metaObject();
    for (int index = type->methodCount() - 1; index >= 0; --index) {
        const QMetaMethod method = type->method(index);
        if (method.methodType() != QMetaMethod::Signal || method.name() != signal)
            continue;
        auto* receiver = new CodeHandler(element, [alive = QPointer(owner), handler = std::move(handler)] {
            if (alive)
                handler();
        });
        const QMetaObject& receiverType = CodeHandler::staticMetaObject;
        QObject::connect(element, method, receiver, receiverType.method(receiverType.indexOfSlot("Run()")));
        QObject::connect(owner, &QObject::destroyed, receiver, &QObject::deleteLater);
        return;
    }
    qWarning("A %s has no signal \"%s\".", type->className(), signal);
}

void onClick(QQuickItem* button, QObject* owner, Action handler) {
    addHandler(button, "clicked", owner, std::move(handler));
}

void removeHandlers(QObject* element) {
    if (element)
        qDeleteAll(element->findChildren<CodeHandler*>(QString(), Qt::FindDirectChildrenOnly));
}

void sendToBack(QQuickItem* element) {
    if (!element || !element->parentItem())
        return;
    if (const QQuickItem* first = element->parentItem()->childItems().first(); first != element)
        element->stackBefore(first);
}

void moveUnder(QQuickItem* element, QQuickItem* parent) {
    if (!element || !parent)
        return;
    element->setParent(parent);
    element->setParentItem(parent);
}

QRectF boundsOf(const QQuickItem* element) {
    if (!element)
        return {};
    return element->mapRectToItem(Stage::Current().DesignArea(), QRectF(QPointF(), element->size()));
}

QPointF centreOf(const QQuickItem* element) {
    return boundsOf(element).center();
}

void moveCentreTo(QQuickItem* element, QPointF place) {
    if (!element || !element->parentItem())
        return;
    const QQuickItem* parent = element->parentItem();
    const QPointF centre = element->mapToItem(parent, QPointF(element->width(), element->height()) / 2);
    element->setPosition(element->position() + parent->mapFromItem(Stage::Current().DesignArea(), place) - centre);
}

QList<QQuickItem*> elementsAt(QPointF place) {
    QQuickItem* area = Stage::Current().DesignArea();
    QList<QQuickItem*> found;
    CollectAt(area, area->mapToScene(place), found);
    return found;
}

bool isInFrontOf(const QQuickItem* element, const QQuickItem* other) {
    return element && other && PaintPath(element) > PaintPath(other);
}

void layOutNow(QQuickItem* element) {
    if (!element)
        return;
    for (QQuickItem* child : element->childItems())
        layOutNow(child);
    element->ensurePolished();
}

QQuickItem* findElement(QQuickItem* root, const QString& name) {
    if (!root || root->objectName() == name)
        return root;
    for (QQuickItem* child : root->childItems())
        if (QQuickItem* found = findElement(child, name))
            return found;
    return nullptr;
}

QQuickItem* instantiate(QQmlComponent* from, QQuickItem* parent, const QVariantMap& properties) {
    if (!from || !parent)
        return nullptr;
    Copying copying(parent);
    {
        const Lifecycle::Assembly assembly;
        copying.setInitialProperties(properties);
        from->create(copying, from->creationContext());
        if (!copying.isReady()) {
            for (const QQmlError& error : copying.errors())
                qWarning("Cannot copy a template: %s", qUtf8Printable(error.toString()));
            delete copying.copy;
        }
    }
    return copying.copy;
}

QQuickItem* instantiate(const QString& path, QQuickItem* parent, const QVariantMap& properties) {
    return instantiate(Stage::Current().Template(path), parent, properties);
}

void destroy(QQuickItem* element) {
    const QPointer<QQuickItem> alive(element);
    hide(alive);
    const QList<Component*> components = componentsInChildren<Component>(alive);
    for (Component* component : components)
        Detail::Retire(component);
    if (!alive)
        return;
    EndBindings(element);
    element->setParentItem(nullptr);
    for (Component* component : components)
        ReadAsGone(component);
    ReadAsGone(element);
    element->deleteLater();
}

void destroy(Component* component) {
    if (!component)
        return;
    Detail::Retire(component);
    component->setParent(nullptr);
    ReadAsGone(component);
    component->deleteLater();
}

void destroyChildren(QQuickItem* parent) {
    if (!parent)
        return;
    const QList<QQuickItem*> children = parent->childItems();
    for (QQuickItem* child : children | std::views::reverse)
        destroy(child);
}

} // namespace Dravelin

#include "Elements.moc"
