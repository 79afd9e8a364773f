#include "ui/dialogs/UiPageDialog.h"

namespace Dravelin {

QML_COMPONENT(UiPageDialog)

Task<std::optional<int>> UiPageDialog::Ask(Component* owner, int page, Validity valid, CancellationToken token) {
    if (!MayAsk(owner, valid, token))
        co_return std::nullopt;
    auto* dialog = componentOf<UiPageDialog>(Present("Ui/dialogs/PageDialog"));
    if (!dialog)
        co_return std::nullopt;

    setText(dialog->Number, QString::number(page));
    dialog->Number->forceActiveFocus();
    QMetaObject::invokeMethod(dialog->Number, "selectAll");
    dialog->Watch(std::move(valid), token);

    Completion<std::optional<int>> awaited = dialog->completion;
    co_return co_await awaited;
}

std::optional<int> UiPageDialog::TryPage(const QString& input) {
    const QStringView text = QStringView(input).trimmed();
    const bool negative = text.startsWith(u'-');
    const QStringView digits = text.mid(negative ? 1 : 0);
    if (digits.isEmpty())
        return std::nullopt;

    int value = 0;
    for (const QChar digit : digits) {
        if (!digit.isDigit())
            return std::nullopt;
        value = std::min(LastPage, value * 10 + digit.digitValue());
    }
    return negative ? 1 : std::max(1, value);
}

void UiPageDialog::Submit() {
    if (const auto page = TryPage(textOf(Number)))
        Close(page);
    else
        setText(Error, "شمارهٔ صفحه را به‌صورت عدد صحیح وارد کنید.");
}

void UiPageDialog::Close(std::optional<int> page) {
    completion.TrySet(page && IsCurrent() ? page : std::nullopt);
    Remove();
}

} // namespace Dravelin
