#include "competitions/judging/JudgeSheet.h"

#include "competitions/judging/CompetitionJson.h"
#include "core/Time.h"

namespace Dravelin::Competitions {

namespace {

constexpr double DraftSeconds = 0.35;
/// Nothing is sent later than so long before the end.
constexpr double LastSeconds = 0.25;

/// A failure ends the step.
template <class T>
T ValueOf(const ApiResult<T>& answer) {
    if (answer.IsSuccess())
        return answer.Value();
    if (answer.Error().Kind == ApiErrorKind::Parse)
        throw JsonError(answer.Error().Message.toStdString());
    throw ServiceFailure(answer.Error());
}

} // namespace

struct JudgeSheet::Acknowledgement {
    QUuid competitionId;
    QUuid judgeRoundId;
    int draftRevision = 0;
    bool isFinal = false;
    QList<JudgeRating> ratings;
    RECORD(competitionId, judgeRoundId, draftRevision | AtLeast(1), isFinal, ratings | UpTo(16))

    static Acknowledgement Of(const Json& data) { return CompetitionJson::Answers.ReadPart<Acknowledgement>(data); }
};

JudgeSheet::JudgeSheet(CompetitionClient client, QUuid competition)
    : Competition(competition), m_client(std::move(client)) {}

double JudgeSheet::Remaining() const {
    return std::max(0., m_end - Time::Real());
}

bool JudgeSheet::Editable() const {
    return !m_client.Ended().stop_requested() && !m_isAccessDenied && !m_needsReload && m_state && m_state->CanJudge &&
           !m_state->Final && !m_isFinalRequested && Remaining() > 0;
}

void JudgeSheet::Select(int user, int value) {
    if (!Editable() || !m_state->Candidates.contains(user) || value < JudgeRating::Lowest ||
        value > JudgeRating::Highest)
        return;
    m_choices[user] = value;
    NoteEdit();
}

void JudgeSheet::Clear(int user) {
    if (Editable() && m_choices.remove(user))
        NoteEdit();
}

void JudgeSheet::NoteEdit() {
    ++m_edits;
    Schedule(std::min(DraftSeconds, std::max(0., Remaining() - LastSeconds)));
    m_status = "انتخاب تازه در انتظار ذخیره است…";
    emit Changed();
}

void JudgeSheet::RequestFinal() {
    if (!Editable())
        return;
    m_isFinalRequested = true;
    Schedule(0);
    m_status = "در حال ثبت نهایی انتخاب‌های واردشده…";
    emit Changed();
}

void JudgeSheet::Schedule(double seconds) {
    if (!m_pending && !m_isBusy)
        m_due = Time::Real() + seconds;
}

void JudgeSheet::Tick() {
    if (!m_isBusy && !m_isAccessDenied && Time::Real() >= m_due)
        Forget(Pump(false));
}

Task<> JudgeSheet::Pump(bool forceRead) {
    if (!forceRead && (m_isBusy || m_isAccessDenied || Time::Real() < m_due))
        co_return;
    const Scope step(this, m_client.Ended());
    while (m_isBusy)
        co_await step(m_stepEnd);
    m_isBusy = true;
    m_stepEnd = Completion<>();
    const auto end = step.AtEnd([this] {
        if (m_client.Ended().stop_requested())
            m_status = "نشست حساب تغییر کرده است.";
        m_isBusy = false;
        m_stepEnd.TrySet();
        emit Changed();
    });
    try {
        const double pause = co_await Step(step);
        m_due = Time::Real() + pause;
    } catch (const ServiceFailure& refusal) {
        Refuse(refusal.Error);
    } catch (const std::exception&) {
        step.ThrowIfOver();
        m_status =
            "دریافت یا تأیید برگه انجام نشد؛ وضعیت دوباره بررسی می‌شود.";
        m_due = Time::Real() + 2;
    }
}

Task<double> JudgeSheet::Step(Scope step) {
    if (!m_state || m_needsReload || m_isAccessDenied) {
        co_await Read(step, true);
        co_return 2.0;
    }
    if (m_pending) {
        co_await Settle(step);
        co_return PauseAfterAnswer();
    }
    if (m_state->Final || !m_state->CanJudge || Remaining() <= 0) {
        co_await Read(step, false);
        co_return 3.0;
    }
    if (HasToSend()) {
        m_pending = Snapshot();
        co_await Submit(step);
        co_return PauseAfterAnswer();
    }
    const int revision = m_state->Revision;
    co_await Read(step, false);
    if (m_state->Revision != revision) {
        TakeSavedSheet();
        m_status = "نسخهٔ تازهٔ برگه از سرور دریافت شد.";
    }
    co_return HasToSend() ? PauseAfterAnswer() : 2.0;
}

double JudgeSheet::PauseAfterAnswer() const {
    constexpr double Pause = 0.5;
    const bool isUrgent = Remaining() > 0 && HasToSend() && !m_state->Final;
    return isUrgent ? std::min(Pause, std::max(0., Remaining() - LastSeconds)) : Pause;
}

void JudgeSheet::TakeSavedSheet() {
    m_choices = m_state->Ratings;
    m_edits = m_savedEdits = 0;
}

Task<> JudgeSheet::Read(Scope step, bool replace) {
    const double asked = Time::Real();
    const auto read = [id = Competition](const Json& data) { return CompetitionJson::Judging(data, id); };
    const JudgeState next = ValueOf(co_await step(m_client.Get(Root() + "/judging", read)));
    if (m_state) {
        Require(m_state->Round.isNull() || next.Round == m_state->Round, "Judge round changed.");
        Require(!m_state->Deadline || next.Deadline == m_state->Deadline, "Judge deadline changed.");
    }
    // The answer is as old as the whole way there and back, and no read gives back time that is gone.
    const double end = next.Deadline ? asked + double(next.Now.msecsTo(*next.Deadline)) / 1000 : 0;
    m_end = m_state && m_state->Deadline ? std::min(m_end, end) : end;
    m_state = next;
    m_isAccessDenied = false;

    if (replace || next.Final) {
        TakeSavedSheet();
        m_needsReload = false;
    }
    if (next.Final) {
        m_pending.reset();
        m_isFinalRequested = true;
        m_status = "برگهٔ شما نهایی شده است.";
    } else if (!next.CanJudge || Remaining() <= 0) {
        m_status =
            "مهلت داوری بسته است؛ آخرین انتخاب‌های دریافت‌شدهٔ وب ملاک‌اند.";
    } else {
        m_status = IsDirty() ? "انتخاب تازه در انتظار ذخیره است…"
                             : "انتخاب‌های ثبت‌شده به‌روز هستند.";
    }
}

JudgeSheet::Submission JudgeSheet::Snapshot() const {
    Ballot ballot{
        .judgeRoundId = m_state->Round, .expectedDraftRevision = m_state->Revision, .requestId = QUuid::createUuid()};
    for (auto choice = m_choices.begin(); choice != m_choices.end(); ++choice)
        ballot.ratings.append({choice.key(), choice.value()});
    return {.Body = ballot, .Final = m_isFinalRequested, .EditVersion = m_edits};
}

Task<> JudgeSheet::Submit(Scope step) {
    const QString path = Root() + (m_pending->Final ? "/judging/finalize" : "/judging/draft");
    co_await Acknowledge(step, co_await step(m_client.Post(path, ToJson(m_pending->Body), Acknowledgement::Of)));
}

/// Finds out what has become of a submission whose answer was lost.
Task<> JudgeSheet::Settle(Scope step) {
    const QString operation = m_pending->Body.requestId.toString(QUuid::WithoutBraces);
    const auto answer = co_await step(m_client.Get("public-competitions/operations/" + operation, Acknowledgement::Of));
    if (answer.IsSuccess() || answer.Error().HttpStatus != 404) {
        co_await Acknowledge(step, answer);
        co_return;
    }
    if (Remaining() > 0) {
        co_await Submit(step);
        co_return;
    }
    co_await Read(step, true);
    // It has come too late, and will not be taken any more.
    if (Stage::IsJudged(m_state->State))
        m_pending.reset();
}

Task<> JudgeSheet::Acknowledge(Scope step, ApiResult<Acknowledgement> result) {
    const Submission sent = m_pending.value();
    const Acknowledgement answer = ValueOf(result);
    const int revision = sent.Body.expectedDraftRevision;
    Require(answer.competitionId == Competition && answer.judgeRoundId == m_state->Round &&
                answer.draftRevision == revision + 1 && answer.isFinal == sent.Final &&
                answer.ratings == sent.Body.ratings,
            "The answer is to another submission.");
    m_pending.reset();
    if (m_state->Revision != revision) {
        m_needsReload = true;
        co_await Read(step, true);
        co_return;
    }
    m_state->Revision = revision + 1;
    m_state->Final = sent.Final;
    m_savedEdits = sent.EditVersion;
    if (sent.Final) {
        m_isFinalRequested = true;
        m_status = "برگهٔ شما نهایی شد.";
        co_await Read(step, false);
    } else {
        m_status = IsDirty() ? "تغییر بعدی در انتظار ذخیره است…" : "انتخاب‌ها ذخیره شدند.";
    }
}

void JudgeSheet::Refuse(const ApiError& refusal) {
    if (CompetitionClient::IsUnknown(refusal)) {
        m_status =
            "وضعیت ذخیره هنوز قطعی نیست؛ همان درخواست پیگیری می‌شود.";
        m_due = Time::Real() + 1;
        return;
    }
    m_pending.reset();
    m_isFinalRequested = false;
    m_isAccessDenied = refusal.HttpStatus == 401 || refusal.HttpStatus == 403;
    m_needsReload = m_needsReload || refusal.HttpStatus == 409;
    m_status = refusal.HttpStatus == 401   ? "ورود حساب معتبر نیست."
               : refusal.HttpStatus == 403 ? "این حساب اجازهٔ داوری این بازی را ندارد."
               : refusal.HttpStatus == 409 ? "برگه تغییر کرده است؛ نسخهٔ وب باید دوباره دریافت شود."
                                           : "ثبت انتخاب‌ها رد شد؛ دوباره بررسی کنید.";
    m_due = Time::Real() + 3;
}

} // namespace Dravelin::Competitions
