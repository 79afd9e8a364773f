#pragma once

#include "engine/scene/Component.h"

#include <QQuickPaintedItem>

namespace Dravelin::Clans {

/// All hues around, and paler towards the middle.
class ColourDisc : public QQuickPaintedItem {
    Q_OBJECT

public:
    explicit ColourDisc(QQuickItem* parent = nullptr);
    void paint(QPainter* painter) override;
};

/// Shows the colour that its wheel has.
class ColorWheelManager : public Component {
    Q_OBJECT
    /// Has a `color`, and tells by `updated` that the player has chosen another.
    ELEMENT(colorWheel)
    ELEMENT(imgColor)
    ELEMENT(imgBorder)

protected:
    void OnStarted() override;
};

} // namespace Dravelin::Clans
