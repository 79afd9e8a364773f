#include "app/menu/search/UserSearch.h"

#include "net/NetworkManager.h"
#include "net/Notices.h"
#include "protocol/messages/Message.h"
#include "ui/Toast.h"

namespace Dravelin {

QML_COMPONENT(UserSearch)

void UserSearch::OnCreated() {
    connect(NetworkManager::instance->lobbyEvents, &LobbyEvents::userSearchAnswered, this, &UserSearch::ShowAnswers);
}

void UserSearch::OnShown() {
    setText(txtSearchUserByUsername, {});
    setText(txtSearchUserByDisplayname, {});
    ShowAnswers({}, {});
}

void UserSearch::SearchUser() {
    const QString username = textOf(txtSearchUserByUsername);
    const QString displayName = textOf(txtSearchUserByDisplayname);
    if (username.isEmpty() && displayName.isEmpty())
        return Toast::Show("یک مورد را حداقل وارد نمایید!");
    if (!Message::CanCarry(username) || !Message::CanCarry(displayName))
        return Toast::Show(Notices::InvalidInput);
    ShowAnswers({}, {});
    NetworkManager::instance->SearchUser(username, displayName);
}

void UserSearch::ShowAnswers(const QString& byUsername, const QString& byDisplayName) {
    setRichText(txtSearchUserByUsernameRes, byUsername);
    setRichText(txtSearchUserByDisplaynameRes, byDisplayName);
}

} // namespace Dravelin
