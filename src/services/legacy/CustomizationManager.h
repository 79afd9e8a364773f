#pragma once

#include "engine/scene/Component.h"
#include "protocol/records/Customize.h"

namespace Dravelin {

/// The catalogue of the older shop, with its way of buying and wearing an item. The main scene owns it.
class CustomizationManager : public Component {
    Q_OBJECT
    SCENE_INSTANCE(CustomizationManager, instance)

public:
    CustomizationManager();

    /// The page of the catalogue that is asked for, and the items that are loaded.
    SETTING_AS(int, curentPageAvatars, CurentPageAvatars, 1)
    QList<Customize> Customizes;

    QList<CustomizeCustom> CustomizesCustom;
    QList<CustomizeImage> ImageBinds;
    /// A placeholder for each group.
    QList<CustomizeImage> ImageMisses;

    /// Both fall back on the group's placeholder.
    QString PictureOfItem(int category, int idItem) const;
    QString PictureAt(int category, int place) const;

    /// Buys or wears a listed item, reads the account again and redraws the pages. `isBuy` says that the player owns
    /// it. `onFinishAll` learns whether the backend accepted.
    void SetActiveCustomization(int category, int id, bool isMultiselect, bool isBuy,
                                std::function<void(bool)> onFinishAll);

private:
    QString Placeholder(int category) const;
};

} // namespace Dravelin
