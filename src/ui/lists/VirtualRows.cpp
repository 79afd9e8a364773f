#include "ui/lists/VirtualRows.h"

namespace Dravelin {

QML_TYPE(VirtualRows)

void VirtualRows::Reset(int count) {
    beginResetModel();
    m_count = count;
    endResetModel();
}

void VirtualRows::Resize(int count) {
    if (count > m_count) {
        beginInsertRows({}, m_count, count - 1);
        m_count = count;
        endInsertRows();
    } else if (count < m_count) {
        beginRemoveRows({}, count, m_count - 1);
        m_count = count;
        endRemoveRows();
    }
}

void VirtualRows::Remove(int index) {
    if (index < 0 || index >= m_count)
        return;
    beginRemoveRows({}, index, index);
    --m_count;
    endRemoveRows();
}

void VirtualRows::RefreshShown() {
    if (rowCount() > 0)
        emit dataChanged(index(0), index(rowCount() - 1));
}

void VirtualRows::Draw(QQuickItem* row, int index) const {
    if (row && DrawRow && index >= 0 && index < rowCount())
        RunGuarded("VirtualRows", [&] { DrawRow(row, index); });
}

} // namespace Dravelin
