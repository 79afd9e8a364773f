#include "ui/text/InteractionLabel.h"

#include "ui/text/InteractionText.h"

#include <algorithm>

namespace Dravelin {

QML_COMPONENT(InteractionLabel)

void InteractionLabel::SetText(const QString& value) {
    Assign(InteractionText::Plain(value), false);
}

void InteractionLabel::SetRichText(const QString& value) {
    // The sanitiser makes a space of every half-space, which in a sentence would part a word and break lines in it.
    constexpr QChar HalfSpace(0x200C);
    constexpr QChar Kept(0xE000);
    if (isSentence)
        Assign(InteractionText::RichName(QString(value).replace(HalfSpace, Kept)).replace(Kept, HalfSpace), true);
    else
        Assign(InteractionText::RichName(value), true);
}

void InteractionLabel::Assign(const QString& value, bool rich) {
    const bool turned =
        isSentence && !value.isRightToLeft() && std::ranges::any_of(value, InteractionText::IsRtlCharacter);
    const QString text = turned ? u'\u200F' + value : value;
    AssignTo(Legacy, text, rich);
    AssignTo(Styled, text, rich);
}

void InteractionLabel::AssignTo(QQuickItem* label, const QString& value, bool rich) const {
    // A plain text that is still there must not be read as markup when the format changes.
    setText(label, {});
    const bool styled = rich && value.contains(u'<');
    setValue(label, "textFormat", styled ? "StyledText" : "PlainText");
    setText(label, styled ? InteractionText::ToStyledText(value, oneSize) : value);
}

} // namespace Dravelin
