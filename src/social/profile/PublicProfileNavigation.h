#pragma once

#include "core/Scope.h"
#include "engine/scene/Component.h"
#include "protocol/records/Profiles.h"

namespace Dravelin::Social {

/// Leads from a player's name to that player's card, or to the conversation with that player.
class PublicProfileNavigation : public Component {
    Q_OBJECT
    SCENE_INSTANCE(PublicProfileNavigation, instance)
    /// There are conversations between players.
    SHOWN_VALUE(bool, offersMessages, false)

public:
    /// Only the latest request counts, and only while its `origin`, the page that asks, is still shown; none asks for
    /// good. Nothing opens once `stillCurrent` says that the page has moved on, or once it asks for the player 0.
    void Open(QQuickItem* origin, qint64 userId, std::function<bool()> stillCurrent);
    Q_INVOKABLE void Open(QQuickItem* origin, qint64 userId) { Open(origin, userId, {}); }
    /// The signed-in player's own card.
    Q_INVOKABLE void OpenOwn(QQuickItem* origin);

signals:
    void profileLoaded(const Dravelin::UserProfileAchivement& profile);
    void messagesAsked(int userId);
    /// The signed-in player's friends, requests or those followed have changed in `panel`.
    void relationsChanged(QObject* panel);

private:
    Task<> OpenAsync(int userId, std::function<bool()> stillCurrent);

    LoadScope m_load{this};
};

} // namespace Dravelin::Social
