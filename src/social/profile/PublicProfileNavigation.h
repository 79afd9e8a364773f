#pragma once

#include "core/Scope.h"
#include "engine/scene/Component.h"
#include "protocol/records/Profiles.h"

namespace Dravelin::Social {

/// Opens any player's card by that player's id. Only the latest request counts, and only while whoever asked is still
/// shown.
class PublicProfileNavigation : public Component {
    Q_OBJECT
    SCENE_INSTANCE(PublicProfileNavigation, instance)

public:
    /// `origin` is the page or row that asks. `opened` runs just before the card is shown, unless `stillCurrent` then
    /// says that the origin stands for somebody else.
    void Open(QQuickItem* origin, qint64 userId, Action opened, std::function<bool()> stillCurrent);
    Q_INVOKABLE void Open(QQuickItem* origin, qint64 userId) { Open(origin, userId, {}, {}); }
    /// The signed-in player's own card.
    Q_INVOKABLE void OpenOwn(QQuickItem* origin);

signals:
    void profileLoaded(const Dravelin::UserProfileAchivement& profile);

private:
    Task<> OpenAsync(QPointer<QQuickItem> origin, int userId, Action opened, std::function<bool()> stillCurrent);

    LoadScope m_load{this};
};

} // namespace Dravelin::Social
