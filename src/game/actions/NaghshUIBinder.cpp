#include "game/actions/NaghshUIBinder.h"

#include "media/roles/SelfRoleReveal.h"
#include "shell/audio/MusicPlayer.h"

#include <QLineF>
#include <QRandomGenerator>

namespace Dravelin {

QML_COMPONENT(NaghshUIBinder)

bool NaghshUIBinder::BindDeliveredRole(bool modern, int scenario, int role) {
    if (deliveredRole) {
        deliveredRole->Bind(modern, scenario, role);
        ShowRoleOnOpenCard();
    }
    return deliveredRole;
}

void NaghshUIBinder::ShowRoleOnOpenCard() {
    if (deliveredRole && valueOf(objToAnimate, "faceUp").toBool())
        deliveredRole->Reveal(valueOf(objToAnimate, "picture").value<QQuickItem*>());
}

void NaghshUIBinder::StartRoleView() {
    PutBack();
    m_countdown = StartRoutine(CountDown());
    MusicPlayer::instance->SetState(MusicPlayer::RoleView);
}

Routine NaghshUIBinder::CountDown() {
    show(txtTiem);
    for (double left = timeRemian; left > 0.1; left -= Time::Delta()) {
        setText(txtTiem, QString::number(qRound(left)));
        co_await NextFrame();
    }
    GotoCenter(cards.value(QRandomGenerator::global()->bounded(cards.size())));
}

void NaghshUIBinder::GotoCenter(QQuickItem* card) {
    if (!card || !m_countdown.IsRunning() || isSeleted)
        return;
    m_countdown.Stop();
    hide(txtTiem);
    Publish(isSeleted, true);
    objToAnimate = card;
    BasePosition = card->position();
    setValue(card, "picked", true);
    StartRoutine(Reveal());
}

Routine NaghshUIBinder::Reveal() {
    while (QLineF(centreOf(objToAnimate), centreOf(center)).length() >= DistanceToStop) {
        co_await NextFrame();
        const double step = std::clamp(AnimateSpeed * Time::Delta(), 0.0, 1.0);
        const QPointF now = centreOf(objToAnimate);
        moveCentreTo(objToAnimate, now + (centreOf(center) - now) * step);
        setScale(objToAnimate, std::lerp(objToAnimate->scale(), Scale, step));
    }
    setValue(objToAnimate, "faceUp", true);
    ShowRoleOnOpenCard();

    co_await Seconds(SecForStartGame);
    PutBack();
    emit finished();
}

void NaghshUIBinder::PutBack() {
    StopAllRoutines();
    Publish(isSeleted, false);
    if (QQuickItem* card = std::exchange(objToAnimate, nullptr)) {
        setValue(card, "faceUp", false);
        setValue(card, "picked", false);
        card->setScale(1);
        card->setPosition(BasePosition);
    }
}

} // namespace Dravelin
