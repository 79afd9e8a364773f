#pragma once

#include "engine/scene/Component.h"

namespace Dravelin {

/// What a question says: what will happen, to what, and what it costs. The panel has a word for whatever is left out.
struct ConfirmWords {
    QString title;
    QString text;
    /// On the button that does it.
    QString yes;
    QString iconName;
    /// It cannot be taken back, or takes something from somebody.
    bool isDangerous = false;
};

/// The older yes/no question, whose view is a ConfirmPanel. Another one takes its place.
class ConfirmManager : public Component {
    Q_OBJECT
    SHOWN_VALUE(QString, title, {})
    SHOWN_VALUE(QString, text, {})
    SHOWN_VALUE(QString, yes, {})
    SHOWN_VALUE(QString, iconName, {})
    SHOWN_VALUE(bool, isDangerous, false)

public:
    void ShowConfirm(Action onOk, Action onNo = {}) { Ask({}, std::move(onOk), std::move(onNo)); }
    void Ask(const ConfirmWords& words, Action onOk, Action onNo = {});
    Q_INVOKABLE void Yes() { Answer(onOk); }
    Q_INVOKABLE void No() { Answer(onNo); }

private:
    void Answer(Action chosen);

    Action onOk;
    Action onNo;
};

} // namespace Dravelin
