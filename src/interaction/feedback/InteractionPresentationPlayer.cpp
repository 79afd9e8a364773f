#include "interaction/feedback/InteractionPresentationPlayer.h"

#include "core/Rest.h"
#include "game/board/GamePlayManager.h"
#include "interaction/feedback/InteractionMessageView.h"
#include "net/NetworkManager.h"
#include "shell/audio/FxPlayer.h"
#include "shell/audio/Narator.h"
#include "ui/text/InteractionText.h"

namespace Dravelin::NewScenariosClient {
namespace {

constexpr int VoteSound = 12;
/// However long the server lets the end of a game play, nobody waits longer for the results.
constexpr double LongestEndingSeconds = 120;

} // namespace

QML_COMPONENT(InteractionPresentationPlayer)

void InteractionPresentationPlayer::Apply(const InteractionProjection& state, int elapsedMs) {
    if (state.JournalPageOnly)
        return;
    if (state.GameInstanceId != m_game)
        Clear();
    if (state.Sequence <= m_lastSequence)
        return;
    m_game = state.GameInstanceId;
    m_lastSequence = state.Sequence;

    const auto isNew = [&](const char* category, qint64 id) {
        return m_controller && m_controller->TryConsumeTransient(category, QString::number(id), state.Sequence);
    };
    if (m_voteSounds.Observe(state))
        FxPlayer::instance->PlayFx(VoteSound);
    if (state.PresentationSequence)
        Schedule(*state.PresentationSequence, elapsedMs);
    if (state.OneShot && isNew("fx", state.OneShot->Id))
        FxPlayer::instance->PlayGameFx(state.OneShot->SoundEffect);
    if (state.Notice && isNew("notice", state.Notice->Id) && elapsedMs < state.Notice->DurationMs) {
        if (m_notices.size() >= MostNotices)
            m_notices.removeFirst();
        m_notices += *state.Notice;
    }
    if (state.Inquiry && isNew("inquiry", state.Inquiry->Id) && elapsedMs < state.Inquiry->DurationMs)
        inquiry->Show(state.Inquiry->Header, state.Inquiry->Body, state.Inquiry->DurationMs - elapsedMs);
    if (state.Presentation && !state.Notice && !state.Inquiry)
        Show(*state.Presentation, elapsedMs);
}

void InteractionPresentationPlayer::Schedule(const QList<InteractionTimedPresentation>& sequence, int elapsedMs) {
    m_scheduled.clear();
    for (const auto& [startsAtMs, presentation] : sequence) {
        const double at = Time::Real() + (double(startsAtMs) - elapsedMs) / 1000;
        m_scheduled += Scheduled{at, presentation};
        const double end = std::min(at + presentation.DurationMs / 1000.0, Time::Real() + LongestEndingSeconds);
        endingUntil = std::max(endingUntil, end);
    }
}

void InteractionPresentationPlayer::Show(const InteractionPresentationMessage& presentation, int elapsedMs) {
    const auto& [body, header, position, durationMs, voices] = presentation;
    if (durationMs > 0 && elapsedMs >= durationMs)
        return;
    const int remaining = durationMs > 0 ? durationMs - elapsedMs : 0;
    if (!body.isEmpty() || !header.isEmpty()) {
        if (position == 0)
            GamePlayManager::instance->SetInteractionText(InteractionText::Plain(body), remaining);
        else
            message->Show(header, body, remaining);
    }
    if (!voices.isEmpty() &&
        !Narator::instance->PlayInteractionVoices(voices, NetworkManager::instance->RaviIndex, elapsedMs))
        Log::Warning("NewScenario", "New scenario narration asset is missing; the server text remains visible.");
}

void InteractionPresentationPlayer::OnFrame() {
    if (!m_controller || !m_controller->CanInteract()) {
        m_notices.clear();
        loopback->Hide();
        return;
    }
    if (!loopback->Visible() && !m_notices.isEmpty()) {
        const InteractionNotice notice = m_notices.dequeue();
        loopback->Show(notice.Header, notice.Body, notice.DurationMs);
    }
    PlayDue();
}

void InteractionPresentationPlayer::PlayDue() {
    // The narrator would leave out what he is late for.
    if (!m_scheduled.isEmpty())
        Rest::PutOff();
    const double now = Time::Real();
    const auto isDue = [&](const Scheduled& entry) { return entry.At <= now; };
    QList<Scheduled> due;
    std::ranges::copy_if(m_scheduled, std::back_inserter(due), isDue);
    m_scheduled.removeIf(isDue);
    for (const auto& [at, presentation] : due)
        Show(presentation, int(std::min((now - at) * 1000, 1e9)));
}

void InteractionPresentationPlayer::ForgetWaiting() {
    m_scheduled.clear();
    m_notices.clear();
    endingUntil = 0;
    for (InteractionMessageView* view : {message.data(), inquiry.data(), loopback.data()})
        view->Hide();
}

void InteractionPresentationPlayer::Clear() {
    ForgetWaiting();
    m_voteSounds.Clear();
    m_game = {};
    m_lastSequence = 0;
    Narator::instance->ResetPlayer();
}

void InteractionPresentationPlayer::ResetTransientPresentation() {
    ForgetWaiting();
    Narator::instance->ClearPendingPresentation();
}

} // namespace Dravelin::NewScenariosClient
