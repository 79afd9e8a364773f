#pragma once

#include "engine/scene/PictureItem.h"

namespace Dravelin::NewScenariosClient {

/// The picture of an ability or an option, by its id. With -1 it draws nothing.
class AbilityPicture : public PictureItem {
    Q_OBJECT
    Q_PROPERTY(int imageId READ ImageId WRITE SetImageId NOTIFY imageIdChanged)

public:
    using PictureItem::PictureItem;

    int ImageId() const { return m_imageId; }
    void SetImageId(int id);

signals:
    void imageIdChanged();

private:
    int m_imageId = -1;
};

} // namespace Dravelin::NewScenariosClient
