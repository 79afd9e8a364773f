#pragma once

#include "engine/scene/Component.h"

namespace Dravelin {

/// Tells whether a text holds a forbidden word. The main scene holds the one instance, which reads its list when it
/// starts; until then, and when the list is missing, every text passes.
class ProfanityFilter : public Component {
    Q_OBJECT
    SCENE_INSTANCE(ProfanityFilter, instance)
    SETTING(QString, listPath, ":/qml/Dravelin/Net/chat/ProfanityList.txt")

public:
    /// Looks for each word anywhere in the text, letter for letter: the caller prepares the text.
    bool ContainsProfanity(const QString& input, QString* foundWord = nullptr) const;
    void LoadProfanityList();

protected:
    void OnStarted() override { LoadProfanityList(); }

private:
    QSet<QString> profanitySet;
    bool isLoaded = false;
};

} // namespace Dravelin
