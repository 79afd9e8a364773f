/*
 * Makes sample records and loads a scene of QML text around one list. The same template serves all
 * kinds of lists: callers of Load fill in the imports, the list and what stands in each row.
 */
#include "tests/support/lists/SampleLists.h"

namespace Dravelin {

// Records(3, 2) gives "row 3" and "row 4".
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
    // The function holds its own copy of the keys, since the list can call it after SetRows has
    // returned.
    list->SetRows(keys, heights, [keys](QQuickItem* row, int index) { setText(row, keys[index]); }, reset, follow);
}

void SampleLists::Load(const QString& list, const QString& imports, const QString& controller) {
    // All three texts are put in at once, so a percent sign within one is not taken for a place
    // marker.
    m_stage.Load(QString(R"(import Dravelin.Ui
        %1
        Item {
            id: scene
            property Component row: Column { property string text; %2 Item { width: 100; height: 100 } }
            Item { width: 600; height: 1000; %3 }
        })")
                     .arg(imports, controller, list));
}

ChatVirtualList* SampleLists::Chat() {
    Load("ChatVirtualList { scroll: view; rowTemplate: scene.row } ScrollArea { id: view; anchors.fill: parent }");
    return m_stage.Find<ChatVirtualList>();
}

// The `row` component is a property and no child item. The first child is therefore the 600 by
// 1000 Item, and the result is the first item in it.
QQuickItem* SampleLists::View() const {
    return m_stage.stage->Scene()->childItems()[0]->childItems()[0];
}

} // namespace Dravelin
