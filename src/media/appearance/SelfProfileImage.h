#pragma once

#include "media/appearance/SelfProfileAppearancePresenter.h"

namespace Dravelin {

/// One place where the player's own avatar or frame is shown.
class SelfProfileImage : public Component {
    Q_OBJECT

public:
    enum SelfProfileImageSlot { Avatar, Frame };
    Q_ENUM(SelfProfileImageSlot)

    REFERENCE(Dravelin::SelfProfileAppearancePresenter, presenter)
    REFERENCE(Dravelin::DeliveredSpriteView, view)
    SETTING(SelfProfileImageSlot, slot, Avatar)

    void Configure(SelfProfileAppearancePresenter* owner, DeliveredSpriteView* target, SelfProfileImageSlot part);

protected:
    void OnShown() override;
    void OnHidden() override;
};

} // namespace Dravelin
