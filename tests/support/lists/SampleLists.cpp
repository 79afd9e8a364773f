#include "tests/support/lists/SampleLists.h"

namespace Dravelin {
namespace {

class SampleRow : public RecycleItemGeneric<SampleRecord> {
public:
    void Bind(const SampleRecord& record) override {
        setText(element(), record.name);
        element()->childItems()[0]->setHeight(record.height);
    }
};

template <class T>
void Offer(const char* name) {
    qmlRegisterType<Guarded<T>>("SampleLists", 1, 0, name);
}

} // namespace

void SampleRecycler::OnBindViewHolder(ViewHolder& holder, int index) {
    setText(holder.itemView, QString("row %1").arg(index));
    ++bindings;
}

QList<SampleRecord> SampleLists::Records(int first, int count, int height) {
    QList<SampleRecord> records;
    for (int i = first; i < first + count; ++i)
        records.append({QString("row %1").arg(i), height});
    return records;
}

void SampleLists::SetRows(ChatVirtualList* list, const QList<SampleRecord>& records, bool reset, bool follow) {
    QStringList keys;
    QList<float> heights;
    for (const SampleRecord& record : records) {
        keys << record.name;
        heights << float(record.height);
    }
    list->SetRows(keys, heights, [keys](QQuickItem* row, int index) { setText(row, keys[index]); }, reset, follow);
}

template <class List>
List* SampleLists::Load(const QString& content) {
    static std::once_flag offered;
    std::call_once(offered, [] {
        Offer<SampleRow>("SampleRow");
        Offer<SampleDynamicList>("SampleDynamicList");
        Offer<SampleRecycler>("SampleRecycler");
    });
    m_stage.Load(QString(R"(import Dravelin.Ui
        import SampleLists
        Item {
            id: scene
            property Component row: Column { property string text; SampleRow {} Item { width: 100; height: 100 } }
            Item { width: 600; height: 1000; %1 }
        })")
                     .arg(content));
    return m_stage.Find<List>();
}

ChatVirtualList* SampleLists::Chat() {
    return Load<ChatVirtualList>(
        "ChatVirtualList { scroll: view; rowTemplate: scene.row } ScrollArea { id: view; anchors.fill: parent }");
}

SampleDynamicList* SampleLists::Dynamic(bool fixedHeight, bool reverse) {
    auto* list = static_cast<SampleDynamicList*>(Load<DynamicRecycleView>(
        "SampleDynamicList { scrollRect: view; itemTemplate: scene.row } ScrollArea { id: view; anchors.fill: parent }"));
    list->useFixedHeight = fixedHeight;
    list->isReverseOrder = reverse;
    return list;
}

SampleRecycler* SampleLists::Recycled(int count, const QString& settings) {
    auto* list = static_cast<SampleRecycler*>(Load<Recycler>("SampleRecycler { " + settings + " }"));
    list->rowTemplate = valueOf(m_stage.stage->Scene(), "row").value<QQmlComponent*>();
    list->count = count;
    list->NotifyDatasetChanged();
    return list;
}

QQuickItem* SampleLists::View() const {
    return m_stage.stage->Scene()->childItems()[0]->childItems()[0];
}

} // namespace Dravelin
