#pragma once

#include "engine/scene/Component.h"

namespace Dravelin::PrivateChat {

/// What the picker offers: all that is delivered. Nothing while the pictures are not ready.
class ChatPickerCatalog : public Component {
    Q_OBJECT
    SHOWN_VALUE(QList<int>, emoji, {})
    SHOWN_VALUE(QList<int>, packs, {})

protected:
    void OnShown() override;
};

} // namespace Dravelin::PrivateChat
