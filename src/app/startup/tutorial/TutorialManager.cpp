/*
 * Runs the first-start tour as one routine that lays out the panels for a step, then waits inside
 * Step until GoToNext sets the shared flag. Both the last step and Skip end in Finish, which
 * records the first run and goes on to the start-up.
 */
#include "app/startup/tutorial/TutorialManager.h"

#include "app/startup/GameManager.h"
#include "app/startup/RequestPermissionScript.h"
#include "settings/Dal.h"
#include "shell/UIManager.h"
#include "shell/audio/Narator.h"
#include "ui/Toast.h"
#include "ui/layout/PanelCoseOpenAnimate.h"

namespace Dravelin {

QML_COMPONENT(TutorialManager)

void TutorialManager::StartTutorials() {
    hide(btnskip);
    if (duringTutorial)
        return;
    duringTutorial = true;
    hide(panelSection1);
    hide(panelSection2);
    StartRoutine(Tour());
}

Routine TutorialManager::Tour() {
    enableTxt(0);
    co_await Step(1, {"16", "17", "19"});

    // Skipping is offered only from here, once GoToNext has let the user past the microphone check
    // of step 1.
    show(btnskip);
    enableTxt(1);
    co_await Step(2, {"20"});

    show(panelSection1);
    setOpacity(imgBG, 0.1);
    enableTxt(-1);
    panelGameAnimFx->OpenClose();
    co_await Step(3, {"21", "22"});

    panelGameAnimFx->OpenClose();
    show(panelHelp);
    hide(panelSection1);
    show(panelSection2);
    co_await Step(4, {"23"});

    hide(panelSection2);
    hide(panelHelp);
    show(UIManager::instance->panelSettings);
    co_await Step(5, {"24"});

    hide(UIManager::instance->panelSettings);
    setOpacity(imgBG, 0.9);
    enableTxt(2);
    co_await Step(6, {"25", "26"});

    Publish(step, 7);
    hide(btnNext);
    enableTxt(-1);
    Finish();
}

Routine TutorialManager::Step(int number, QStringList lines) {
    Publish(step, number);
    // Cleared before the wait, or the press that ended the previous step would end this one too.
    rejected = false;
    // Every later step follows a GoToNext that stopped the narrator.
    if (number > 1)
        Narator::instance->SetStop(false);
    Narator::instance->playSequently(lines);
    show(btnNext);
    co_await Until([this] { return rejected; });
}

void TutorialManager::GoToNext() {
    if (step == 1 && !RequestPermissionScript::CheckMicPermision()) {
        Toast::Show("دسترسی میکروفن باید فعال گردد!");
        return;
    }
    rejected = true;
    Narator::instance->Stop();
}

void TutorialManager::Skip() {
    // OpenClose toggles, so calling it on a closed panel would open it.
    if (isShown(panelGameAnimFx->element()))
        panelGameAnimFx->OpenClose();
    hide(panelHelp);
    hide(UIManager::instance->panelSettings);
    Narator::instance->Stop();
    Finish();
}

void TutorialManager::Finish() {
    Narator::instance->SetStop(false);
    Dal::setFirstRun(1);
    GameManager::instance->RunStartup();
    hide(UIManager::instance->panelFirstRun);
}

void TutorialManager::enableTxt(int id) {
    for (int index = 0; index < txts.size(); ++index)
        setShown(txts[index], index == id);
}

void TutorialManager::OnFrame() {
    // Asked again each frame, so the hint goes away once permission is granted; outside step 1 the
    // permission is not queried.
    Publish(needsMicrophone, step == 1 && !RequestPermissionScript::CheckMicPermision());
}

} // namespace Dravelin
