#pragma once

#include "tests/support/TestStage.h"
#include "ui/lists/ChatVirtualList.h"

namespace Dravelin {

/// A record is its own name and height.
struct SampleRecord {
    QString name;
    int height = 100;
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

    QQuickItem* View() const;

protected:
    /// `list` stands in a scene whose `scene.row` is the rows' template; `controller` stands in each row.
    void Load(const QString& list, const QString& imports = {}, const QString& controller = {});

    TestStage& m_stage;
};

} // namespace Dravelin
