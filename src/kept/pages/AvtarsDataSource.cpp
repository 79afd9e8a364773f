#include "kept/pages/AvtarsDataSource.h"

#include "kept/pages/CustomizationUI.h"

namespace Dravelin {

QML_COMPONENT(AvtarsDataSource)

void AvtarsDataSource::OnCreated() {
    recycleViewAvatar->DrawRow = [this](QQuickItem* cell, int index) { SetCell(cell, index); };
}

void AvtarsDataSource::InitData(QList<Customize> Avatars, QList<CustomizeConfig> CustomizConfigUser) {
    avatars = std::move(Avatars);
    customizConfigUser = std::move(CustomizConfigUser);
    ReloadRecycle();
}

void AvtarsDataSource::SetCell(QQuickItem* cell, int index) {
    componentOf<CustomizationUIRecycle>(cell)->BindUI(avatars[index], customizConfigUser, element());
}

} // namespace Dravelin
