#pragma once

#include "engine/scene/Component.h"
#include "engine/scene/Living.h"

namespace Dravelin {

/// Says on which layer a page lies and what closes it. Without a `source` it speaks for the element that it is declared
/// in, or for the `item` that it is given. With one it makes the page itself, at its first opening, and destroys it at
/// the sign-out:
///
///     Page { id: board; source: "App/menu/leaderboard/LeaderboardPage"; layer: Page.Menu }
///     BarButton { onClicked: board.Open() }
class Page : public Component {
    Q_OBJECT
    /// None while the page has not been made. It has no type, so that a scene can use the page without loading it.
    Q_PROPERTY(QVariant item READ Item WRITE SetItem NOTIFY published)

public:
    /// From the back to the front. On one layer, a page that is opened later lies in front.
    enum Layer {
        /// What leads from the main page to a table.
        Menu,
        /// The room's lobby, its game and its results.
        Room,
        /// What can be opened at a table, too.
        OverRoom,
        /// The button that floats over all of these.
        QuickAccess,
        /// Windows that float while the game goes on.
        Floating,
        /// What the player must answer first.
        Stop
    };
    Q_ENUM(Layer)

    /// At a `TableCall` the running game waits for the player.
    enum Event { SignOut = 1, RoomEntry = 2, RoomExit = 4, GameStart = 8, TableCall = 16, AnyEvent = 31 };
    Q_ENUM(Event)

    SETTING(QString, source, {})
    /// What a page with a `source` is made in, if not the stack of all pages; it is then a part of that.
    ELEMENT(holder)
    SETTING(int, layer, Menu)
    /// The events that close the page, joined by "|".
    SETTING(int, closedBy, AnyEvent)

    QVariant Item() const { return QVariant::fromValue(m_item.data()); }
    void SetItem(const QVariant& item) { m_item = item.value<QQuickItem*>(); }
    QQuickItem* Element() const { return m_item; }

    /// Shows the page in front of its layer, and gives it.
    Q_INVOKABLE QVariant Open();
    /// Makes the page if there is none, without showing it: for one that shows itself once it has something to show.
    Q_INVOKABLE QVariant Make();
    Q_INVOKABLE void Close() { hide(m_item); }
    /// It is shown, and no other page of its layer lies over it.
    Q_INVOKABLE bool IsInFront() const;
    /// Closes a page that was made here, and frees it.
    Q_INVOKABLE void Discard();

    /// Closes every page that this event closes. Whoever brings the event about calls it, before anything new is shown.
    static void Tell(Event event);

protected:
    void OnCreated() override;

private:
    Living<Page> m_living{this};
    QPointer<QQuickItem> m_item;
};

/// Declared in the item that holds the pages of a signed-in player.
class PageStack : public Component {
    Q_OBJECT
    SCENE_INSTANCE(PageStack, instance)
};

} // namespace Dravelin
