#pragma once

#include "engine/scene/Component.h"
#include "ui/lists/VirtualRows.h"

namespace Dravelin {

/// The narrator's longer messages. A message that arrives while a timed one shows is added below it, or on the
/// shared kernel takes its place. The scene sizes the panel by its texts.
class PanelMessage : public Component {
    Q_OBJECT
    REFERENCE(Dravelin::VirtualRows, rows)
    SHOWN_VALUE(QString, header, {})
    SHOWN_VALUE(bool, hasHeader, false)
    SHOWN_VALUE(QStringList, bodies, {})

public:
    /// Beyond so many the oldest goes.
    static constexpr qsizetype MostMessages = 100;

    /// Without a time above zero the message stays until it is closed.
    void Bind(const QString& newHeader, const QString& newBody, double milliseconds);
    /// Starts the display time anew.
    void waitForCloseInUpdate();
    void ResetText();
    Q_INVOKABLE void ResetTextAndHide();

    double timeShow = 0;

protected:
    void OnCreated() override;
    void OnHidden() override { ResetText(); }

private:
    RoutineHandle m_closing;
};

} // namespace Dravelin
