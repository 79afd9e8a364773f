#pragma once

#include "engine/scene/Component.h"

namespace Dravelin {

/// What the rows of a recycled list share, whatever their record.
class RecycleItem : public Component {
    Q_OBJECT

public:
    /// Runs once, after the row's template was copied.
    virtual void InitReferences() { element()->setTransformOrigin(QQuickItem::TopLeft); }
};

/// The controller on the root of a row that shows one record.
template <class T>
class RecycleItemGeneric : public RecycleItem {
public:
    virtual void Bind(const T& /*data*/) {}

    /// Shows the record and gives the height that the row then has.
    virtual qreal BindAndSize(const T& data) {
        Bind(data);
        layOutNow(element());
        return element()->height();
    }
};

} // namespace Dravelin
