#pragma once

#include "core/Task.h"
#include "engine/scene/Component.h"

namespace Dravelin {

/// What the quick-access menu asks of the clan pages.
class IClanWindow {
public:
    virtual ~IClanWindow() = default;
    /// Shows the clans panel and its window, and loads the clan into it.
    virtual Task<> OpenClanAsync(int clanId) = 0;
    /// Changes whenever the window begins to show something else.
    virtual qint64 Generation() const = 0;
    /// The panel and its window are shown, with this clan.
    virtual bool IsShowing(int clanId) const = 0;
    virtual void ShowChatRooms() = 0;
};

/// The menu item that opens the player's clan chat, or the settings for a player without a clan.
class AiAgentClanAction : public Component {
    Q_OBJECT
    /// The item itself, and the button whose icon it takes while the player belongs to a clan.
    ELEMENT_AS(down, Down)
    ELEMENT_AS(up, Up)
    /// An object that implements IClanWindow.
    REFERENCE_AS(QObject, clans, Clans)

public:
    /// The id of the clan that has accepted the signed-in player; 0 for none.
    static int OwnClan();
    Task<> OpenAsync();

signals:
    void settingsAsked();

protected:
    void OnCreated() override;
    void OnFrame() override;

private:
    IClanWindow* Window() const { return dynamic_cast<IClanWindow*>(Clans.get()); }

    QVariant settingsIcon;
    bool busy = false;
};

} // namespace Dravelin
