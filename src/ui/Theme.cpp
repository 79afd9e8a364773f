#include "ui/Theme.h"

#include "engine/scene/Component.h"

namespace Dravelin {

QML_SINGLETON_TYPE(Theme)

bool Theme::isPiledUp(const QString& text) {
    constexpr int mostMarks = 3;
    int marks = 0;
    return std::ranges::any_of(text, [&](QChar unit) {
        if (unit.isMark())
            return ++marks > mostMarks;
        // Non-joiners and the like stand between marks without parting them.
        if (unit.category() != QChar::Other_Format)
            marks = 0;
        return false;
    });
}

} // namespace Dravelin
