#pragma once

#include "engine/scene/Component.h"

namespace Dravelin {

/// One numbered chair, placed and owned by the room layout. Its template turns the picture towards the table by its
/// row.
class ChairItem : public Component {
    Q_OBJECT
    ELEMENT(txtNumber)
    ELEMENT(imgChair)
    Q_PROPERTY(int row MEMBER GroupArrange NOTIFY published)
    Q_PROPERTY(bool isLeftSide READ getIsLeftSide NOTIFY published)

public:
    /// The seat id + 1.
    int Number = -1;
    int GroupArrange = -1;

    void Bind(int idInRoom, int group);
    void ReLight();
    /// Whether the number stands at the chair's left.
    bool getIsLeftSide() const;
};

} // namespace Dravelin
