#pragma once

#include "engine/scene/Component.h"
#include "scenarios/client/InteractionClientController.h"

namespace Dravelin::NewScenariosClient {

/// Shows the order in which the players will speak, once, when the server announces it. Its template draws an arrow
/// from place to place, and stops it.
class InteractionTurnOrderView : public Component {
    Q_OBJECT
    /// The places of the seats in their order, in this element; none while nothing is shown.
    SHOWN_VALUE(QList<QPointF>, points, {})

public:
    /// `locate` gives the place of a seat in the design area.
    void Apply(const InteractionProjection& projection, InteractionClientController& controller,
               const std::function<std::optional<QPointF>(int seat)>& locate);
    Q_INVOKABLE void Stop() { Publish(points, {}); }
    /// An order that stands already when the next game is first seen is old news.
    void Clear();

protected:
    void OnHidden() override { Stop(); }

private:
    QUuid game;
};

} // namespace Dravelin::NewScenariosClient
