#pragma once

#include "engine/scene/Component.h"

namespace Dravelin {

/// Shows the backend's picture messages one after another, and remembers on the device how far they were seen.
class MessageBoardManager : public Component {
    Q_OBJECT
    ELEMENT(img)
    ELEMENT(loader)
    ELEMENT(btnExit)
    ELEMENT(txtError)
    ELEMENT(btnView)

public:
    int CurentId = -1;

    /// Opens the board at the first message whose number is above `lastSeen`, if there is one.
    Q_INVOKABLE void OpenAfter(int lastSeen);
    /// Moves on to the next message, or hides the board after the last.
    Q_INVOKABLE void CloseBoard();

protected:
    void OnHidden() override { setPicture(img, {}); }

private:
    /// Shows the message at that place of the list, since numbers may repeat. Hides the board after the last.
    void LoadBoard(qsizetype place);
    Routine DownloadImage(QString MediaUrl, QString link);

    qsizetype m_place = 0;
    RoutineHandle m_download;
};

} // namespace Dravelin
