#pragma once

#include "engine/scene/Component.h"
#include "protocol/records/Profiles.h"

namespace Dravelin {
class CustomizationSessionCoordinator;
}

namespace Dravelin::Social {

/// Tells the title and the frame of the player on a card. On one's own card the frame follows what one puts on.
class PublicProfileDecorations : public Component {
    Q_OBJECT
    /// The backend has sent a title and a frame at all.
    SHOWN_VALUE(bool, isKnown, false)
    SHOWN_VALUE(QString, title, {})
    /// The frame's key in asset delivery; empty without a frame.
    SHOWN_VALUE(QString, frame, {})

public:
    void Bind(const profileUser& player);

protected:
    void OnShown() override;
    void OnHidden() override;

private:
    void FollowOwnFrame();

    int m_player = 0;
    QPointer<CustomizationSessionCoordinator> m_source;
};

} // namespace Dravelin::Social
