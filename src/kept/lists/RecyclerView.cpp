#include "kept/lists/RecyclerView.h"

#include <cmath>

namespace Dravelin {

void Recycler::OnCreated() {
    destroyChildren(element());
    QQuickItem* view = instantiate("Kept/lists/RecyclerScroll", element(), {{"decelerationRate", decelerationRate}});
    m_track = ScrollTrack(view, orientation == VERTICAL ? Qt::Vertical : Qt::Horizontal);
    m_track.OnMoved(this, [this] {
        if (m_track.Viewport() == m_viewport)
            UpdateScrap();
    });
    OnDataChange(0);

    // A reversed list hangs from the side that moves when the view is resized.
    for (const auto resized : {&QQuickItem::widthChanged, &QQuickItem::heightChanged})
        connect(view, resized, this, [this] { JumpTo(m_offset); });
}

void Recycler::OnDataChange(int position) {
    const int count = GetItemCount();
    if (position < 0 || position >= std::max(count, 1))
        return;
    m_smoothScroll.Stop();
    AttachedScrap.clear();
    Cache.clear();
    pool.clear();
    destroyChildren(m_track.Content());

    double size = 0;
    if (auto first = count > 0 ? TryGetViewHolderForPosition(position) : nullptr) {
        const QQuickItem* row = first->itemView;
        size = std::max(Along({row->width(), row->height()}) * row->scale(), 1 - Along(Spacing));
        AttachedScrap.push_back(std::move(first));
    }
    m_extents.Assign(std::vector<double>(AttachedScrap.empty() ? 0 : count, size), Along(Spacing));
    m_track.SetLength(m_extents.Total());
    JumpTo(m_extents.Start(position));
}

void Recycler::JumpTo(double offset) {
    m_track.JumpTo(FromFirstRow(offset));
    UpdateScrap();
}

void Recycler::UpdateScrap() {
    m_offset = Offset();
    m_viewport = m_track.Viewport();
    const int first = m_extents.Find(m_offset);
    const RowWindow window = m_extents.Window(first - 1, m_extents.Find(m_offset + m_track.Viewport()) + 1);

    Holders attached;
    for (int position = window.first; position < std::min(window.end, GetItemCount()); ++position) {
        if (auto holder = TryGetViewHolderForPosition(position)) {
            holder->status = ViewHolder::Status::SCRAP;
            attached.push_back(std::move(holder));
        }
    }
    for (auto& left : std::exchange(AttachedScrap, std::move(attached)))
        ThrowToCache(std::move(left));
    for (const Holders* placed : {&AttachedScrap, &Cache}) {
        for (const auto& holder : *placed)
            Place(*holder);
    }
}

std::unique_ptr<Recycler::ViewHolder> Recycler::TryGetViewHolderForPosition(int position) {
    std::unique_ptr<ViewHolder> holder;
    for (Holders* bound : {&AttachedScrap, &Cache}) {
        const auto found = std::ranges::find(*bound, position, &ViewHolder::current_index);
        if (found != bound->end()) {
            holder = std::move(*found);
            bound->erase(found);
            return holder;
        }
    }

    if (!pool.empty()) {
        holder = std::move(pool.front());
        pool.pop_front();
        holder->last_index = holder->current_index;
    } else if (QQuickItem* row = OnCreateViewHolder(m_track.Content())) {
        row->setTransformOrigin(QQuickItem::TopLeft);
        holder = MakeHolder(row);
        holder->last_index = position;
    } else {
        return nullptr;
    }
    holder->current_index = position;
    setValue(holder->itemView, "objectName", QString::number(position));
    show(holder->itemView);
    BindHolder(*holder, position);
    return holder;
}

void Recycler::Place(const ViewHolder& holder) const {
    QQuickItem* row = holder.itemView;
    if (!row)
        return;
    double start = m_extents.Start(holder.current_index);
    if (IsReverse)
        start = m_track.MaxOffset() + m_track.Viewport() - start - m_extents.Size(holder.current_index);
    const double along = m_track.Place(start);
    const QSizeF beside = (element()->size() - row->size() * row->scale()) / 2;
    row->setPosition(orientation == VERTICAL ? QPointF(beside.width(), along) : QPointF(along, beside.height()));
}

void Recycler::ThrowToCache(std::unique_ptr<ViewHolder> holder) {
    holder->status = ViewHolder::Status::CACHE;
    Cache.push_back(std::move(holder));
    if (std::ssize(Cache) > CacheSize) {
        ThrowToPool(std::move(Cache.front()));
        Cache.pop_front();
    }
}

void Recycler::ThrowToPool(std::unique_ptr<ViewHolder> holder) {
    holder->status = ViewHolder::Status::RECYCLED;
    hide(holder->itemView);
    pool.push_back(std::move(holder));
    if (std::ssize(pool) > PoolSize) {
        destroy(pool.front()->itemView.get());
        pool.pop_front();
    }
}

void Recycler::ScrollSmoothly(double target) {
    m_smoothScroll.Stop();
    m_smoothScroll = StartRoutine(SmoothScroll(target));
}

Routine Recycler::SmoothScroll(double target) {
    constexpr double stepPerFrame = 50;
    do {
        const double left = std::clamp(target, 0.0, m_track.MaxOffset()) - Offset();
        JumpTo(Offset() + std::clamp(left, -stepPerFrame, stepPerFrame));
        if (std::abs(left) <= stepPerFrame)
            break;
        co_await NextFrame();
    } while (!m_track.IsPressed());
}

QString Recycler::ToString() const {
    const auto list = [](const Holders& holders) {
        QString indices;
        for (const auto& holder : holders)
            indices += QString::number(holder->current_index) + ',';
        return indices;
    };
    return QString("Attached: {%1} Cache: {%2} Pool: {%3}").arg(list(AttachedScrap), list(Cache), list(pool));
}

} // namespace Dravelin
