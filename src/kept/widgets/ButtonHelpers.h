#pragma once

#include "engine/scene/Component.h"

namespace Dravelin {

/// Passes the clicks of the button it is declared in on to another.
class CallPreviousButtonClick : public Component {
    Q_OBJECT
    ELEMENT(targetButton)

protected:
    void OnCreated() override;
};

/// A button with one picture for on and one for off.
class BtnStateUIBinder : public Component {
    Q_OBJECT
    ELEMENT(imgTrue)
    ELEMENT_AS(imgFalse, ImgFalse)

public:
    bool State = true;

    void SetState(bool state);
    /// For the button's click.
    Q_INVOKABLE void Bind() { SetState(!State); }
};

/// Enables or dims a group of buttons, pictures and texts together.
class UiRootEnableFollower : public Component {
    Q_OBJECT
    ELEMENTS(btns)
    ELEMENTS(imgs)
    ELEMENTS(txts)

public:
    void DoEnable(bool state);
};

} // namespace Dravelin
