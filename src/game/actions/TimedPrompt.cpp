#include "game/actions/TimedPrompt.h"

#include "game/board/GameLink.h"

#include <cmath>

namespace Dravelin {

void TimedPrompt::Open() {
    show(element());
    curentTime = 0;
    isShow = true;
    ShowSecondsLeft();
}

void TimedPrompt::Close() {
    curentTime = TimeOut;
    isShow = false;
    hide(element());
}

void TimedPrompt::Reply(const QString& command) {
    if (GameLink::SendOrTell(command))
        Close();
}

void TimedPrompt::OnFrame() {
    if (!isShow)
        return;
    curentTime += Time::Delta();
    if (curentTime >= TimeOut)
        Close();
    else
        ShowSecondsLeft();
}

void TimedPrompt::ShowSecondsLeft() {
    const int seconds = int(std::ceil(TimeOut - curentTime));
    if (std::exchange(m_secondsShown, seconds) != seconds)
        setText(txtTime, QString::number(seconds));
}

void ShowPlayer(int seat, QQuickItem* number, QQuickItem* name) {
    setText(number, QString::number(seat + 1));
    setRichText(name, GameLink::DisplayNameAt(seat));
}

} // namespace Dravelin
