#pragma once

#include "tests/support/TestStage.h"
#include "ui/lists/ChatVirtualList.h"
#include "ui/lists/DynamicRecycleView.h"
#include "ui/lists/RecyclerView.h"

namespace Dravelin {

/// A record is its own name and height.
struct SampleRecord {
    QString name;
    int height = 100;
};

using SampleDynamicList = DynamicRecycleViewOptimizedGeneric<SampleRecord>;

class SampleRecycler : public UI::RecyclerView<Recycler::ViewHolder> {
public:
    int count = 0;
    int bindings = 0;
    QQmlComponent* rowTemplate = nullptr;

protected:
    QQuickItem* OnCreateViewHolder(QQuickItem* parent) override { return instantiate(rowTemplate, parent); }
    void OnBindViewHolder(ViewHolder& holder, int index) override;
    int GetItemCount() const override { return count; }
};

/// A scene with one list, 600 wide and 1000 high at the top left, for the lists' tests and benchmark. A row has its
/// record's name as its text.
class SampleLists {
public:
    explicit SampleLists(TestStage& stage) : m_stage(stage) {}

    static QList<SampleRecord> Records(int first, int count, int height = 100);
    static void SetRows(ChatVirtualList* list, const QList<SampleRecord>& records, bool reset = false,
                        bool follow = false);

    ChatVirtualList* Chat();
    SampleDynamicList* Dynamic(bool fixedHeight, bool reverse);
    /// `settings` are QML property lines.
    SampleRecycler* Recycled(int count, const QString& settings = {});

    QQuickItem* View() const;

private:
    template <class List>
    List* Load(const QString& content);

    TestStage& m_stage;
};

} // namespace Dravelin
