#pragma once

#include "account/SessionEndWatch.h"
#include "engine/scene/Component.h"

namespace Dravelin {
class AiAgentController;
class Page;
} // namespace Dravelin

namespace Dravelin::Assistant {

/// Opens the assistant's window for the signed-in account, with the conversation as it was left.
class UlmarChatHost : public Component {
    Q_OBJECT
    Q_MOC_INCLUDE("shell/pages/Page.h")
    Q_MOC_INCLUDE("ui/floating/AiAgentController.h")
    REFERENCE(Dravelin::Page, window)
    /// The quick-access button, whose menu makes way for the window.
    REFERENCE(Dravelin::AiAgentController, agent)
    /// Whether the settings name an address of the assistant.
    Q_PROPERTY(bool isAvailable READ IsAvailable CONSTANT)

public:
    static bool IsAvailable();

    Q_INVOKABLE void Open();

protected:
    void OnCreated() override;

private:
    QQuickItem* MakeWindow();

    /// The session of the account that the window was made for.
    SessionEndWatch m_session;
};

} // namespace Dravelin::Assistant
