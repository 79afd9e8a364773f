#include "clans/window/ClanMemberActions.h"

#include "clans/client/ClanNames.h"
#include "ui/dialogs/UiConfirmation.h"
#include "ui/text/InteractionText.h"

namespace Dravelin::Clans {

QML_COMPONENT(ClanMemberActions)

void ClanMemberActions::OnCreated() {
    connect(pages, &ClanMemberPages::changed, this, &ClanMemberActions::FindSelected);
    connect(dialog, &ClanMemberActionDialog::kindChosen, this, [this] { Forget(LoadActionData(true)); });
}

bool ClanMemberActions::BindAccount(const ClanContext& account) {
    LeaveAccount();
    try {
        m_economy = account.OpenEconomy();
    } catch (const std::exception& error) {
        Log::Error("Clans", QString("The pending clan reward cannot be read: %1").arg(error.what()));
    }
    return m_economy != nullptr;
}

void ClanMemberActions::LeaveAccount() {
    Leave();
    m_economy.reset();
    UpdateMemberActions();
}

void ClanMemberActions::Open(ClanVisit visit) {
    Leave();
    m_visit = std::move(visit);
    UpdateMemberActions();
}

void ClanMemberActions::Leave() {
    emit memberLeft();
    dialog->Hide();
    m_visit.reset();
    m_selected.reset();
}

void ClanMemberActions::SelectMember(const tblClansMembers& member) {
    m_selected.emplace();
    m_selected->Id = member.Id;
    m_selected->UserId = member.userID;
    FindSelected();
}

void ClanMemberActions::FindSelected() {
    // A list that is read anew has neither members nor rights until its first page has come.
    if (m_selected && pages->Permissions()) {
        const ClanMember* member = pages->Find(m_selected->Id, m_selected->UserId);
        m_selected = member ? std::optional(*member) : std::nullopt;
    }
    UpdateMemberActions();
}

ClanRights ClanMemberActions::Rights() const {
    const auto& page = pages->Permissions();
    return {page ? page->Viewer : std::nullopt, page && m_visit && m_visit->Account.LegacyModerator()};
}

void ClanMemberActions::UpdateMemberActions() {
    const auto& page = pages->Permissions();
    const bool isReady = m_visit && m_selected && page;
    Publish(canReward, isReady && (page->CanTransfer || page->CanAssign));
    Publish(canEntitle, isReady && page->CanEdit);
    Publish(hasPendingReward, Pending().has_value());
    Publish(canPutAside, m_economy && m_economy->CanPutAside());
    emit rightsChanged(isReady && Rights().CanChangeRank(*m_selected), isReady && Rights().CanRemove(*m_selected));
    if (!dialog->IsOpen())
        return;
    const bool canGive = page && m_economy;
    dialog->Permissions(canGive && page->CanTransfer, canGive && page->CanAssign, page && page->CanEdit);
    if (dialog->pending)
        dialog->SetBusy(m_economy && m_economy->Busy());
    dialog->InvalidateFinishedOperation(Pending());
}

void ClanMemberActions::OpenMemberAction(bool title) {
    if (!m_visit || m_visit->View.IsOver() || (title ? !canEntitle || titleBusy : !canReward))
        return;
    if (!title && Pending())
        return OpenPendingReward();
    emit memberLeft();
    dialog->Show(*m_selected, title, {}, m_visit->View.Token());
    UpdateMemberActions();
    if (title || m_economy)
        Forget(LoadActionData(true));
    else
        dialog->SetStatus("اطلاعات پیگیری عملیات قابل خواندن نیست؛ برای پاداش با پشتیبانی تماس بگیرید.");
}

void ClanMemberActions::OpenPendingReward() {
    const auto operation = Pending();
    if (!m_visit || m_visit->View.IsOver() || !operation)
        return;
    ClanMember member;
    member.UserId = operation->UserId;
    member.ClanId = operation->ClanId;
    for (const ClanMember& known : pages->Members())
        if (known.UserId == operation->UserId && known.ClanId == operation->ClanId)
            member = known;
    emit memberLeft();
    dialog->Show(member, false, operation, m_visit->View.Token());
    UpdateMemberActions();
    dialog->SetStatus("نتیجه این درخواست باید با همان شناسه بررسی شود؛ عملیات تازه ایجاد نکنید.");
}

Task<> ClanMemberActions::LoadActionData(bool reset) {
    if (!m_visit || !dialog->IsOpen() || dialog->editingTitle || Pending() || !(reset || m_hasMoreQuotas))
        co_return;
    const ClanVisit visit = *m_visit;
    const Scope read = m_read.Begin(dialog->Opening().Token());
    dialog->SetBusy(true);
    const auto end = read.AtEnd([this, opening = dialog->Opening()] {
        if (!opening.IsOver())
            dialog->SetBusy(false);
    });
    co_await (dialog->givesVip ? LoadGrant(visit, read, reset) : LoadTreasury(visit, read));
}

Task<> ClanMemberActions::LoadGrant(ClanVisit visit, Scope read, bool reset) {
    const ClanClient& client = visit.Account.Client;
    const int user = dialog->Member.UserId;
    if (reset)
        m_lastQuota = -1;
    const ClanPageQuery query{.LastId = m_lastQuota, .AvailableOnly = true};
    const auto asked = Share(client.Eligibility(visit.ClanId, user, read.Token()));
    const auto quotas = co_await read(client.Page(visit.ClanId, ClanSection::Quotas, query, read.Token()));
    const auto eligibility = co_await read(asked);

    if (eligibility.IsSuccess()) {
        const ClanEligibility& member = eligibility.Value();
        const QString activity =
            QString("فعالیت: %1 / %2 دقیقه")
                .arg(GroupedNumber(member.CurrentActivityMinutes), GroupedNumber(member.RequiredActivityMinutes));
        const ApiError obstacle(ApiErrorKind::Rejected, member.Reason.value_or(QString()));
        dialog->Eligibility(member.Eligible,
                            activity + (member.Eligible ? " • شرایط دریافت برقرار است." : '\n' + ErrorText(obstacle)));
    } else {
        dialog->Eligibility(false, ErrorText(eligibility.Error()));
    }
    if (quotas.IsFailure()) {
        dialog->SetStatus(ErrorText(quotas.Error()));
        co_return;
    }
    const QList<ClanRow>& rows = quotas.Value();
    m_hasMoreQuotas = rows.size() == ClanPageQuery::Size;
    if (!rows.isEmpty())
        m_lastQuota = rows.last().Id;
    dialog->SetQuotas(rows, reset, m_hasMoreQuotas);
}

Task<> ClanMemberActions::LoadTreasury(ClanVisit visit, Scope read) {
    const auto stats = co_await read(visit.Account.Client.Stats(visit.ClanId, read.Token()));
    dialog->SetStatus(stats.IsSuccess()
                          ? QString("موجودی خزانه: %1 الماس").arg(GroupedNumber(stats.Value().TreasuryDiamonds))
                          : ErrorText(stats.Error()));
}

bool ClanMemberActions::IsAllowed() const {
    // Only the service can say what has become of a pending reward, whatever the player may do by now.
    if (dialog->pending)
        return true;
    const auto& page = pages->Permissions();
    const bool hasRight = page && (dialog->editingTitle ? page->CanEdit
                                   : dialog->givesVip   ? page->CanAssign
                                                        : page->CanTransfer);
    return hasRight && dialog->Member.ClanId == m_visit->ClanId;
}

Task<> ClanMemberActions::ConfirmMemberAction() {
    if (!m_visit || !dialog->IsOpen() || dialog->busy || (m_economy && m_economy->Busy()))
        co_return;
    const auto& shown = dialog->PendingOperation();
    if (const auto operation = Pending(); shown && (!operation || operation->OperationId != shown->OperationId)) {
        dialog->Hide();
        emit told("وضعیت درخواست قبلی تغییر کرده است؛ برای عملیات تازه دوباره عضو را انتخاب کنید.");
        co_return;
    }
    if (!dialog->reviewed) {
        dialog->Review();
        co_return;
    }
    if (!IsAllowed()) {
        dialog->SetStatus("اجازه این عملیات در وضعیت فعلی وجود ندارد؛ برای درخواست قبلی، بررسی نتیجه را بزنید.");
        co_return;
    }
    if (dialog->editingTitle && !titleBusy)
        co_await SaveResponsibility();
    else if (!dialog->editingTitle && m_economy)
        co_await GiveReward();
}

Task<> ClanMemberActions::SaveResponsibility() {
    const ClanContext account = m_visit->Account;
    const ClanMember member = dialog->Member;
    const Scope opening = dialog->Opening();
    const Scope change(this, account.Ended());
    Publish(titleBusy, true);
    dialog->SetBusy(true);
    const auto end = change.AtEnd([this, opening] {
        Publish(titleBusy, false);
        if (!opening.IsOver())
            dialog->SetBusy(false);
    });
    const auto stored = co_await change(
        account.Client.Responsibility(member.ClanId, member.Id, member.UserId, dialog->TitleValue, account.Ended()));
    if (stored.IsSuccess())
        pages->SetResponsibility(member, stored.Value());
    if (opening.IsOver())
        co_return;
    if (stored.IsFailure()) {
        dialog->SetStatus(ErrorText(stored.Error()));
        co_return;
    }
    dialog->Hide();
    emit told("مسئولیت ذخیره شد.");
}

auto ClanMemberActions::HoldForm(const Scope& change, const Scope& opening) {
    dialog->SetBusy(true);
    return change.AtEnd([this, opening] {
        if (!opening.IsOver())
            dialog->SetBusy(false);
        UpdateMemberActions();
    });
}

Task<> ClanMemberActions::GiveReward() {
    const ClanContext account = m_visit->Account;
    const ClanMember member = dialog->Member;
    const ClanOperationKind kind = dialog->Kind();
    const Scope opening = dialog->Opening();
    const Scope change(this, account.Ended());
    const auto end = HoldForm(change, opening);
    const auto receipt =
        co_await change(m_economy->Confirm(kind, member.ClanId, member.UserId, dialog->Value, account.Ended()));
    if (receipt.IsFailure()) {
        ShowFailure(opening, ErrorText(receipt.Error()));
        if (receipt.Error().OperationMayHaveCompleted)
            emit rewarded(member.UserId);
        co_return;
    }
    if (!opening.IsOver()) {
        dialog->Hide();
        emit told(kind == ClanOperationKind::Transfer ? "انتقال الماس تأیید شد." : "اعطای کاربر ویژه تأیید شد.");
    }
    emit rewarded(member.UserId);
}

Task<> ClanMemberActions::RecoverMemberAction() {
    const auto operation = Pending();
    if (!m_visit || !operation || m_economy->Busy())
        co_return;
    const ClanContext account = m_visit->Account;
    const Scope opening = dialog->Opening();
    const Scope change(this, account.Ended());
    const auto end = HoldForm(change, opening);
    const auto receipt = co_await change(m_economy->Recover(account.Ended()));
    if (receipt.IsFailure()) {
        ShowFailure(
            opening,
            m_economy->CanPutAside()
                ? "سرور این درخواست را نپذیرفت و رسیدی هم از آن ندارد؛ می‌توانید آن را کنار بگذارید."
            : receipt.Error().HttpStatus == ClanEconomySession::NoReceipt
                ? "رسید هنوز پیدا نشد؛ این نتیجه به معنی شکست قطعی نیست. درخواست تازه نسازید."
                : "بررسی رسید انجام نشد؛ شناسه درخواست حفظ شده است.\n" + ErrorText(receipt.Error()));
        co_return;
    }
    if (!opening.IsOver()) {
        dialog->Hide();
        emit told("انجام درخواست قبلی از رسید سرور تأیید شد.");
    }
    emit rewarded(operation->UserId);
}

Task<> ClanMemberActions::PutRewardAside() {
    if (!m_economy || !m_economy->CanPutAside() || !dialog->IsOpen())
        co_return;
    const Scope opening = dialog->Opening();
    const auto canStill = [this] { return m_economy && m_economy->CanPutAside(); };
    const QString question = dialog->preview + "\nاین درخواست کنار گذاشته شود؟";
    if (!co_await opening(UiConfirmation::Ask(this, "کنار گذاشتن درخواست", question, canStill, opening.Token())))
        co_return;
    if (m_economy->PutAside()) {
        dialog->Hide();
        emit told("درخواست کنار گذاشته شد.");
    } else {
        dialog->SetStatus("درخواست کنار گذاشته نشد؛ دوباره تلاش کنید.");
    }
    UpdateMemberActions();
}

void ClanMemberActions::ShowFailure(const Scope& opening, const QString& text) {
    if (opening.IsOver())
        return;
    if (const auto operation = Pending())
        dialog->MarkPending(*operation);
    dialog->SetStatus(text);
}

Task<> ClanMemberActions::ChangeMembership(tblClansMembers row, std::optional<int> rank) {
    const ClanMember* found = pages->Find(row.Id, row.userID);
    if (!m_visit || membershipBusy || !found || !(rank ? Rights().CanChangeRank(*found) : Rights().CanRemove(*found)))
        co_return;
    const ClanVisit visit = *m_visit;
    const Scope change(this, visit.Account.Ended());
    Publish(membershipBusy, true);
    const auto end = change.AtEnd([this] { Publish(membershipBusy, false); });
    emit memberLeft();
    emit told("در حال ثبت تغییر عضویت…");

    const auto result =
        co_await change(visit.Account.Client.ChangeMembership(visit.ClanId, row.userID, rank, visit.Account.Ended()));
    visit.View.ThrowIfOver();
    emit membershipChanged();
    co_await visit.View(pages->LoadMembers(true));
    const QString outcome =
        InteractionText::Quoted(row.DisplayName) + ": " + (rank ? RankChangeStatus(result) : RemovalStatus(result));
    const QString& error = pages->Error();
    emit told(error.isEmpty() ? outcome : outcome + '\n' + error);
}

} // namespace Dravelin::Clans
