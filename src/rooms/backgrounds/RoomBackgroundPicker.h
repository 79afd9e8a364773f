#pragma once

#include "core/Throttle.h"
#include "engine/scene/Component.h"
#include "media/appearance/SelfProfileAppearanceContext.h"

#include <map>

namespace Dravelin {

/// One background in the picker.
class RoomBackgroundCell : public Component {
    Q_OBJECT
    ELEMENT_AS(button, Button)
    ELEMENT_AS(picture, Picture)
    ELEMENT_AS(selected, Selected)
    ELEMENT_AS(caption, Caption)
    ELEMENT_AS(locked, Locked)

public:
    void Bind(int id, const QString& title, const QImage& fallback, Action select);
    void State(bool allowed, bool selected);
};

/// A grid of backgrounds from which one is chosen. Whoever opens it supplies the list and applies the choice; hiding it
/// forgets both.
class RoomBackgroundPicker : public Component {
    Q_OBJECT
    ELEMENT_AS(rows, Rows)
    ELEMENT_AS(confirm, Confirm)
    TEMPLATE_AS(cellTemplate, CellTemplate)

public:
    struct Background {
        int id = 0;
        QString title;
        QImage picture;
    };

    /// The lower of the two access levels to which every background is open.
    static constexpr int ManagerLevel = 4;

    static bool Allowed(int id, int level, const MemoryOwnershipView& owned);

    std::shared_ptr<ISelfProfileAppearanceSource> Source = std::make_shared<GameSelfProfileAppearanceSource>();

    /// It closes by itself once `authorized` fails, and stays open when `apply` refuses. With `delivered` the pictures
    /// are delivered art, and those of the list are not used.
    void Open(const QList<Background>& backgrounds, int current, std::function<bool()> authorized,
              std::function<int()> level, std::function<bool(int)> apply, bool delivered);
    Q_INVOKABLE void Apply();

protected:
    void OnFrame() override;
    void OnHidden() override { Clear(); }

private:
    void Clear();
    void Select(int id);
    bool IsAuthorized() const { return m_authorized && m_authorized(); }
    bool CanSelect(int id) const;
    void RefreshOwnership() { m_owned = Source->Owned(); }
    void RefreshCells();

    std::map<int, QPointer<RoomBackgroundCell>> m_cells;
    MemoryOwnershipView m_owned;
    std::function<bool()> m_authorized;
    std::function<int()> m_access;
    std::function<bool(int)> m_submit;
    int m_selected = 0;
    Throttle m_nextCheck{0.25};
};

} // namespace Dravelin
