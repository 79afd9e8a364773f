#include "ui/lists/RowExtents.h"

namespace Dravelin {

void RowExtents::Assign(std::vector<double> sizes, double spacing) {
    m_spacing = spacing;
    m_sizes = std::move(sizes);
    SumFrom(0);
}

void RowExtents::Append(double size) {
    m_sizes.push_back(size);
    SumFrom(m_sizes.size() - 1);
}

void RowExtents::Prepend(double size) {
    m_sizes.insert(m_sizes.begin(), size);
    SumFrom(0);
}

void RowExtents::Resize(int row, double size) {
    m_sizes[row] = size;
    SumFrom(size_t(row));
}

void RowExtents::SumFrom(size_t row) {
    m_starts.resize(m_sizes.size() + 1);
    for (; row < m_sizes.size(); ++row)
        m_starts[row + 1] = m_starts[row] + m_sizes[row] + m_spacing;
}

int RowExtents::Find(double place) const {
    const auto next = std::ranges::upper_bound(m_starts, place);
    return std::clamp(int(next - m_starts.begin()) - 1, 0, std::max(Count() - 1, 0));
}

} // namespace Dravelin
