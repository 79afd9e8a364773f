#pragma once

#include "engine/scene/Component.h"

namespace Dravelin::Social {

/// What a player is called by the title that an administrator has given, or has not.
QString TitleOf(const QString& giftName);

/// Tells the signed-in player's own title.
class SelfProfileTitle : public Component {
    Q_OBJECT
    SHOWN_VALUE(QString, value, {})

protected:
    void OnShown() override;
    void OnHidden() override;
};

} // namespace Dravelin::Social
