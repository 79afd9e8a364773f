#pragma once

#include "engine/scene/Component.h"
#include "protocol/records/Clan.h"

#include <QColor>

Q_MOC_INCLUDE("media/pictures/ClanAppearanceView.h")

namespace Dravelin {
class ClanAppearanceView;
}

namespace Dravelin::Clans {

/// A clan in the list.
class ItemClan : public Component {
    Q_OBJECT
    REFERENCE(Dravelin::ClanAppearanceView, deliveredAppearance)
    ELEMENT(txtGroupName)
    ELEMENT(txtJoinType)
    ELEMENT(txtMemeberCount)
    ELEMENT(txtGameCount)
    ELEMENT(txtScore)
    SHOWN_VALUE(int, clanId, 0)
    SHOWN_VALUE(bool, isOwn, false)
    /// Invalid when the clan has none.
    SHOWN_VALUE(QColor, colour, {})

public:
    void Bind(const Clan& clan);
    Q_INVOKABLE void OpenClan();
};

/// A badge of a clan.
class ItemAchivementClan : public Component {
    Q_OBJECT
    /// A `DeliveredPicture`.
    ELEMENT(deliveredBadge)
    ELEMENT(txtTitle)

public:
    void Bind(const QString& title, int badge);
};

} // namespace Dravelin::Clans
