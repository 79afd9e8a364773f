#include "tests/support/SceneTest.h"

namespace Dravelin {
namespace {

TEST_F(SceneTest, APanelScrollsItsRowsAndAsksToBeClosed) {
    QQuickItem* root = Load(R"(import Dravelin.Interaction
        import Dravelin.Kept
        import Dravelin.Ui
        Item {
            id: root
            property int dismissals: 0
            property int answers: 0
            anchors.fill: parent
            InformationPanel {
                title: "وضعیت بازی و اطلاعات من"
                onDismissed: ++root.dismissals
                GenericField {
                    caption: "دو در هر ردیف"
                    perLine: 2
                    GenericOption { text: "با تصویر"; imageId: 4; selected: true }
                    GenericOption { text: "A very long answer that needs more than a single line"; imageId: 5; onClicked: ++root.answers }
                    GenericOption { text: "بی تصویر"; enabled: false }
                }
                RecordedImage { width: 200; height: 200; layers: [3, 32] }
                ToolbarButton { text: "وضعیت بازی"; iconName: "info" }
                Repeater { model: 20; GenericField { caption: "ردیف " + index; GenericOption { text: "گزینه " + index } } }
            }
        })");
    Picture("interaction-pieces");
    Click("گزینه 19");
    Click("A very long answer that needs more than a single line");
    EXPECT_EQ(valueOf(root, "answers").toInt(), 1);
    Click("بستن");
    Key(Qt::Key_Escape);
    EXPECT_EQ(valueOf(root, "dismissals").toInt(), 2);
}

} // namespace
} // namespace Dravelin
