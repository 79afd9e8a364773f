#pragma once

#include <QtGlobal>
#include <algorithm>
#include <vector>

namespace Dravelin {

/// The rows from `first` up to, but without, `end`.
struct RowWindow {
    int first = 0;
    int end = 0;

    bool Contains(int row) const { return row >= first && row < end; }
};

/// Where each row of a long list begins along its axis.
class RowExtents {
public:
    void Assign(std::vector<double> sizes, double spacing = 0);
    void Append(double size);
    void Prepend(double size);
    void Resize(int row, double size);

    int Count() const { return int(m_sizes.size()); }
    double Size(int row) const { return m_sizes[row]; }
    /// The sizes and gaps of all rows before this one.
    double Start(int row) const { return m_starts[std::clamp(row, 0, Count())]; }
    /// From the start of the first row to the end of the last.
    double Total() const { return m_sizes.empty() ? 0 : m_starts.back() - m_spacing; }
    /// The row whose span, with the gap after it, holds the place; the nearest row outside the list; 0 without rows.
    int Find(double place) const;
    /// The existing rows among `first` to `last`.
    RowWindow Window(int first, int last) const { return {std::max(first, 0), std::min(last + 1, Count())}; }

private:
    void SumFrom(size_t row);

    std::vector<double> m_sizes;
    /// One more than there are rows.
    std::vector<double> m_starts{0};
    double m_spacing = 0;
};

} // namespace Dravelin
