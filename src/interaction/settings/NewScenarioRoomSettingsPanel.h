#pragma once

#include "engine/scene/Component.h"
#include "protocol/interaction/InteractionCapabilities.h"

namespace Dravelin::NewScenariosClient {

/// The room's settings, in the room lobby. The bridge says who may change them, and takes what is to be sent.
class NewScenarioRoomSettingsPanel : public Component {
    Q_OBJECT
    SCENE_INSTANCE(NewScenarioRoomSettingsPanel, instance)

public:
    void SetDescriptor(const InteractionScenarioCatalogEntry& entry);
    /// What the room has confirmed. False when it cannot be used.
    bool ApplySnapshot(const QString& encoded);
    void Show();
    /// Drops what was not sent.
    void Hide();
    /// The room has refused the change that was sent.
    void NotifyRejected();
    void Clear();
    /// A change was sent, and the room has not answered yet.
    bool Pending() const { return false; }
};

} // namespace Dravelin::NewScenariosClient
