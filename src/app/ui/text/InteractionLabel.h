#pragma once

#include "engine/Component.h"

namespace Dravelin {

/// Writes sanitised texts into the labels it is given; it owns neither.
class InteractionLabel : public Component {
    Q_OBJECT
    ELEMENT_AS(legacy, Legacy)
    ELEMENT_AS(styled, Styled)

public:
    Q_INVOKABLE void SetText(const QString& value);
    Q_INVOKABLE void SetRichText(const QString& value);
    /// Takes a result of InteractionText.
    void Assign(const QString& value, bool rich);

    /// The same for a label without this component.
    static void AssignTo(QQuickItem* label, const QString& value, bool rich);
};

} // namespace Dravelin
