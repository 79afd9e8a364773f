#pragma once

#include "engine/scene/Component.h"

namespace Dravelin {
class AiAgentController;
}

namespace Dravelin::PrivateChat {

/// Has the chat's button and the quick-access button tell of new messages, and of what is unread.
class PrivateChatNotice : public Component {
    Q_OBJECT
    Q_MOC_INCLUDE("ui/floating/AiAgentController.h")
    REFERENCE(Dravelin::AiAgentController, agent)
    /// How red the chat's button is, from 0 to 1.
    SHOWN_VALUE(qreal, redness, 0)

protected:
    void OnShown() override;
    void OnFrame() override;

private:
    void Show(qreal red, qreal scale);

    bool m_hasUnread = false;
    /// Since the last new message.
    double m_sinceMessage = 10;
    qreal m_shownScale = 1;
};

} // namespace Dravelin::PrivateChat
