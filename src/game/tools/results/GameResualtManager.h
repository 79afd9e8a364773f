#pragma once

#include "engine/scene/Component.h"

namespace Dravelin {

class GameResaultItem;

/// The panel that ends a game: the winning side's banner over one row for each member of the room. After a classic game
/// it shows what the board has kept of it; whoever knows a newer game fills it. It lives as long as the main scene.
class GameResualtManager : public Component {
    Q_OBJECT
    ELEMENT(parentInstantiate)
    TEMPLATE(templateResault)
    ELEMENT(bannerDeraz)
    ELEMENT(bannerShahrvand)
    ELEMENT(bannerJack)
    ELEMENT(bannerZudiac)
    ELEMENT(bannerSherlook)
    /// For any end of a newer game that is no side's victory.
    ELEMENT(bannerOther)
    /// How a newer game ended.
    SHOWN_VALUE(QString, headline, {})
    /// More of what was done in it is on its way.
    SHOWN_VALUE(bool, awaitsWorks, false)

public:
    using FillRow = std::function<void(GameResaultItem&)>;

    void Bind();
    /// Rows that stand are filled anew at once. New ones are made one a frame, or the player would feel a halt.
    void ShowRows(const QList<FillRow>& fills);
    /// How a newer game ended. `winner` is "City", "Deraz" or another.
    void ShowOutcome(const QString& winner, const QString& text, bool awaitsMore);
    /// Leaves the room for the main page.
    Q_INVOKABLE void CloseWindow();

protected:
    void OnCreated() override;
    void OnHidden() override { ShowRows({}); }

private:
    Routine MakeRows(QList<FillRow> fills);
    QQuickItem* BannerOf(int winnerId) const;
    void ShowBanner(const QQuickItem* shown);

    QList<QPointer<GameResaultItem>> m_rows;
    RoutineHandle m_making;
};

} // namespace Dravelin
