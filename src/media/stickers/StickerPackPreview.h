#pragma once

#include "engine/scene/Component.h"

namespace Dravelin {

/// Knows the stickers of a pack. A negative number stands for no pack.
class StickerPackPreview : public Component {
    Q_OBJECT
    Q_PROPERTY(int pack READ Pack WRITE Bind)
    /// The stickers' keys in asset delivery; none for a pack that the catalogue does not know.
    SHOWN_VALUE(QStringList, stickers, {})

public:
    int Pack() const { return m_pack; }
    void Bind(int packId);

protected:
    void OnShown() override { Bind(m_pack); }

private:
    int m_pack = -1;
};

} // namespace Dravelin
