#pragma once

#include "engine/scene/Component.h"

#include <QAbstractListModel>

namespace Dravelin {

/// The model of a list or grid whose rows are drawn by code: it knows only how many there are, and has `DrawRow` fill
/// each `VirtualRow` that the view makes or reuses. Its view owns it.
class VirtualRows : public QAbstractListModel {
    Q_OBJECT
    /// Moves on whenever the rows in sight must be drawn again.
    Q_PROPERTY(int revision MEMBER m_revision NOTIFY revisionChanged)

public:
    std::function<void(QQuickItem* row, int index)> DrawRow;

    /// New contents, shown from their beginning.
    void Reset(int count);
    /// More rows at the end; what is in sight stays where it is.
    void GrowTo(int count);
    /// One row less; the others in sight stay where they are.
    void Remove(int index);
    void RefreshShown();
    Q_INVOKABLE void Draw(QQuickItem* row, int index) const;

    int rowCount(const QModelIndex& = {}) const override { return m_count; }
    QVariant data(const QModelIndex&, int) const override { return {}; }

signals:
    void revisionChanged();

private:
    int m_count = 0;
    int m_revision = 0;
};

} // namespace Dravelin
