#pragma once

#include "engine/scene/Component.h"
#include "ui/text/TextValues.h"

namespace Dravelin {

/// Looks localised texts up, and writes one into its label or field each time that is shown.
///
///     PlainLabel { TextValueBinder { topic: TextValues.SenarioName; idString: 2 } }
class TextValueBinder : public Component {
    Q_OBJECT
    SETTING(Dravelin::TextValues::TopicLanguage, topic, TopicLanguage::GameStrings)
    SETTING_AS(int, idString, IdString, 0)

public:
    /// In the client's language; empty when the table has no such text.
    static QString GetTextValue(TopicLanguage topic, int index);

protected:
    void OnShown() override { setText(element(), GetTextValue(topic, IdString)); }
};

} // namespace Dravelin
