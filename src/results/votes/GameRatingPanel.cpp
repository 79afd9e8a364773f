#include "results/votes/GameRatingPanel.h"

#include "results/report/ResultsPresentation.h"

#include <QGuiApplication>

namespace Dravelin::Results {

QML_COMPONENT(GameRatingPanel)

void GameRatingPanel::OnCreated() {
    // Whoever comes back to the game may have voted elsewhere.
    connect(qGuiApp, &QGuiApplication::applicationStateChanged, this, [this](Qt::ApplicationState state) {
        if (state == Qt::ApplicationActive)
            Refresh();
    });
}

void GameRatingPanel::Open(const ResultsContext& account, const QUuid& game, AttemptPtr pending, Remember remember,
                           Validity valid) {
    Close();
    m_account = account;
    m_game = game;
    m_attempt = std::move(pending);
    m_remember = std::move(remember);
    m_valid = std::move(valid);
    m_selected = m_attempt ? m_attempt->Value : 0;
    show(element());
    if (IsCurrent())
        Forget(ReadAsync());
    else
        Close();
}

void GameRatingPanel::OnHidden() {
    m_account.reset();
    m_valid = {};
    m_remember = {};
    m_attempt.reset();
    m_vote.reset();
    m_clock.reset();
    m_selected = 0;
    Publish(status, {});
    Publish(countdown, {});
}

void GameRatingPanel::OnFrame() {
    if (!IsCurrent())
        return Close();
    // It goes on counting when the vote could not be read again.
    const double seconds = m_clock ? m_clock->Remaining(Time::Real()) : 0;
    QString left;
    if (!IsOpenVote())
        left = "ثبت نهایی شده";
    else if (seconds > 0)
        left = "زمان باقی‌مانده: " + ResultsPresentation::Duration(qint64(std::ceil(seconds)));
    else if (m_clock)
        left = "مهلت ثبت رضایت تمام شده است.";
    Publish(countdown, left);
    ShowControls();
}

void GameRatingPanel::ShowControls() {
    const bool canVote = !busy && IsLive();
    const std::optional<int> stored = m_vote && m_vote->Value ? m_vote->Value
                                      : m_attempt             ? m_attempt->AcceptedValue
                                                              : std::nullopt;
    Publish(chosen, stored.value_or(m_selected));
    Publish(canChoose, canVote && !m_attempt);
    Publish(canSubmit, canVote && m_selected > 0);
    Publish(isRetry, IsOpenVote() && m_attempt);
    Publish(isStored, !IsOpenVote());
}

void GameRatingPanel::Refresh() {
    if (IsCurrent() && !busy)
        Forget(ReadAsync());
}

void GameRatingPanel::Choose(int value) {
    if (!IsCurrent() || busy || m_attempt || !IsLive())
        return;
    m_selected = value;
    ShowControls();
}

void GameRatingPanel::Submit() {
    if (!IsCurrent() || busy || m_selected == 0 || !IsLive())
        return;
    if (!m_attempt && m_remember)
        m_attempt = m_remember(m_selected);
    if (m_attempt)
        Forget(SendAsync(m_attempt));
    else
        Publish(status, "ثبت رأی اکنون ممکن نیست؛ دوباره تلاش کنید.");
}

Scope GameRatingPanel::BeginRequest(const QString& news) {
    const Scope request = m_request.Begin(m_account->Ended());
    Publish(status, news);
    Publish(busy, true);
    ShowControls();
    return request;
}

Task<> GameRatingPanel::ReadAsync() {
    const ResultsContext account = *m_account;
    const Scope request = BeginRequest("در حال بررسی امکان ثبت رضایت…");
    const auto done = request.AtEnd([this] {
        Publish(busy, false);
        ShowControls();
    });
    const double asked = Time::Real();
    const ApiResult<RatingStatus> answer = co_await request(account.Client.Vote(m_game, request.Token()));
    if (!IsCurrent())
        co_return;
    if (answer.IsFailure()) {
        m_vote.reset();
        Publish(status, ResultsPresentation::Error(answer.Error(), true));
        co_return;
    }
    m_vote = answer.Value();
    m_clock.emplace(*m_vote, asked);
    // A vote that was given elsewhere is remembered, too.
    if (!m_attempt && m_vote->HasVoted && m_remember)
        m_attempt = m_remember(*m_vote->Value);
    if (m_attempt)
        m_attempt->Observe(*m_vote);
    Publish(
        status,
        m_vote->HasVoted ? "رأی رضایت شما ثبت شده است."
        : m_attempt
            ? "تأیید ثبت دریافت نشده؛ فقط همان انتخاب قبلی دوباره ارسال می‌شود."
            : "رضایت شما از این بازی چقدر بود؟ ثبت رأی اختیاری است.");
}

Task<> GameRatingPanel::SendAsync(AttemptPtr attempt) {
    const ResultsContext account = *m_account;
    const Scope request = BeginRequest("در حال ثبت رضایت…");
    const auto done = request.AtEnd([this] {
        Publish(busy, false);
        ShowControls();
    });
    // The vote goes on when the panel is closed.
    const Scope vote(this, account.Ended());
    const ApiResult<RatingStatus> answer =
        co_await vote(account.Client.Rate(m_game, attempt->RequestId, attempt->Value));
    if (answer.IsSuccess())
        attempt->Observe(answer.Value());
    request.ThrowIfOver();
    if (!IsCurrent())
        co_return;
    if (answer.IsFailure()) {
        // Whether it counts, only the backend can say.
        Forget(ReadAsync());
        co_return;
    }
    m_vote = answer.Value();
    Publish(status, "رأی رضایت شما ثبت شد. ممنون!");
}

} // namespace Dravelin::Results
