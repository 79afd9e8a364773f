#pragma once

#include "core/Scope.h"
#include "guide/client/GuideClient.h"
#include "ui/lists/PagedLoad.h"
#include "ui/lists/RecordRows.h"

namespace Dravelin::Guide {

/// Up to `GuideDetailsView::LineLength` roles of one side, which stand side by side.
struct GuideRoleLine {
    int Number = 0;
    GuideSide Side = GuideSide::Citizen;
    /// It begins its side.
    bool IsFirst = false;
    QList<GuideRole> Roles;

    bool operator==(const GuideRoleLine&) const = default;
    RECORD(Number, Side, IsFirst, Roles)
};

/// The guide of one scenario, and its roles.
class GuideDetailsView : public Component {
    Q_OBJECT
    Q_PROPERTY(QAbstractItemModel* roles READ Roles CONSTANT)
    /// How the roles are read or, while it is shown, the guide.
    Q_PROPERTY(Dravelin::PagedLoad* pages READ Pages CONSTANT)
    /// What is known of the scenario; empty until there is something.
    SHOWN_VALUE(QVariantMap, scenario, {})
    /// The guide in its chunks.
    SHOWN_VALUE(QStringList, text, {})
    SHOWN_VALUE(bool, showsRoles, false)
    /// Its guide has been read; its roles wait for that.
    SHOWN_VALUE(bool, hasGuide, false)

public:
    enum Layout { LineLength = 4 };
    Q_ENUM(Layout)

    QAbstractItemModel* Roles() { return &m_lines; }
    PagedLoad* Pages() { return &m_pages; }

    /// `known` may tell no more than the scenario's id.
    void Open(const GuideScenario& known);
    Q_INVOKABLE void SelectRoleTab(bool show);

signals:
    void received(const Dravelin::Guide::GuideScenario& scenario);

protected:
    /// It closes with its window, and does not stand there when that opens again.
    void OnHidden() override;

private:
    Task<> LoadGuide();
    Task<> LoadRoles(PagedLoad::Part part);
    void DrawRoles();
    void ClearRoles();
    void Empty();

    GuideScenario m_selected;
    QList<GuideRole> m_roles;
    RecordRows<GuideRoleLine, &GuideRoleLine::Number> m_lines;
    /// A cursor is the number of the last page.
    PagesAfter<int> m_pages{this, [this](auto part) { return showsRoles ? LoadRoles(part) : LoadGuide(); }};
};

} // namespace Dravelin::Guide
