#include "ui/lists/RowPool.h"

#include "engine/scene/Elements.h"

namespace Dravelin {

QQuickItem* RowPool::Take(int row, const std::function<QQuickItem*()>& make) {
    QQuickItem* element = nullptr;
    for (; !element && !m_spare.empty(); m_spare.pop_back())
        element = m_spare.back();
    if (!element)
        element = make();
    if (element)
        m_shown[row] = element;
    show(element);
    return element;
}

void RowPool::Follow(const std::function<int(int row)>& place) {
    Rows next;
    const auto move = [&](auto to) {
        std::erase_if(m_shown, [&](const auto& entry) {
            const int row = to(entry.first);
            return row >= 0 && next.insert({row, entry.second}).second;
        });
    };
    move(place);
    // An element that has lost its row shows the one that has come in its place.
    move(std::identity());
    RecycleAll();
    m_shown = std::move(next);
}

void RowPool::RecycleOutside(RowWindow window) {
    const size_t known = m_spare.size();
    std::erase_if(m_shown, [&](const auto& entry) {
        const bool leaves = !entry.second || !window.Contains(entry.first);
        if (leaves)
            m_spare.push_back(entry.second);
        return leaves;
    });
    for (size_t i = known; i < m_spare.size(); ++i)
        hide(m_spare[i]);
}

} // namespace Dravelin
