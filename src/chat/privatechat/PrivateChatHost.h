#pragma once

#include "engine/scene/Component.h"

namespace Dravelin {
class AiAgentController;
class Page;
} // namespace Dravelin

namespace Dravelin::PrivateChat {

/// Opens and closes the chat's window.
class PrivateChatHost : public Component {
    Q_OBJECT
    Q_MOC_INCLUDE("shell/pages/Page.h")
    Q_MOC_INCLUDE("ui/floating/AiAgentController.h")
    SCENE_INSTANCE(PrivateChatHost, Active)
    REFERENCE(Dravelin::Page, window)
    REFERENCE(Dravelin::AiAgentController, agent)
    /// There is a chat, and a seat in a running game does not forbid it.
    SHOWN_VALUE(bool, isAllowed, false)

public:
    static bool IsAvailable();
    /// Opens the conversation with that user. Tells the player why it cannot.
    Q_INVOKABLE static void OpenPeer(qint64 userId);

    Q_INVOKABLE void Toggle();
    Q_INVOKABLE void Open() { OpenWindow(0); }
    Q_INVOKABLE void Close();

protected:
    void OnFrame() override;

private:
    void OpenWindow(qint64 peer);
};

/// The button on a player's card that opens the conversation with that player.
class ProfileChatEntry : public Component {
    Q_OBJECT
    /// 0 is nobody.
    Q_PROPERTY(int target MEMBER m_target WRITE Bind NOTIFY published)
    SHOWN_VALUE(bool, isOffered, false)

public:
    Q_INVOKABLE void Bind(int userId);
    Q_INVOKABLE void Open() { PrivateChatHost::OpenPeer(m_target); }

protected:
    void OnFrame() override { Refresh(); }

private:
    void Refresh();

    int m_target = 0;
};

} // namespace Dravelin::PrivateChat
