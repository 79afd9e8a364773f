#pragma once

#include "engine/scene/Component.h"
#include "ui/text/TextChunks.h"

namespace Dravelin {

/// Writes sanitised texts into the labels it is given; it owns neither.
class InteractionLabel : public Component {
    Q_OBJECT
    ELEMENT_AS(legacy, Legacy)
    ELEMENT_AS(styled, Styled)
    /// The texts are the game's own sentences: they keep their half-spaces, read from the right even when they begin
    /// with a Latin name, and may change their size. What players have written keeps the label's, or it would cover
    /// what stands around it.
    SETTING(bool, isSentence, false)
    /// What others have written goes no further, since to lay it out takes time. A sentence is shown whole.
    SETTING(int, longest, LongestChunk)

public:
    Q_INVOKABLE void SetText(const QString& value);
    Q_INVOKABLE void SetRichText(const QString& value);
    /// Takes a result of InteractionText.
    void Assign(const QString& value, bool rich);

private:
    void AssignTo(QQuickItem* label, const QString& value, bool rich) const;
};

} // namespace Dravelin
