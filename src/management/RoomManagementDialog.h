#pragma once

#include "engine/scene/Component.h"

namespace Dravelin::RoomManagementClient {

/// A title over choices, or over a line of text. It closes by itself as soon as `authorized` fails, and then none of
/// its choices does anything any more.
class RoomManagementDialog : public Component {
    Q_OBJECT
    SHOWN_VALUE(QString, title, {})
    /// Of each row its `text` and `picture`, and whether it `isChoice` and `isSelected`.
    SHOWN_VALUE(QVariantList, rows, {})
    /// There is something to confirm, and it can be confirmed now.
    SHOWN_VALUE(bool, hasConfirm, false)
    SHOWN_VALUE(bool, canConfirm, false)
    SHOWN_VALUE(bool, hasInput, false)
    Q_PROPERTY(QString input READ Input WRITE SetInput NOTIFY published)

public:
    using Check = std::function<bool()>;

    /// `submit` answers whether the dialog is done.
    void Open(const QString& title, Check authorized, Check submit = {});
    /// `submit` gets a text of at most so many letters as a reader counts them, in one line.
    void Prompt(const QString& title, const QString& text, int maximum, Check authorized,
                std::function<bool(const QString&)> submit);
    /// Gives the row's number, for `Select`.
    int AddChoice(const QString& text, Action action, bool isSelected = false, const QString& picture = {});
    void AddText(const QString& text) { AddRow(text, false, false, {}, {}); }
    /// Marks this choice alone.
    void Select(int row);

    Q_INVOKABLE void Choose(int row);
    Q_INVOKABLE void Confirm();
    Q_INVOKABLE void Hide() { hide(element()); }

    QString Input() const { return m_input; }
    void SetInput(const QString& text);

protected:
    void OnFrame() override;
    void OnHidden() override { Clear(); }

private:
    bool IsAuthorized() const { return m_authorized && m_authorized(); }
    bool IsTextValid() const;
    void AddRow(const QString& text, bool isChoice, bool isSelected, const QString& picture, Action action);
    void Clear();

    Check m_authorized;
    Check m_submit;
    std::vector<Action> m_actions;
    /// The scene makes all rows anew for each one that it is told of, so it hears of them together, but before it is
    /// drawn: without any row the dialog would collapse.
    bool m_hasNewRows = false;
    QString m_input;
    int m_maximum = 0;
};

} // namespace Dravelin::RoomManagementClient
