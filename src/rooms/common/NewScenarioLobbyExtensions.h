#pragma once

#include "core/Record.h"
#include "engine/scene/Component.h"
#include "ui/lists/RecordRows.h"

namespace Dravelin::NewScenariosClient {

/// The scenarios among which a page lets the player choose: the classic ones, and beside them the newer ones of the
/// catalogue, which it follows while it is shown. A ScenarioGrid draws them.
class NewScenarioLobbyExtensions : public Component {
    Q_OBJECT
    Q_PROPERTY(QAbstractItemModel* cells READ Cells CONSTANT)
    /// Any number of them can be on, in place of exactly one.
    SHOWN_VALUE(bool, multiple, false)
    /// The newest first. An order of the server's goes before that.
    SETTING(bool, descending, false)
    /// The one that is on; -1 where several can be.
    SHOWN_VALUE(int, selection, -1)

public:
    /// The offered scenarios that are on, ascending.
    QList<int> Selected() const;
    bool HasAll() const { return Selected().size() == m_cells.Records().size(); }
    /// Turns on these and no others, and tells nobody.
    Q_INVOKABLE void SetSelection(const QList<int>& ids);
    /// What the player has done.
    Q_INVOKABLE void Choose(int id, bool isOn);

    QAbstractItemModel* Cells() { return &m_cells; }

signals:
    /// By the player, or because the chosen one is no longer offered, or is again.
    void changed(int id, bool isOn);

protected:
    void OnCreated() override;
    void OnShown() override { Refresh(); }

private:
    struct Cell {
        int id = 0;
        QString name;
        bool isOn = false;

        bool operator==(const Cell&) const = default;
        RECORD(id, name, isOn)
    };

    void Refresh();
    void Draw();
    /// The scenarios on offer, in their order.
    QList<int> Offered() const;

    RecordRows<Cell, &Cell::id> m_cells;
    /// Offered or not: the catalogue empties for a moment whenever the lobby link comes back.
    QList<int> m_chosen;
};

} // namespace Dravelin::NewScenariosClient
