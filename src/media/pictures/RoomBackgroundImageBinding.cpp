#include "media/pictures/RoomBackgroundImageBinding.h"

#include "media/pictures/Placeholders.h"

namespace Dravelin {

QML_COMPONENT(RoomBackgroundImageBinding)

bool RoomBackgroundImageBinding::TryBind(QQuickItem* image, int id) {
    auto* binding = componentOf<RoomBackgroundImageBinding>(image);
    if (binding)
        binding->Bind(id);
    return binding;
}

RoomBackgroundImageBinding* RoomBackgroundImageBinding::AttachChoice(QQuickItem* image, int id) {
    if (!image)
        return nullptr;
    auto* sprite = ensureComponent<DeliveredSpriteView>(image);
    sprite->Configure(image, Placeholders::Background());
    auto* catalog = ensureComponent<VisibleCatalogSpriteView>(image);
    catalog->Configure(sprite);
    auto* binding = ensureComponent<RoomBackgroundImageBinding>(image);
    binding->Configure(catalog, false);

    show(image);
    binding->Bind(id);
    return binding;
}

void RoomBackgroundImageBinding::Configure(VisibleCatalogSpriteView* target, bool follow) {
    followActiveRoom = follow;
    MappedImageBinding::Configure(target);
}

std::optional<QString> RoomBackgroundImageBinding::LookUp(const AssetCatalogRegistry& registry) const {
    return registry.TryGetRoomBackgroundKey(m_identity);
}

QString RoomBackgroundImageBinding::UnmappedMessage() const {
    return QString("Unknown room background runtime ID: %1").arg(m_identity);
}

void RoomBackgroundImageBinding::ReportUnmapped() {
    static Throttle nextToast(3);
    Warn("RoomBackground", nextToast,
         "تصویر پس‌زمینه بارگذاری نشد؛ دوباره تلاش کنید.");
}

void RoomBackgroundImageBinding::OnShown() {
    Follow();
    MappedImageBinding::OnShown();
}

void RoomBackgroundImageBinding::OnFrame() {
    if (m_nextFollow.Pass())
        Follow();
    MappedImageBinding::OnFrame();
}

void RoomBackgroundImageBinding::Follow() {
    if (const auto id = followActiveRoom ? ActiveRoomBackground() : std::nullopt)
        Bind(*id);
}

} // namespace Dravelin
