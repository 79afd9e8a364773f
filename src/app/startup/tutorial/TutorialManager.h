#pragma once

#include "engine/scene/Component.h"

Q_MOC_INCLUDE("ui/layout/PanelCoseOpenAnimate.h")

namespace Dravelin {

class PanelCoseOpenAnimate;

/// The narrated tour of a first start. It lives on the tour's panel, and hands over to the start-up when it ends.
class TutorialManager : public Component {
    Q_OBJECT
    SCENE_INSTANCE(TutorialManager, instance)
    ELEMENTS(txts)
    ELEMENT(btnNext)
    ELEMENT(btnskip)
    ELEMENT(panelSection1)
    ELEMENT(panelSection2)
    ELEMENT(panelHelp)
    ELEMENT(imgBG)
    REFERENCE(Dravelin::PanelCoseOpenAnimate, panelGameAnimFx)
    SHOWN_VALUE(int, step, -1)
    SHOWN_VALUE(bool, needsMicrophone, false)

public:
    void StartTutorials();
    Q_INVOKABLE void GoToNext();
    Q_INVOKABLE void Skip();
    /// Shows this caption alone; -1 shows none.
    void enableTxt(int id);

protected:
    void OnFrame() override;
    void OnHidden() override { duringTutorial = false; }

private:
    Routine Tour();
    /// Says the step's lines and waits for the next button.
    Routine Step(int number, QStringList lines);
    void Finish();

    bool duringTutorial = false;
    bool rejected = false;
};

} // namespace Dravelin
