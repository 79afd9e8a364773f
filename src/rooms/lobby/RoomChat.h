#pragma once

#include "engine/scene/Component.h"

namespace Dravelin {

/// The text chat of the room's lobby. It keeps the last lines of the present room; the lobby page owns it.
class RoomChat : public Component {
    Q_OBJECT
    ELEMENT(rows)
    TEMPLATE(templateRow)
    ELEMENT(txtMessage)
    /// The newest line with its sender, for the page's footer.
    SHOWN_VALUE(QString, lastLine, {})
    /// The lines that came since the chat was last open.
    SHOWN_VALUE(int, unread, 0)

public:
    static constexpr int LinesKept = 100;
    static constexpr int LongestLine = 500;

    Q_INVOKABLE void Send();

protected:
    void OnCreated() override;
    void OnShown() override { Publish(unread, 0); }

private:
    void Receive(int id, const QString& text);
    void Clear();
};

} // namespace Dravelin
