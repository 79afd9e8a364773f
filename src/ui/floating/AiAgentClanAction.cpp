#include "ui/floating/AiAgentClanAction.h"

#include "settings/GameState.h"
#include "ui/Toast.h"

namespace Dravelin {

QML_COMPONENT(AiAgentClanAction)

void AiAgentClanAction::OnCreated() {
    settingsIcon = valueOf(Down, "iconName");
    onClick(Down, this, [this] { Forget(OpenAsync()); });
}

void AiAgentClanAction::OnFrame() {
    setValue(Down, "iconName", Up && OwnClan() >= 1 ? valueOf(Up, "iconName") : settingsIcon);
    setInteractable(Down, !busy);
}

int AiAgentClanAction::OwnClan() {
    const GameState* state = GameState::instance;
    if (!state || !state->CashUserData || !state->CashUserData->LoginOk || !state->clan)
        return 0;
    const bool accepted = std::ranges::any_of(state->clan->ClansMembers, [&](const auto& member) {
        return member.userID == state->CashUserData->ID && member.joinedRequested == 1;
    });
    return accepted ? state->clan->id : 0;
}

Task<> AiAgentClanAction::OpenAsync() {
    const int id = OwnClan();
    if (id == 0) {
        show(Settings);
        setOpacity(Settings, 1);
        setInteractable(Settings, true);
        co_return;
    }
    if (busy || !Window())
        co_return;

    const QPointer self(this);
    const int userId = GameState::instance->CashUserData->ID;
    const QString token = GameState::instance->CashUserData->Token;
    busy = true;
    try {
        Task<> opening = Window()->OpenClanAsync(id);
        const qint64 generation = Window()->Generation();
        co_await opening;
        if (self && IsActive() && OwnClan() == id && GameState::instance->AccountIfStill(userId, token) && Window() &&
            Window()->IsShowing(id) && Window()->Generation() == generation)
            Window()->ShowChatRooms();
    } catch (const std::exception&) {
        if (self)
            Toast::Show("بازکردن گفتوگوی کلن انجام نشد.", 2);
    }
    if (self)
        busy = false;
}

} // namespace Dravelin
