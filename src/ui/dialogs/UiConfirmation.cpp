#include "ui/dialogs/UiConfirmation.h"

#include "ui/Toast.h"

namespace Dravelin {

QML_COMPONENT(UiConfirmation)

Task<bool> UiConfirmation::Ask(Component* owner, QString title, QString message, Validity isCurrent,
                               CancellationToken token) {
    if (!MayAsk(owner, isCurrent, token) || IsVisible())
        co_return false;

    auto* dialog = componentOf<UiConfirmation>(Present("Ui/dialogs/Confirmation"));
    if (!dialog) {
        Toast::Show("پنجرهٔ تأیید در دسترس نیست.");
        co_return false;
    }
    active = dialog;
    setText(dialog->Title, title);
    setText(dialog->Message, message);
    dialog->Watch(std::move(isCurrent), token);

    Completion<bool> awaited = dialog->answer;
    co_return co_await awaited;
}

void UiConfirmation::Finish(bool result) {
    answer.TrySet(result && IsCurrent());
    Remove();
}

} // namespace Dravelin
