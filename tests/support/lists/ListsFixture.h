/*
 * A scene fixture whose `lists` object loads into the fixture's own stage, with helpers that look
 * up rows and scroll.
 */
#pragma once

#include "tests/support/SceneTest.h"
#include "tests/support/lists/SampleLists.h"

namespace Dravelin {

/// `Lists` is SampleLists, or has more kinds of them.
template <class Lists>
class ListsFixture : public SceneTest {
protected:
    static auto Records(int first, int count, int height = 100) { return SampleLists::Records(first, count, height); }

    // Finds the row by the text that Records gives it, so Row(7) looks for "row 7".
    QRectF Row(int number) {
        const QQuickItem* row = FindShown(QString("row %1").arg(number));
        EXPECT_TRUE(row) << "row " << number;
        return boundsOf(row);
    }
    void ScrollTo(double offset) {
        setValue(lists.View(), "contentY", offset);
        Frames();
    }

    Lists lists{*this};
};

} // namespace Dravelin
