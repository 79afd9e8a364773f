#include "ui/lists/RowExtents.h"

#include <algorithm>
#include <bit>

namespace Dravelin {

namespace {

int Span(int node) {
    return node & -node;
}

} // namespace

void RowExtents::Assign(std::vector<double> sizes, double spacing) {
    m_spacing = spacing;
    m_tree = sizes;
    m_sizes = std::move(sizes);
    for (int node = 1; node <= Count(); ++node) {
        if (const int parent = node + Span(node); parent <= Count())
            m_tree[parent - 1] += m_tree[node - 1];
    }
}

void RowExtents::Append(double size) {
    const int node = Count() + 1;
    double sum = size;
    for (int child = node - 1; child > node - Span(node); child -= Span(child))
        sum += m_tree[child - 1];
    m_sizes.push_back(size);
    m_tree.push_back(sum);
}

void RowExtents::Prepend(double size) {
    m_sizes.insert(m_sizes.begin(), size);
    Assign(std::move(m_sizes), m_spacing);
}

void RowExtents::Resize(int row, double size) {
    const double growth = size - std::exchange(m_sizes[row], size);
    for (int node = row + 1; node <= Count(); node += Span(node))
        m_tree[node - 1] += growth;
}

double RowExtents::Start(int row) const {
    row = std::clamp(row, 0, Count());
    double sum = row * m_spacing;
    for (int node = row; node > 0; node -= Span(node))
        sum += m_tree[node - 1];
    return sum;
}

int RowExtents::Find(double place) const {
    int row = 0;
    for (int step = int(std::bit_floor(m_sizes.size())); step > 0; step /= 2) {
        if (row + step > Count())
            continue;
        if (const double span = m_tree[row + step - 1] + step * m_spacing; span <= place) {
            place -= span;
            row += step;
        }
    }
    return std::max(std::min(row, Count() - 1), 0);
}

} // namespace Dravelin
