#pragma once

#include "engine/scene/Component.h"

namespace Dravelin {

/// The older yes/no question. It lives in a ConfirmPanel, whose owner words the question.
class ConfirmManager : public Component {
    Q_OBJECT

public:
    void ShowConfirm(Action onOk, Action onNo = {});
    Q_INVOKABLE void Yes() { Answer(onOk); }
    Q_INVOKABLE void No() { Answer(onNo); }

private:
    void Answer(Action chosen);

    Action onOk;
    Action onNo;
};

} // namespace Dravelin
