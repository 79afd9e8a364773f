#pragma once

#include "engine/scene/Component.h"
#include "social/profile/names/ColoredName.h"

namespace Dravelin {

/// Puts a coloured name together, part by part, for the field that it is then written into. While a part is being
/// edited the others stand still.
class ColoredNameEditor : public Component {
    Q_OBJECT
    /// The field of the edited part's text.
    ELEMENT_AS(partText, PartText)
    /// Where the name comes from, and goes to.
    ELEMENT(target)
    Q_PROPERTY(QStringList palette READ Palette CONSTANT)
    /// Each with `text` and `color`.
    SHOWN_VALUE(QVariantList, parts, {})
    /// With the part that is being edited.
    SHOWN_VALUE(QString, preview, {})
    SHOWN_VALUE(int, length, 0)
    SHOWN_VALUE(QString, error, {})
    SHOWN_VALUE(bool, isPartOpen, false)
    /// The index of the edited part; -1 for a new one.
    SHOWN_VALUE(int, editing, -1)
    /// The edited part's colour.
    SHOWN_VALUE(QString, color, {})

public:
    static QStringList Palette() { return {ColoredName::Palette.begin(), ColoredName::Palette.end()}; }

    Q_INVOKABLE void Edit(int index);
    Q_INVOKABLE void Pick(const QString& colour);
    /// Shows the name with the edited part, after a change of its text.
    Q_INVOKABLE void PreviewDraft() { Show(ColoredName::Build(Draft())); }
    /// The part stays open while the name with it is not valid.
    Q_INVOKABLE void Save();
    Q_INVOKABLE void Delete();
    Q_INVOKABLE void ClosePart();
    /// Writes the name into the target. False when it cannot be used, or does not fit there.
    Q_INVOKABLE bool Apply();

protected:
    void OnShown() override;

private:
    QList<NameSegment> Draft() const;
    void Show(const ColoredName::Result& name);

    QList<NameSegment> m_segments;
};

} // namespace Dravelin
