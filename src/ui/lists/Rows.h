#pragma once

#include "engine/scene/Component.h"

namespace Dravelin {

/// Makes a copy of a row template under `parent` and gives the controller on its root. Throws when there is none.
template <class Row>
Row& AddRow(QQmlComponent* from, QQuickItem* parent) {
    Row* row = componentOf<Row>(instantiate(from, parent));
    if (!row)
        throw std::logic_error(std::string("The scene gives no template of ") + Row::staticMetaObject.className());
    return *row;
}

} // namespace Dravelin
