#include "ui/text/InteractionLabel.h"

#include "ui/text/InteractionText.h"

namespace Dravelin {

QML_COMPONENT(InteractionLabel)

void InteractionLabel::SetText(const QString& value) {
    Assign(InteractionText::Plain(value), false);
}

void InteractionLabel::SetRichText(const QString& value) {
    Assign(isSentence ? InteractionText::RichSentence(value) : InteractionText::RichName(Shortened(value, longest)),
           true);
}

void InteractionLabel::Assign(const QString& value, bool rich) {
    AssignTo(Legacy, value, rich);
    AssignTo(Styled, value, rich);
}

void InteractionLabel::AssignTo(QQuickItem* label, const QString& value, bool rich) const {
    // A plain text that is still there must not be read as markup when the format changes.
    setText(label, {});
    const bool styled = rich && value.contains(u'<');
    setValue(label, "textFormat", styled ? "StyledText" : "PlainText");
    setText(label, styled ? InteractionText::ToStyledText(value, !isSentence) : value);
}

} // namespace Dravelin
