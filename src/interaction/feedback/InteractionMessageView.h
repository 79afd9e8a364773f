#pragma once

#include "engine/scene/Component.h"

namespace Dravelin::NewScenariosClient {

/// A window over its owner's screen that tells the player something. It is hidden along with that screen, and does not
/// come back with it.
class InteractionMessageView : public Component {
    Q_OBJECT
    /// Texts of the server; the scene shows them through the sanitiser.
    SHOWN_VALUE(QString, header, {})
    SHOWN_VALUE(QString, body, {})

public:
    /// Takes the place of what it shows. Without a time above zero it stays until it is closed.
    void Show(const QString& newHeader, const QString& newBody, int durationMs);
    Q_INVOKABLE void Hide() { hide(element()); }
    bool Visible() const { return isShownItself(element()); }

protected:
    void OnHidden() override { Hide(); }

private:
    RoutineHandle m_end;
};

} // namespace Dravelin::NewScenariosClient
