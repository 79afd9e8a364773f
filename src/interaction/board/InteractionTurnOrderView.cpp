#include "interaction/board/InteractionTurnOrderView.h"

#include "engine/scene/Stage.h"

namespace Dravelin::NewScenariosClient {

QML_COMPONENT(InteractionTurnOrderView)

void InteractionTurnOrderView::Apply(const InteractionProjection& projection, InteractionClientController& controller,
                                     const std::function<std::optional<QPointF>(int seat)>& locate) {
    const bool sameGame = std::exchange(game, projection.GameInstanceId) == projection.GameInstanceId;
    const InteractionPublicState& state = projection.PublicState;
    if (state.Finished || state.Cycle != 1 || !state.Ui || state.Ui->OrderId.isEmpty())
        return Stop();
    // It is used up even when nothing is drawn.
    if (!controller.TryConsumeTransient("turn-order", state.Ui->OrderId, projection.Sequence) || !sameGame)
        return;

    QList<QPointF> places;
    for (const int seat : state.Ui->OrderedSeats) {
        const auto place = locate(seat);
        if (!place)
            return Stop();
        places << element()->mapFromItem(Stage::Current().DesignArea(), *place);
    }
    Stop();
    if (places.size() > 1)
        Publish(points, places);
}

void InteractionTurnOrderView::Clear() {
    Stop();
    game = {};
}

} // namespace Dravelin::NewScenariosClient
