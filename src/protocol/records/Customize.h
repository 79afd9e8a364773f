#pragma once

#include "core/Record.h"

// The items of the older shop. Their groups are 0 avatar, 1 frame, 2 tombstone and 3 emoji, and a picture is the key
// under which it is delivered, such as "avatar/12"; the empty key is no picture.

namespace Dravelin {

/// An item as the older pages show it.
struct Customize {
    int price = 0;
    int Category = 0;
    QString source;
    /// It is on sale.
    bool isActive = false;
    /// Several items of its group may be active at once.
    bool isMultySelect = false;
    int idItem = 0;
};

/// An item as the backend lists it.
struct CustomizeServer {
    int price = 0;
    int Category = 0;
    /// Its place in the picture table.
    int source = 0;
    bool isActive = false;
    bool isMultySelect = false;
    int idItem = 0;

    RECORD(price, Category, source, isActive, isMultySelect, idItem)
};

/// An item of the player, as `LoginData::CustomizationModelStr` lists them.
struct CustomizeConfig {
    int idGroup = 0;
    int idItem = 0;
    bool isBuy = false;
    bool isActive = false;

    RECORD(idGroup, idItem, isBuy, isActive)
};

struct CustomizeImage {
    int Category = 0;
    int idImage = 0;
    QString source;
};

/// The animation that is shown in place of an item's picture.
struct CustomizeCustom {
    int Category = 0;
    QString source;
    int idItem = 0;
};

/// The body of the call of the same name.
struct UpdateCustomization {
    QString username;
    QString Customization;
    QString TokenUser;
    int updateAvatarID = 0;

    RECORD(username, Customization, TokenUser, updateAvatarID)
};

/// The picture table that client and backend share. The backend names its entries by place, so it only ever grows at
/// its end.
QList<CustomizeImage> CustomizationPictures();

} // namespace Dravelin
