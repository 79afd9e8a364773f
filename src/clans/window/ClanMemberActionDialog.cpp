#include "clans/window/ClanMemberActionDialog.h"

#include "clans/client/ClanNames.h"
#include "ui/text/InteractionText.h"
#include "ui/text/WholeNumber.h"

namespace Dravelin::Clans {

QML_COMPONENT(ClanMemberActionDialog)

void ClanMemberActionDialog::Show(const ClanMember& member, bool title, const std::optional<ClanOperation>& operation,
                                  CancellationToken ended) {
    Member = member;
    m_operation = operation;
    m_quotas.clear();
    m_isEligible = false;
    m_isFinished = false;
    Value = operation ? operation->Value : 0;
    Publish(editingTitle, title);
    Publish(givesVip, operation && operation->Kind == ClanOperationKind::Vip);
    Publish(pending, operation.has_value());
    Publish(reviewed, pending);
    Publish(busy, false);
    Publish(quotas, {});
    Publish(quota, 0);
    Publish(hasMoreQuotas, false);
    Publish(status, {});
    Publish(problem, {});
    Publish(preview, pending ? Describe() : QString());
    const QString purpose = title ? "مسئولیت عضو" : pending ? "پیگیری پاداش" : "پاداش عضو";
    Publish(heading, purpose + " • " +
                         MemberName(InteractionText::Plain(member.Name.value_or(QString())), member.UserId) + "  " +
                         NumberOf(member.UserId));
    show(element());
    setText(Responsibility, member.Responsibility);
    setText(Amount, pending && !givesVip ? QString::number(Value) : QString());
    m_opening = m_openings.Begin(ended);
    Apply();
}

void ClanMemberActionDialog::Permissions(bool transfer, bool assign, bool edit) {
    Publish(canTransfer, transfer);
    Publish(canAssign, assign);
    m_canEdit = edit;
    Apply();
}

void ClanMemberActionDialog::SetBusy(bool isBusy) {
    Publish(busy, isBusy);
    Apply();
}

void ClanMemberActionDialog::Eligibility(bool isEligible, const QString& text) {
    m_isEligible = isEligible;
    Publish(status, text);
    Apply();
}

void ClanMemberActionDialog::SetQuotas(const QList<ClanRow>& rows, bool reset, bool more) {
    m_quotas = reset ? rows : m_quotas + rows;
    QStringList names;
    for (const ClanRow& row : std::as_const(m_quotas))
        names.append(NumberOf(row.Id) + " • " + SourceName(row.Text("SourceType")));
    Publish(quotas, names);
    if (reset)
        Publish(quota, 0);
    Publish(hasMoreQuotas, more && !pending);
    Apply();
}

void ClanMemberActionDialog::MarkPending(const ClanOperation& operation) {
    m_operation = operation;
    Value = operation.Value;
    Publish(givesVip, operation.Kind == ClanOperationKind::Vip);
    Publish(pending, true);
    Publish(reviewed, true);
    Publish(preview, Describe());
    Publish(hasMoreQuotas, false);
    Apply();
}

void ClanMemberActionDialog::InvalidateFinishedOperation(const std::optional<ClanOperation>& current) {
    if (!pending || (current && current->OperationId == m_operation->OperationId))
        return;
    m_isFinished = true;
    Publish(status, "وضعیت درخواست قبلی تغییر کرده است؛ این پنجره را ببندید.");
    Apply();
}

bool ClanMemberActionDialog::Review() {
    if (pending)
        return true;
    Publish(problem, ReadValue());
    if (!problem.isEmpty())
        return false;
    Publish(reviewed, true);
    Publish(preview, Describe());
    Apply();
    return true;
}

QString ClanMemberActionDialog::ReadValue() {
    if (editingTitle) {
        const QString title = textOf(Responsibility);
        if (!ValidResponsibility(title))
            return "عنوان باید یک خطی، بدون تگ و حداکثر ۸۰ کاراکتر باشد.";
        TitleValue = title.trimmed();
    } else if (givesVip) {
        if (!m_isEligible || quota < 0 || quota >= m_quotas.size())
            return "شرایط دریافت یا سهمیه آزاد آماده نیست.";
        Value = m_quotas[quota].Id;
    } else {
        const std::optional<int> gems = TryAmount(textOf(Amount));
        if (!gems)
            return "تعداد الماس را با عدد صحیح مثبت وارد کنید.";
        Value = *gems;
    }
    return {};
}

void ClanMemberActionDialog::Invalidate() {
    if (pending)
        return;
    Publish(reviewed, false);
    Publish(preview, {});
    Apply();
}

void ClanMemberActionDialog::Choose(bool vip) {
    if (busy || pending || !(vip ? canAssign : canTransfer))
        return;
    Publish(givesVip, vip);
    Publish(problem, {});
    Invalidate();
    emit kindChosen();
}

void ClanMemberActionDialog::ChooseQuota(int index) {
    Publish(quota, index);
    Invalidate();
}

void ClanMemberActionDialog::Back() {
    if (reviewed && !pending && !busy)
        Invalidate();
    else
        Hide();
}

std::optional<int> ClanMemberActionDialog::TryAmount(const QString& input) {
    const QString text = input.trimmed();
    const auto amount =
        std::ranges::all_of(text, [](QChar letter) { return letter.isDigit(); }) ? WholeNumber(text) : std::nullopt;
    return amount.value_or(0) > 0 ? amount : std::nullopt;
}

QString ClanMemberActionDialog::Describe() const {
    if (editingTitle)
        return "عنوان نهایی: " + (TitleValue.isEmpty() ? "بدون مسئولیت" : TitleValue);
    const QString target = NumberOf(Member.ClanId) + " به کاربر " + NumberOf(Member.UserId);
    return givesVip ? QString("اعطای کاربر ویژه از سهمیه %1 کلن %2").arg(NumberOf(Value), target)
                    : QString("انتقال %1 الماس از خزانه کلن %2").arg(GroupedNumber(Value), target);
}

void ClanMemberActionDialog::Apply() {
    const bool isReady = pending || !givesVip || (m_isEligible && !m_quotas.isEmpty());
    const bool isAllowed = pending || (editingTitle ? m_canEdit : givesVip ? canAssign : canTransfer);
    Publish(canRecover, pending && !busy && !m_isFinished);
    Publish(canConfirm, !busy && !m_isFinished && isAllowed && (editingTitle || isReady));
}

} // namespace Dravelin::Clans
