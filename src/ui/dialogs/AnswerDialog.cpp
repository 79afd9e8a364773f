#include "ui/dialogs/AnswerDialog.h"

#include "engine/scene/Stage.h"

namespace Dravelin {

bool AnswerDialog::MayAsk(const Component* owner, const Validity& isCurrent, const CancellationToken& token) {
    return owner && owner->IsActive() && !token.stop_requested() && isCurrent();
}

QQuickItem* AnswerDialog::Present(const QString& path) {
    return instantiate(path, Stage::Current().SafeArea());
}

void AnswerDialog::Watch(Validity isCurrent, const CancellationToken& token) {
    // Once the token is cancelled, the asker may be gone.
    current = [token, isCurrent = std::move(isCurrent)] { return !token.stop_requested() && isCurrent(); };
    cancellation.emplace(token, [self = QPointer(this)] {
        MainThread::Post([self] {
            if (self)
                self->Dismiss();
        });
    });
}

bool AnswerDialog::IsCurrent() const {
    bool holds = false;
    RunGuarded("dialog", [&] { holds = current && current(); });
    return holds;
}

void AnswerDialog::Remove() {
    if (std::exchange(completed, true))
        return;
    cancellation.reset();
    current = {};
    destroy(element());
}

void AnswerDialog::OnFrame() {
    if (!IsCurrent())
        Dismiss();
}

} // namespace Dravelin
