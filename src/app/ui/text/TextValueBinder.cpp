/*
 * Whenever it is shown, writes the text found under its topic and index into its element.
 */
#include "app/ui/text/TextValueBinder.h"

namespace Dravelin {

QML_COMPONENT(TextValueBinder)

QString TextValueBinder::GetTextValue(TopicLanguage topic, int index) {
    return TextValues::Strings(topic).value(index).Texts.value(0);
}

void TextValueBinder::OnShown() {
    setText(element(), GetTextValue(topic, IdString));
}

} // namespace Dravelin
