#pragma once

#include "engine/scene/Component.h"
#include "net/Neighbours.h"
#include "scenarios/client/InteractionClientController.h"

namespace Dravelin::NewScenariosClient {

struct InteractionScenarioCatalogEntry;

/// What a room of one scenario can be made from. With an error, which is for the player, none can be made yet.
struct CreationDefinition {
    /// None for a scenario without settings. It holds until the catalogue's next change.
    const InteractionScenarioCatalogEntry* entry = nullptr;
    bool configured = false;
    /// The lobby takes fractions of a second.
    bool precise = false;
    QString error;
};

/// Joins the newer scenarios to the links and to the classic screens. The main scene holds the one instance; the static
/// operations do nothing without it. What NetworkManager's neighbours offer is asked for there.
class NewScenarioClientBridge : public Component, public ScenarioNeighbour {
    Q_OBJECT
    SCENE_INSTANCE(NewScenarioClientBridge, Active)

public:
    /// The present room has settings: it plays a newer scenario, or a classic one that can be set.
    static bool ConfigurableRoom();
    static bool CanEditRoomSettings();
    static void ShowRoomSettings();
    /// Takes a whole message. It goes out only while the player may change the settings.
    static void SendRoomSettings(const QString& message);

    /// Rises with every new lobby link: what was drafted on an older catalogue is void.
    static int CreationCatalogGeneration();
    /// With `refresh`, also when the details are known already.
    static void RequestCreationDetails(int scenario, bool refresh);
    static bool IsCreationDetailsPending(int scenario);
    /// Asks for the details that are missing.
    static CreationDefinition TryGetCreationDefinition(int scenario);

    static void RequestResultPage(int page);
    /// Tells the player why something was refused.
    static void ShowError(const QString& code);

private:
    InteractionClientController m_controller;
};

} // namespace Dravelin::NewScenariosClient
