#pragma once

#include "engine/scene/Component.h"

#include <limits>

namespace Dravelin {

/// Shows one chair design on a DeliveredPicture, which owns it. Old and new chairs alike come as delivered art.
class RoomChairImage : public Component {
    Q_OBJECT

public:
    /// Finds or adds the component. With `followRoom` the picture goes on to show whichever chair the room has.
    static void Bind(QQuickItem* target, int id, bool followRoom);

    /// An unknown id shows nothing.
    void Set(int id);
    int Identity() const { return identity; }
    QString Key() const;

protected:
    void OnLateFrame() override;

private:
    int identity = std::numeric_limits<int>::min();
    bool follow = false;
};

} // namespace Dravelin
