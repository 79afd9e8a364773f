#pragma once

#include "engine/scene/Component.h"
#include "engine/scene/Living.h"

namespace Dravelin {

/// A feature's button or row in a page of somebody else. It stands in `place` for as long as that is there; entries of
/// one place stand in the order in which they are declared.
///
///     Entry { place: root.places.profileRows; content: ListRow { text: "سابقهٔ من"; onClicked: history.Open() } }
class Entry : public Component {
    Q_OBJECT
    TEMPLATE(content)
    Q_PROPERTY(QQuickItem* place READ Place WRITE SetPlace)

public:
    QQuickItem* Place() const { return m_place; }
    void SetPlace(QQuickItem* place);

protected:
    void OnCreated() override;

private:
    Living<Entry> m_living{this};
    QPointer<QQuickItem> m_place;
    QPointer<QQuickItem> m_copy;
    bool m_isReady = false;
};

} // namespace Dravelin
