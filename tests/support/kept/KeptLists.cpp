/*
 * Puts the kept lists into the scene of SampleLists. Load registers the sample types and gives
 * each row a SampleRow, which fills it from its record; Dynamic and Recycled then find the list in
 * the loaded scene and set what the QML left out.
 */
#include "tests/support/kept/KeptLists.h"

namespace Dravelin {
namespace {

class SampleRow : public RecycleItemGeneric<SampleRecord> {
public:
    void Bind(const SampleRecord& record) override {
        // The record's height goes to the template's inner Item, and the Column around it follows:
        // a record of 40 makes a row of 40.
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

void KeptLists::Load(const QString& list) {
    // The types are registered once for the whole process, whichever object loads a list first.
    static std::once_flag offered;
    std::call_once(offered, [] {
        Offer<SampleRow>("SampleRow");
        Offer<SampleDynamicList>("SampleDynamicList");
        Offer<SampleRecycler>("SampleRecycler");
    });
    SampleLists::Load(list, "import SampleLists", "SampleRow {}");
}

SampleDynamicList* KeptLists::Dynamic(bool fixedHeight, bool reverse) {
    Load(
        "SampleDynamicList { scrollRect: view; itemTemplate: scene.row } ScrollArea { id: view; anchors.fill: parent }");
    auto* list = static_cast<SampleDynamicList*>(m_stage.Find<DynamicRecycleView>());
    list->useFixedHeight = fixedHeight;
    list->isReverseOrder = reverse;
    return list;
}

SampleRecycler* KeptLists::Recycled(int count, const QString& settings) {
    Load("SampleRecycler { " + settings + " }");
    auto* list = static_cast<SampleRecycler*>(m_stage.Find<Recycler>());
    list->rowTemplate = valueOf(m_stage.stage->Scene(), "row").value<QQmlComponent*>();
    list->count = count;
    // The count and the template have to be set before this, because the list asks for both when
    // it makes its rows.
    list->NotifyDatasetChanged();
    return list;
}

} // namespace Dravelin
