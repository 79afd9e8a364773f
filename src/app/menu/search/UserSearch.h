#pragma once

#include "engine/scene/Component.h"

namespace Dravelin {

/// Asks the lobby for a player by user name, by display name or by both, and shows its two answers.
class UserSearch : public Component {
    Q_OBJECT
    ELEMENT(txtSearchUserByUsername)
    ELEMENT(txtSearchUserByDisplayname)
    ELEMENT(txtSearchUserByUsernameRes)
    ELEMENT(txtSearchUserByDisplaynameRes)

public:
    Q_INVOKABLE void SearchUser();

protected:
    void OnCreated() override;
    void OnShown() override;

private:
    void ShowAnswers(const QString& byUsername, const QString& byDisplayName);
};

} // namespace Dravelin
