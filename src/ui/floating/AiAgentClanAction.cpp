#include "ui/floating/AiAgentClanAction.h"

#include "core/Scope.h"
#include "settings/AccountMark.h"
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
    const auto account = state ? state->SignedInAccount() : nullptr;
    if (!account || !state->clan)
        return 0;
    const bool accepted = std::ranges::any_of(state->clan->ClansMembers, [&](const auto& member) {
        return member.userID == account->ID && member.joinedRequested == 1;
    });
    return accepted ? state->clan->id : 0;
}

Task<> AiAgentClanAction::OpenAsync() {
    const int id = OwnClan();
    if (id == 0) {
        emit settingsAsked();
        co_return;
    }
    if (busy || !Window())
        co_return;

    const AccountMark owner;
    const Scope opening(this, {});
    busy = true;
    const auto reset = opening.AtEnd([this] { busy = false; });
    try {
        Task<> loading = Window()->OpenClanAsync(id);
        const qint64 generation = Window()->Generation();
        co_await opening(std::move(loading));
        if (IsActive() && OwnClan() == id && owner.Find() && Window() && Window()->IsShowing(id) &&
            Window()->Generation() == generation)
            Window()->ShowChatRooms();
    } catch (const OperationCancelled&) {
        // The player has left the clan's window, or signed out.
    } catch (const std::exception&) {
        Toast::Show("بازکردن گفت‌وگوی کلن انجام نشد.", 2);
    }
}

} // namespace Dravelin
