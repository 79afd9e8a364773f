#pragma once

namespace Dravelin {

class Stage;

/// Names the client's scenes on the stage and shows the first: the expansion file's if the deployment has one, and else
/// the boot scene.
void ShowFirstScene(Stage& stage);

} // namespace Dravelin
