#pragma once

#include <QObject>

namespace Dravelin {

class GameItem;

/// What the player does on the cards of a table, for the features above that answer it.
class CardEvents : public QObject {
    Q_OBJECT

public:
    static CardEvents& Get();

signals:
    void propertiesAsked(GameItem* card, int seat);
    /// The card was held down.
    void toolsAsked(int seat);
    void challengeMoved(GameItem* card);
    void reportAsked(int seat, bool isDead);

private:
    CardEvents() = default;
};

} // namespace Dravelin
