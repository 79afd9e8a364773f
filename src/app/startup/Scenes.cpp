#include "app/startup/Scenes.h"

#include "app/startup/boot/ObbDownloader.h"
#include "assets/DevelopmentSettings.h"
#include "core/Setting.h"
#include "engine/scene/Stage.h"

namespace Dravelin {

void ShowFirstScene(Stage& stage) {
    if (Setting<DevelopmentSettings>().assetPreview) {
        stage.ShowScene(stage.Template("Media/preview/AssetDeliveryPreview"));
        return;
    }
    const QString bootScene = "App/startup/boot/BootScene";
    stage.NameScene("StartScene", bootScene);
    stage.NameScene("mainScene", "App/startup/MainScene");
    const bool hasExpansion = !Setting<ExpansionSettings>().obbUrl.isEmpty();
    stage.ShowScene(stage.Template(hasExpansion ? "App/startup/boot/ExpansionScene" : bootScene));
}

} // namespace Dravelin
