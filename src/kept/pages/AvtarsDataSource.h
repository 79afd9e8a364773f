#pragma once

#include "protocol/records/Customize.h"
#include "ui/lists/VirtualRows.h"

namespace Dravelin {

/// Feeds a recycled grid of avatars, whose cells carry a `CustomizationUIRecycle`. The element that holds the grid
/// owns it.
class AvtarsDataSource : public Component {
    Q_OBJECT
    SCENE_INSTANCE(AvtarsDataSource, instance)
    REFERENCE(Dravelin::VirtualRows, recycleViewAvatar)

public:
    void InitData(QList<Customize> Avatars, QList<CustomizeConfig> CustomizConfigUser);
    void ReloadRecycle() { recycleViewAvatar->Reset(GetItemCount()); }
    int GetItemCount() const { return int(avatars.size()); }
    void SetCell(QQuickItem* cell, int index);

protected:
    void OnCreated() override;

private:
    QList<Customize> avatars;
    QList<CustomizeConfig> customizConfigUser;
};

} // namespace Dravelin
