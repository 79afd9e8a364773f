/*
 * Sample lists for the tests of the kept list types: one is fed with records, the other asks its
 * own fields for its rows. KeptLists loads either into a scene.
 */
#pragma once

#include "kept/lists/DynamicRecycleView.h"
#include "kept/lists/RecyclerView.h"
#include "tests/support/lists/SampleLists.h"

namespace Dravelin {

using SampleDynamicList = DynamicRecycleViewOptimizedGeneric<SampleRecord>;

class SampleRecycler : public UI::RecyclerView<Recycler::ViewHolder> {
public:
    int count = 0;
    // Goes up with each OnBindViewHolder, and so tells how often rows were filled.
    int bindings = 0;
    // Has to be set before the first row is made from it.
    QQmlComponent* rowTemplate = nullptr;

protected:
    QQuickItem* OnCreateViewHolder(QQuickItem* parent) override { return instantiate(rowTemplate, parent); }
    void OnBindViewHolder(ViewHolder& holder, int index) override;
    int GetItemCount() const override { return count; }
};

class KeptLists : public SampleLists {
public:
    using SampleLists::SampleLists;

    SampleDynamicList* Dynamic(bool fixedHeight, bool reverse);
    /// `settings` are QML property lines.
    SampleRecycler* Recycled(int count, const QString& settings = {});

private:
    // Hides the base class's Load, and calls it with the import and the row controller that these
    // lists need.
    void Load(const QString& list);
};

} // namespace Dravelin
