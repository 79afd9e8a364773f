/*
 * Registers with its presenter at the end of the frame in which it is shown, and empties its view
 * when it is hidden or configured anew.
 */
#include "media/appearance/SelfProfileImage.h"

namespace Dravelin {

QML_COMPONENT(SelfProfileImage)

void SelfProfileImage::Configure(SelfProfileAppearancePresenter* owner, DeliveredSpriteView* target,
                                 SelfProfileImageSlot part) {
    // Empties the old view while the field still points to it.
    OnHidden();
    presenter = owner;
    view = target;
    slot = part;
    if (IsActive())
        OnShown();
}

void SelfProfileImage::OnShown() {
    // The view may be shown only after this component.
    After(EndOfFrame(), [this] {
        if (presenter && view && view->IsActive())
            presenter->Show(this);
    });
}

void SelfProfileImage::OnHidden() {
    if (view)
        view->Clear();
}

} // namespace Dravelin
