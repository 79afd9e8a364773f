#pragma once

#include "account/Appearance.h"
#include "engine/scene/Component.h"
#include "media/appearance/SelfProfileAppearanceContext.h"

namespace Dravelin {

/// Reads the avatar, frame and tombstone with which the player sits down in a room, and hands them to the network
/// manager whenever it asks.
class RoomSelfAppearance : public Component {
    Q_OBJECT

public:
    void SetSource(std::shared_ptr<ISelfProfileAppearanceSource> value) { m_source = std::move(value); }
    /// None unless all three are known. Never throws.
    std::optional<RoomAppearanceSelection> TryRead() const;

protected:
    void OnCreated() override;

private:
    std::shared_ptr<ISelfProfileAppearanceSource> m_source = std::make_shared<GameSelfProfileAppearanceSource>();
};

} // namespace Dravelin
