#pragma once

#include "media/pictures/VisibleCatalogSpriteView.h"

namespace Dravelin {

/// Shows a clan's avatar and banner.
class ClanAppearanceView : public Component {
    Q_OBJECT
    REFERENCE(Dravelin::VisibleCatalogSpriteView, avatar)
    REFERENCE(Dravelin::VisibleCatalogSpriteView, banner)

public:
    /// An id that is negative or no number gives a key that no manifest has.
    static QString Key(bool isBanner, const QString& id);
    static QString Key(bool isBanner, int id) { return Key(isBanner, QString::number(id)); }

    void Configure(VisibleCatalogSpriteView* avatarView, VisibleCatalogSpriteView* bannerView);
    Q_INVOKABLE void Bind(const QString& avatarId, const QString& bannerId);
    Q_INVOKABLE void BindAvatar(const QString& id);
    Q_INVOKABLE void BindBanner(const QString& id);
    void Clear();
};

} // namespace Dravelin
