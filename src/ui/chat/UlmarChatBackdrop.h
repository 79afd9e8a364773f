#pragma once

#include "engine/scene/PictureItem.h"

namespace Dravelin {

/// A chat window's ground: the colours of four corners, flowing into each other.
class UlmarChatBackdrop : public PictureItem {
    Q_OBJECT
    Q_PROPERTY(bool isDark MEMBER m_isDark NOTIFY isDarkChanged)

public:
    explicit UlmarChatBackdrop(QQuickItem* parent = nullptr);

signals:
    void isDarkChanged();

private:
    void Draw();

    bool m_isDark = true;
};

} // namespace Dravelin
