#pragma once

#include "ui/lists/RowExtents.h"

#include <QPointer>
#include <QQuickItem>
#include <functional>
#include <map>
#include <vector>

namespace Dravelin {

/// The row elements of a list: those that show a row, and the hidden ones that wait for reuse. Their parent owns them.
class RowPool {
public:
    using Rows = std::map<int, QPointer<QQuickItem>>;

    const Rows& Shown() const { return m_shown; }
    int SpareCount() const { return int(m_spare.size()); }

    /// Shows a spare element for the row, or one that `make` gives; none if that gives none.
    QQuickItem* Take(int row, const std::function<QQuickItem*()>& make);
    /// Each element goes with its row, and so does a press on it. `place` tells where the row is now, or -1 once it is
    /// gone.
    void Follow(const std::function<int(int row)>& place);
    void RecycleOutside(RowWindow window);
    void RecycleAll() { RecycleOutside({}); }

private:
    Rows m_shown;
    std::vector<QPointer<QQuickItem>> m_spare;
};

} // namespace Dravelin
