/*
 * Edits a coloured name part by part on its own list, and writes to the target only in Apply. Edit
 * opens a part, Draft lays its text and colour over the kept parts for the preview, and Save keeps
 * that draft if Build accepts it. Apply uses the kept parts alone, so an open part must be saved
 * first.
 */
#include "social/profile/names/ColoredNameEditor.h"

namespace Dravelin {

QML_COMPONENT(ColoredNameEditor)

void ColoredNameEditor::OnShown() {
    // Each showing starts from the target's text, so parts that were saved but not applied are
    // dropped.
    m_segments = ColoredName::Parse(textOf(target));
    ClosePart();
}

void ColoredNameEditor::ClosePart() {
    QVariantList rows;
    for (const NameSegment& segment : std::as_const(m_segments))
        rows.append(QVariantMap{{"text", segment.Text}, {"color", '#' + segment.Color}});
    Publish(parts, rows);
    Publish(isPartOpen, false);
    Show(ColoredName::Build(m_segments));
}

void ColoredNameEditor::Edit(int index) {
    // A negative index opens an empty white part; any other must be an existing index.
    const NameSegment segment = index < 0 ? NameSegment{{}, ColoredName::Palette[0]} : m_segments.at(index);
    // Draft reads the index, the colour and the field, so all three are set before the preview.
    Publish(editing, index);
    Publish(color, segment.Color);
    setText(PartText, segment.Text);
    Publish(isPartOpen, true);
    PreviewDraft();
}

void ColoredNameEditor::Pick(const QString& colour) {
    Publish(color, colour);
    PreviewDraft();
}

QList<NameSegment> ColoredNameEditor::Draft() const {
    QList<NameSegment> draft = m_segments;
    const NameSegment edited{textOf(PartText), color};
    if (editing < 0)
        draft.append(edited);
    else
        draft[editing] = edited;
    return draft;
}

void ColoredNameEditor::Show(const ColoredName::Result& name) {
    Publish(preview, name.value);
    Publish(length, int(name.value.size()));
    Publish(error, name.error);
}

void ColoredNameEditor::Save() {
    const QList<NameSegment> draft = Draft();
    if (const auto name = ColoredName::Build(draft); !name.error.isEmpty())
        return Show(name);
    m_segments = draft;
    ClosePart();
}

void ColoredNameEditor::Delete() {
    // A new part is not in the list yet, so deleting it only closes it.
    if (editing >= 0)
        m_segments.removeAt(editing);
    ClosePart();
}

bool ColoredNameEditor::Apply() {
    // Built again because the list can be empty after Delete, which Build refuses.
    const auto name = ColoredName::Build(m_segments);
    if (!target || !name.error.isEmpty())
        return false;
    // Qt's fields take 32767 characters unless told otherwise.
    if (name.value.size() > valueOf(target, "maximumLength").toInt()) {
        // A name cut short inside a tag would no longer parse into parts, so nothing is written at
        // all.
        Publish(
            error,
            "ظرفیت کادر تغییر نام برای این متن کافی نیست؛ نام کوتاه نمی‌شود.");
        return false;
    }
    setText(target, name.value);
    return true;
}

} // namespace Dravelin
