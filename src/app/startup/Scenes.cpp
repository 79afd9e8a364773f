#include "app/startup/Scenes.h"

#include "app/startup/boot/ObbDownloader.h"
#include "assets/DevelopmentSettings.h"
#include "engine/Setting.h"
#include "engine/Stage.h"

namespace Dravelin {

void ShowFirstScene(Stage& stage) {
    if (Setting<DevelopmentSettings>().assetPreview) {
        stage.ShowScene(stage.Template("Media/preview/AssetDeliveryPreview"));
        return;
    }
    const QString bootScene = "Startup/boot/BootScene";
    stage.NameScene("StartScene", bootScene);
    stage.NameScene("mainScene", "Startup/MainScene");
    const bool hasExpansion = !Setting<ExpansionSettings>().obbUrl.isEmpty();
    stage.ShowScene(stage.Template(hasExpansion ? "Startup/boot/ExpansionScene" : bootScene));
}

} // namespace Dravelin
