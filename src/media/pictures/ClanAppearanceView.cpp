#include "media/pictures/ClanAppearanceView.h"

namespace Dravelin {

QML_COMPONENT(ClanAppearanceView)

QString ClanAppearanceView::Key(bool isBanner, const QString& id) {
    bool isNumber = false;
    const int number = id.toInt(&isNumber);
    return QString(isBanner ? "clan/banner/" : "clan/avatar/") +
           (isNumber && number >= 0 ? QString::number(number) : "invalid");
}

void ClanAppearanceView::Configure(VisibleCatalogSpriteView* avatarView, VisibleCatalogSpriteView* bannerView) {
    avatar = avatarView;
    banner = bannerView;
}

void ClanAppearanceView::Bind(const QString& avatarId, const QString& bannerId) {
    BindAvatar(avatarId);
    BindBanner(bannerId);
}

void ClanAppearanceView::BindAvatar(const QString& id) {
    if (avatar)
        avatar->Bind(Key(false, id));
}

void ClanAppearanceView::BindBanner(const QString& id) {
    if (banner)
        banner->Bind(Key(true, id));
}

void ClanAppearanceView::Clear() {
    for (VisibleCatalogSpriteView* picture : {avatar.get(), banner.get()})
        if (picture)
            picture->Clear();
}

} // namespace Dravelin
