#include "protocol/management/TextElements.h"

namespace Dravelin {

qsizetype CountTextElements(QStringView text) {
    qsizetype count = 0;
    bool takesMarks = false;
    for (const uint character : text.toUcs4()) {
        const bool isMark = QChar::isMark(character);
        if (!isMark || !takesMarks)
            ++count;
        const auto category = QChar::category(character);
        takesMarks = isMark || (category != QChar::Other_Control && category != QChar::Other_Format);
    }
    return count;
}

} // namespace Dravelin
