#include "rooms/backgrounds/RoomBackgroundPicker.h"

#include "account/ShopCatalogPolicy.h"
#include "media/pictures/RoomBackgroundImageBinding.h"

namespace Dravelin {

QML_COMPONENT(RoomBackgroundCell)
QML_COMPONENT(RoomBackgroundPicker)

void RoomBackgroundCell::Bind(int id, const QString& title, const QImage& fallback, Action select) {
    setValue(Button, "objectName", QString("background%1").arg(id));
    setText(Caption, title);
    setPicture(Picture, fallback);
    removeHandlers(Button);
    onClick(Button, this, std::move(select));
}

void RoomBackgroundCell::State(bool allowed, bool selected) {
    setInteractable(Button, allowed);
    setShown(Locked, !allowed);
    setShown(Selected, selected);
}

bool RoomBackgroundPicker::Allowed(int id, int level, const MemoryOwnershipView& owned) {
    const bool isSold = ShopCatalogPolicy::IsPublic(CustomizationGroup::RoomBackground, id);
    return !isSold || level == ManagerLevel || level == ManagerLevel + 1 ||
           owned.Owns(CustomizationGroup::RoomBackground, id);
}

void RoomBackgroundPicker::Open(const QList<Background>& backgrounds, int current, std::function<bool()> authorized,
                                std::function<int()> level, std::function<bool(int)> apply, bool delivered) {
    Clear();
    m_authorized = std::move(authorized);
    m_access = std::move(level);
    m_submit = std::move(apply);
    m_selected = current;
    for (const Background& background : backgrounds) {
        auto* cell = componentOf<RoomBackgroundCell>(instantiate(CellTemplate, Rows));
        if (!cell)
            continue;
        const int id = background.id;
        cell->Bind(id, background.title, delivered ? QImage() : background.picture, [this, id] { Select(id); });
        if (delivered)
            RoomBackgroundImageBinding::AttachChoice(cell->Picture, id);
        m_cells[id] = cell;
    }
    show(element());
    RefreshOwnership();
    RefreshCells();
    layOutNow(Rows);
}

void RoomBackgroundPicker::Clear() {
    m_authorized = nullptr;
    m_access = nullptr;
    m_submit = nullptr;
    m_owned = {};
    m_cells.clear();
    destroyChildren(Rows);
}

void RoomBackgroundPicker::OnFrame() {
    if (!IsAuthorized()) {
        hide(element());
    } else if (m_nextCheck.Pass()) {
        RefreshOwnership();
        RefreshCells();
    }
}

void RoomBackgroundPicker::Select(int id) {
    RefreshOwnership();
    if (CanSelect(id))
        m_selected = id;
    RefreshCells();
}

void RoomBackgroundPicker::Apply() {
    RefreshOwnership();
    // A copy, because applying may hide the picker.
    const auto submit = m_submit;
    if (IsAuthorized() && CanSelect(m_selected) && submit(m_selected))
        hide(element());
}

bool RoomBackgroundPicker::CanSelect(int id) const {
    return m_cells.contains(id) && Allowed(id, m_access ? m_access() : -1, m_owned);
}

void RoomBackgroundPicker::RefreshCells() {
    for (const auto& [id, cell] : m_cells)
        cell->State(CanSelect(id), id == m_selected);
    setInteractable(Confirm, IsAuthorized() && CanSelect(m_selected));
}

} // namespace Dravelin
