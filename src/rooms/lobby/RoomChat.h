#pragma once

#include "engine/scene/Component.h"
#include "rooms/lobby/SentText.h"
#include "ui/lists/VirtualRows.h"

namespace Dravelin {

/// The text chat of the room's lobby. It keeps the last lines of the present room; the lobby page owns it.
class RoomChat : public Component {
    Q_OBJECT
    REFERENCE(Dravelin::VirtualRows, rows)
    ELEMENT(txtMessage)
    /// The newest line with its sender, for the page's footer.
    SHOWN_VALUE(QString, lastLine, {})
    SHOWN_VALUE(int, lineCount, 0)
    /// The lines that came since the chat was last open.
    SHOWN_VALUE(int, unread, 0)

public:
    static constexpr int LinesKept = 100;

    Q_INVOKABLE void Send();

protected:
    void OnCreated() override;
    void OnShown() override { Publish(unread, 0); }

private:
    struct Line {
        int avatar;
        QString sender;
        QString text;
        QString time;
        bool isMine;
    };

    void Receive(int id, const QString& text);
    void Clear();

    QList<Line> m_lines;
    SentText m_sent;
};

} // namespace Dravelin
