#include "ui/text/TextValueBinder.h"

#include "settings/GameState.h"

namespace Dravelin {

QML_COMPONENT(TextValueBinder)

QString TextValueBinder::GetTextValue(TopicLanguage topic, int index) {
    const int language = GameState::instance ? GameState::instance->LanguageIndex : 0;
    return TextValues::Strings(topic).value(index).Texts.value(language);
}

} // namespace Dravelin
