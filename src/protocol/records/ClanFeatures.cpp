#include "protocol/records/ClanFeatures.h"

namespace Dravelin {

namespace {

bool IsPlain(QChar character) {
    constexpr QChar zeroWidthNonJoiner(0x200C);
    switch (character.category()) {
    case QChar::Other_Control:
    case QChar::Other_Surrogate:
    case QChar::Separator_Line:
    case QChar::Separator_Paragraph: return false;
    case QChar::Other_Format: return character == zeroWidthNonJoiner;
    default: return character != '<' && character != '>';
    }
}

} // namespace

bool ValidResponsibility(const QString& title) {
    constexpr int longest = 80;
    if (title.trimmed().size() > longest)
        return false;
    for (qsizetype place = 0; place < title.size(); ++place) {
        const bool isPair =
            title[place].isHighSurrogate() && place + 1 < title.size() && title[place + 1].isLowSurrogate();
        if (isPair)
            ++place;
        else if (!IsPlain(title[place]))
            return false;
    }
    return true;
}

} // namespace Dravelin
