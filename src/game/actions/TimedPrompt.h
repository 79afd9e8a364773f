#pragma once

#include "engine/scene/Component.h"
#include "engine/scene/Living.h"

namespace Dravelin {

/// A panel of the game page that counts its seconds down, and closes without an answer when they are up.
class TimedPrompt : public Component {
    Q_OBJECT
    ELEMENT(txtTime)
    /// How many seconds it stays open, for a scene to set.
    Q_PROPERTY(double timeOut MEMBER TimeOut)

public:
    Q_INVOKABLE void Close();

    double TimeOut;
    double curentTime = 0;
    bool isShow = false;

protected:
    explicit TimedPrompt(double timeOut = 6) : TimeOut(timeOut) {}

    /// Shows the panel, and starts its countdown anew.
    void Open();
    /// Sends the answer and closes. While the link is down it tells the player, and the countdown goes on.
    void Reply(const QString& command);

    void OnFrame() override;
    void OnHidden() override { isShow = false; }

private:
    void ShowSecondsLeft();

    Living<TimedPrompt> m_living{this};
    int m_secondsShown = -1;
};

/// Writes a seat's number, as players count, and the name of whoever sits there.
void ShowPlayer(int seat, QQuickItem* number, QQuickItem* name);

} // namespace Dravelin
