#pragma once

#include "engine/scene/Component.h"
#include "ui/lists/RowExtents.h"
#include "ui/lists/ScrollTrack.h"

#include <deque>
#include <memory>

namespace Dravelin {

/// A list of rows of one size, along either axis and from either end, that fills its element. A row that leaves the
/// screen stays bound in a small cache, then waits hidden in a small pool, and is then destroyed. Concrete lists
/// derive from UI::RecyclerView.
class Recycler : public Component {
    Q_OBJECT

public:
    enum Orientation { VERTICAL, HORIZONTAL };
    Q_ENUM(Orientation)

    /// The share of its speed that a flick keeps after a second.
    SETTING(qreal, decelerationRate, 0.5)
    SETTING(Orientation, orientation, VERTICAL)
    SETTING_AS(QPointF, spacing, Spacing, {})
    /// The list grows upward, or leftward.
    SETTING_AS(bool, isReverse, IsReverse, false)
    SETTING_AS(int, poolSize, PoolSize, 3)
    SETTING_AS(int, cacheSize, CacheSize, 3)

    struct ViewHolder {
        enum class Status { SCRAP, CACHE, RECYCLED };

        explicit ViewHolder(QQuickItem* row) : itemView(row) {}
        virtual ~ViewHolder() = default;
        int GetAdapterPosition() const { return current_index; }

        QPointer<QQuickItem> itemView;
        int last_index = 0;
        int current_index = 0;
        Status status = Status::SCRAP;
    };

    void NotifyDatasetChanged() { OnDataChange(0); }
    void ScrollTo(int position) { OnDataChange(position); }
    void SmothScrollTo(int position) { ScrollSmoothly(m_extents.Start(position)); }
    /// Scrolls smoothly to a share of the whole range, given along the list's axis.
    void ScrollBy(QPointF share) { ScrollSmoothly(Along(share) * m_track.MaxOffset()); }
    /// How far the list is scrolled from its first row.
    double Offset() const { return FromFirstRow(m_track.Offset()); }
    QString ToString() const;

protected:
    /// A new row under `parent`.
    virtual QQuickItem* OnCreateViewHolder(QQuickItem* parent) = 0;
    virtual int GetItemCount() const = 0;
    virtual std::unique_ptr<ViewHolder> MakeHolder(QQuickItem* row) = 0;
    virtual void BindHolder(ViewHolder& holder, int index) = 0;

    void OnCreated() override;

private:
    using Holders = std::deque<std::unique_ptr<ViewHolder>>;

    double Along(QPointF pair) const { return orientation == VERTICAL ? pair.y() : pair.x(); }
    double FromFirstRow(double offset) const { return IsReverse ? m_track.MaxOffset() - offset : offset; }
    void OnDataChange(int position);
    void JumpTo(double offset);
    void UpdateScrap();
    std::unique_ptr<ViewHolder> TryGetViewHolderForPosition(int position);
    void Place(const ViewHolder& holder) const;
    void ThrowToCache(std::unique_ptr<ViewHolder> holder);
    void ThrowToPool(std::unique_ptr<ViewHolder> holder);
    void ScrollSmoothly(double target);
    Routine SmoothScroll(double target);

    Holders AttachedScrap;
    Holders Cache;
    Holders pool;
    RowExtents m_extents;
    ScrollTrack m_track;
    RoutineHandle m_smoothScroll;
    /// As they were when the rows were last placed.
    double m_offset = 0;
    double m_viewport = 0;
};

namespace UI {

/// T derives from ViewHolder and is constructed from a row's element.
template <class T>
class RecyclerView : public Recycler {
protected:
    virtual void OnBindViewHolder(T& holder, int index) = 0;

private:
    std::unique_ptr<ViewHolder> MakeHolder(QQuickItem* row) final { return std::make_unique<T>(row); }
    void BindHolder(ViewHolder& holder, int index) final { OnBindViewHolder(static_cast<T&>(holder), index); }
};

} // namespace UI

} // namespace Dravelin
