#pragma once

#include "core/MainThread.h"

#include <QColor>
#include <QImage>
#include <QQuickItem>
#include <QVariant>

class QQmlComponent;

// Working on the elements of a scene. For an absent element every function does nothing, or answers an empty value.
// Setting a value never fires the signals that stand for the player's doing (toggled, moved, textEdited, activated).

namespace Dravelin {

class Component;

void setShown(QQuickItem* element, bool shown);
void show(QQuickItem* element);
void hide(QQuickItem* element);
/// Shown along with all its parents, in the window.
bool isShown(const QQuickItem* element);
/// Its own flag, whatever its parents are.
bool isShownItself(const QQuickItem* element);

/// Any property by name. Naming one that the element lacks is logged as a warning.
void setValue(QObject* element, const char* property, const QVariant& value);
QVariant valueOf(const QObject* element, const char* property);

void setText(QQuickItem* element, const QString& text);
QString textOf(const QQuickItem* element);
/// For a RichLabel, which shows only the harmless part of the text's markup.
void setRichText(QQuickItem* element, const QString& text);
void setColour(QQuickItem* element, const QColor& colour);
void setChecked(QQuickItem* element, bool checked);
bool isChecked(const QQuickItem* element);
/// The "value" of a slider or progress bar.
void setNumber(QQuickItem* element, double number);
double numberOf(const QQuickItem* element);
void setInteractable(QQuickItem* element, bool interactable);
void setOpacity(QQuickItem* element, double opacity);
void setScale(QQuickItem* element, double scale);
/// For a Picture, or any element with an "image" property.
void setPicture(QQuickItem* element, const QImage& picture);
/// For a DeliveredPicture, or any object with a "key" property: the picture's key, such as "avatar/12".
void setPictureKey(QObject* element, const QString& key);

/// Adds a handler for the element's signal of that name, beside those bound in the scene, while `owner` lives.
void addHandler(QObject* element, const char* signal, QObject* owner, Action handler);
void onClick(QQuickItem* button, QObject* owner, Action handler);
/// Removes the handlers added from code; those bound in the scene stay.
void removeHandlers(QObject* element);

/// Makes it the first among its siblings.
void sendToBack(QQuickItem* element);
/// Hands it to a new parent, which then owns it; its x and y stay as they are.
void moveUnder(QQuickItem* element, QQuickItem* parent);

/// Places in the design area: 1080 wide, from the top left, y downwards.
QPointF centreOf(const QQuickItem* element);
QRectF boundsOf(const QQuickItem* element);
void moveCentreTo(QQuickItem* element, QPointF place);
/// Everything shown under a place of the design area, front first.
QList<QQuickItem*> elementsAt(QPointF place);
/// Whether `element` is drawn over `other`.
bool isInFrontOf(const QQuickItem* element, const QQuickItem* other);
/// Settles the rows, columns and layouts in and below the element now, instead of at the end of the frame.
void layOutNow(QQuickItem* element);
/// The first element at or below `root` with that objectName, shown or not.
QQuickItem* findElement(QQuickItem* root, const QString& name);

/// Makes a copy of a template under `parent`. Its components were created, and shown if it is, when this returns.
/// A missing template or parent gives none.
QQuickItem* instantiate(QQmlComponent* from, QQuickItem* parent, const QVariantMap& properties = {});
/// Makes a copy of a QML file, named by its module and its path in the module's folder: "Ui/Confirmation",
/// "Table/cards/GameCard".
QQuickItem* instantiate(const QString& path, QQuickItem* parent, const QVariantMap& properties = {});

/// Hides and detaches at once, and pointers to it and to all components in it read as absent; it is freed later, so a
/// row may remove itself as the last thing in its own click. Not for the rows of a ListView or Repeater.
void destroy(QQuickItem* element);
void destroy(Component* component);
void destroyChildren(QQuickItem* parent);

/// The first component of a class on the element itself.
template <class T>
T* componentOf(const QQuickItem* element) {
    return element ? element->findChild<T*>(QString(), Qt::FindDirectChildrenOnly) : nullptr;
}

/// The first component of a class on the element or the nearest of its parents.
template <class T>
T* componentInParents(const QQuickItem* element) {
    for (; element; element = element->parentItem())
        if (T* found = componentOf<T>(element))
            return found;
    return nullptr;
}

/// All components of a class on the element and below it, shown or not, parents first.
template <class T>
QList<T*> componentsInChildren(const QQuickItem* element) {
    if (!element)
        return {};
    QList<T*> found = element->findChildren<T*>(QString(), Qt::FindDirectChildrenOnly);
    for (const QQuickItem* child : element->childItems())
        found += componentsInChildren<T>(child);
    return found;
}

template <class T>
T* componentInChildren(const QQuickItem* element) {
    return componentsInChildren<T>(element).value(0);
}

} // namespace Dravelin
