#include "management/RoomManagementDialog.h"

#include "protocol/management/TextElements.h"

namespace Dravelin::RoomManagementClient {

QML_COMPONENT(RoomManagementDialog)

void RoomManagementDialog::Open(const QString& text, Check authorized, Check submit) {
    Clear();
    m_authorized = std::move(authorized);
    m_submit = std::move(submit);
    Publish(title, text);
    Publish(hasConfirm, bool(m_submit));
    Publish(canConfirm, hasConfirm);
    show(element());
}

void RoomManagementDialog::Prompt(const QString& text, const QString& initial, int maximum, Check authorized,
                                  std::function<bool(const QString&)> submit) {
    Open(text, std::move(authorized), [this, submit = std::move(submit)] { return submit(m_input); });
    m_maximum = maximum;
    SetInput(initial);
    Publish(hasInput, true);
}

int RoomManagementDialog::AddChoice(const QString& text, Action action, bool isSelected, const QString& picture) {
    AddRow(text, true, isSelected, picture, std::move(action));
    return int(rows.size()) - 1;
}

void RoomManagementDialog::AddRow(const QString& text, bool isChoice, bool isSelected, const QString& picture,
                                  Action action) {
    m_actions.push_back(std::move(action));
    rows.append(QVariantMap{{"text", text}, {"isChoice", isChoice}, {"isSelected", isSelected}, {"picture", picture}});
    if (!std::exchange(m_hasNewRows, true))
        MainThread::Post([self = QPointer(this)] {
            if (self) {
                self->m_hasNewRows = false;
                emit self->published();
            }
        });
}

void RoomManagementDialog::Select(int row) {
    for (int index = 0; index < rows.size(); ++index) {
        QVariantMap changed = rows[index].toMap();
        changed["isSelected"] = index == row;
        rows[index] = changed;
    }
    emit published();
}

void RoomManagementDialog::Choose(int row) {
    if (!IsAuthorized() || row < 0 || row >= std::ssize(m_actions))
        return;
    // A copy, because the action may close the dialog.
    if (const Action action = m_actions[size_t(row)])
        action();
}

void RoomManagementDialog::Confirm() {
    const Check submit = m_submit;
    if (submit && IsAuthorized() && IsTextValid() && submit())
        Hide();
}

void RoomManagementDialog::SetInput(const QString& text) {
    if (std::exchange(m_input, text) != text)
        emit published();
    Publish(canConfirm, IsTextValid());
}

bool RoomManagementDialog::IsTextValid() const {
    return m_maximum == 0 ||
           (CountTextElements(m_input) <= m_maximum &&
            std::ranges::none_of(m_input, [](QChar letter) { return letter.category() == QChar::Other_Control; }));
}

void RoomManagementDialog::OnFrame() {
    if (!IsAuthorized())
        Hide();
}

void RoomManagementDialog::Clear() {
    m_authorized = nullptr;
    m_submit = nullptr;
    m_actions.clear();
    m_maximum = 0;
    m_input.clear();
    Publish(rows, {});
    Publish(hasInput, false);
}

} // namespace Dravelin::RoomManagementClient
