#pragma once

#include "engine/scene/Component.h"

#include <QAbstractListModel>

namespace Dravelin {

/// The model of a list or grid whose rows are drawn by code: it has `DrawRow` fill each `VirtualRow` that the view
/// makes, reuses or must show anew. By itself it knows only how many rows there are; `RecordRows` holds their records.
class VirtualRows : public QAbstractListModel {
    Q_OBJECT

public:
    std::function<void(QQuickItem* row, int index)> DrawRow;

    /// New contents, shown from their beginning.
    void Reset(int count);
    /// Rows come and go at the end only; what is in sight stays where it is.
    void Resize(int count);
    /// One row less; the others in sight stay where they are.
    void Remove(int index);
    void RefreshShown();
    Q_INVOKABLE void Draw(QQuickItem* row, int index) const;

    int rowCount(const QModelIndex& = {}) const override { return m_count; }
    QVariant data(const QModelIndex&, int) const override { return {}; }

private:
    int m_count = 0;
};

} // namespace Dravelin
