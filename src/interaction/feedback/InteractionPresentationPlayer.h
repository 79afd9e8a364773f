#pragma once

#include "engine/scene/Component.h"
#include "interaction/board/VoteSoundTracker.h"
#include "scenarios/client/InteractionClientController.h"

#include <QQueue>

Q_MOC_INCLUDE("interaction/feedback/InteractionMessageView.h")

namespace Dravelin::NewScenariosClient {

class InteractionMessageView;

/// Plays what comes with a state once: sounds, lines, notices and inquiries.
class InteractionPresentationPlayer : public Component {
    Q_OBJECT
    REFERENCE(Dravelin::NewScenariosClient::InteractionMessageView, message)
    REFERENCE(Dravelin::NewScenariosClient::InteractionMessageView, inquiry)
    /// Shows the notices one after another.
    REFERENCE(Dravelin::NewScenariosClient::InteractionMessageView, loopback)

public:
    /// Beyond so many the oldest notice that waits is dropped.
    static constexpr qsizetype MostNotices = 128;

    void Initialize(InteractionClientController& state) { m_controller = &state; }
    /// `elapsedMs` is how long the state had to wait: so much of what it brings is over.
    void Apply(const InteractionProjection& state, int elapsedMs);
    /// Ends all that plays or waits, and hides the messages.
    void Clear();
    /// Ends all that plays or waits and hides the messages, but remembers what was played.
    void ResetTransientPresentation();

    /// The time of `Time::Real` until which the end of the game is played; the results wait for it.
    double endingUntil = 0;

protected:
    void OnFrame() override;

private:
    struct Scheduled {
        double At;
        InteractionPresentationMessage Message;
    };

    void Schedule(const QList<InteractionTimedPresentation>& sequence, int elapsedMs);
    void Show(const InteractionPresentationMessage& presentation, int elapsedMs);
    void PlayDue();
    void ForgetWaiting();

    QPointer<InteractionClientController> m_controller;
    QList<Scheduled> m_scheduled;
    QQueue<InteractionNotice> m_notices;
    QUuid m_game;
    qint64 m_lastSequence = 0;
    VoteSoundTracker m_voteSounds;
};

} // namespace Dravelin::NewScenariosClient
