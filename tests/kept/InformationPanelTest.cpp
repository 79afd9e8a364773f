/*
 * Builds a panel of mixed rows, clicks through it from end to end, and counts answers and requests
 * to close in two properties of the root item.
 */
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
            component Option: GenericOption {
                required property int index
                required property var modelData

                text: modelData.text
                imageId: modelData.imageId
            }
            InformationPanel {
                title: "وضعیت بازی و اطلاعات من"
                onDismissed: ++root.dismissals
                GenericField {
                    id: pair
                    caption: "دو در هر ردیف"
                    perLine: 2
                    options: [
                        { text: "با تصویر", imageId: 4 },
                        { text: "A very long answer that needs more than a single line", imageId: 5 },
                        { text: "بی تصویر", imageId: -1 }
                    ]
                    Option { width: pair.optionWidth; selected: index === 0; enabled: index < 2; onClicked: ++root.answers }
                }
                RecordedImage { width: 200; height: 200; layers: [3, 32] }
                ToolbarButton { text: "وضعیت بازی"; iconName: "info" }
                Repeater { model: 20; GenericField { id: row; caption: "ردیف " + index; options: [{ text: "گزینه " + index, imageId: -1 }]; Option { width: row.optionWidth } } }
            }
        })");
    Picture("interaction-pieces");
    // Option 19 is in the last of the 20 repeated rows, so reaching it means scrolling down, and
    // the long answer in the first field means scrolling back up. Option 19 has no click handler,
    // so answers ends at 1, not 2.
    Click("گزینه 19");
    Click("A very long answer that needs more than a single line");
    EXPECT_EQ(valueOf(root, "answers").toInt(), 1);
    Click("بستن");
    // The panel asks to be closed but stays, since its dismissed signal does no more here than
    // raise the counter. That is why Escape after the button makes a second request.
    Key(Qt::Key_Escape);
    EXPECT_EQ(valueOf(root, "dismissals").toInt(), 2);
}

} // namespace
} // namespace Dravelin
