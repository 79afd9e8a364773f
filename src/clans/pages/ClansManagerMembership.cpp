#include "clans/pages/ClansManager.h"

#include "clans/members/MemberTexts.h"
#include "clans/pages/ClanTexts.h"
#include "core/Time.h"
#include "protocol/records/ClanFeatures.h"
#include "services/legacy/MorvaneService.h"
#include "settings/GameState.h"
#include "shell/UIManager.h"
#include "ui/Toast.h"
#include "ui/dialogs/ConfirmManager.h"
#include "ui/text/InteractionText.h"

// What the player does about a clan: joining and leaving it, and leading it.

namespace Dravelin::Clans {

namespace {

constexpr int Done = 1;

constexpr auto ChooseClanFirst = "ابتدا یک گروه را انتخاب کنید!";
constexpr auto HasClanAlready = "شما عضویت و یا درخواستی در یک گروه دارید!";
constexpr auto NoRight = "شما دسترسی برای انجام این کار را ندارید!!";

} // namespace

void ClansManager::JoinToGroup() {
    if (isChangingMembership)
        return;
    if (ClanStanding::Current().HasClan())
        return Toast::Show(HasClanAlready);
    if (!LastShowedClan)
        return Toast::Show(ChooseClanFirst);
    const LoginData& account = CachedAccount();
    if (!MeetsJoinFilters(*LastShowedClan, account))
        return Toast::Show("شرایط عضویت در گروه را ندارید!");

    Publish(isChangingMembership, true);
    const QDateTime now = Time::UtcNow().toLocalTime();
    const tblClansMembers request{.clanID = LastShowedClan->id,
                                  .userID = account.ID,
                                  .userType = ClanMembership::OrdinaryMember,
                                  .DisplayName = account.DisplayName,
                                  .avatar = QString::number(account.Avatar),
                                  .requestDate = now,
                                  .joinDate = now};
    const auto use = [this, clan = request.clanID](bool, int code) {
        Publish(isChangingMembership, false);
        ShowCode(code, {{Done, "درخواست ارسال شد!"},
                        {-11, "ظرفیت گروه تکمیل است!"},
                        {-10, "گروه بسته است!!"},
                        {-3, HasClanAlready},
                        {-2, "خطا در فرآیند!"},
                        {-1, "کد گروه نامعتبراست!"}});
        FinishChange(clan, code);
    };
    MorvaneService::instance->AddMemberToClan(request, OfThisAccount(use));
}

void ClansManager::leftFromGroup() {
    const QString clan = LastShowedClan ? InteractionText::Quoted(ShownName(*LastShowedClan)) : QString();
    ConfirmWords question{.iconName = "logout", .isDangerous = true};
    if (isAsking) {
        question.title = "پس گرفتن درخواست";
        question.text =
            QString("درخواست عضویت شما در کلن %1 پس گرفته می‌شود.").arg(clan);
        question.yes = "پس گرفتن";
    } else {
        question.title = "خروج از کلن";
        question.yes = "خروج";
        question.text =
            QString(
                "از کلن %1 بیرون می‌روید و برای برگشتن باید دوباره درخواست بدهید.")
                .arg(clan);
    }
    UIManager::instance->confirmManager->Ask(question, [self = QPointer(this)] {
        if (self)
            self->Leave();
    });
}

void ClansManager::Leave() {
    if (isChangingMembership)
        return;
    if (!ClanStanding::Current().HasClan())
        return Toast::Show("شما عضویت و یا درخواستی در  گروه ندارید!");
    if (!LastShowedClan)
        return Toast::Show(ChooseClanFirst);

    Publish(isChangingMembership, true);
    const int clan = LastShowedClan->id;
    const auto use = [this, clan](bool, int code) {
        Publish(isChangingMembership, false);
        ShowRemovalNotice(code);
        if (code == Done)
            GameState::instance->clan.reset();
        FinishChange(clan, code);
    };
    MorvaneService::instance->RemoveMemberFromClan(clan, CachedAccount().ID, OfThisAccount(use));
}

void ClansManager::FinishChange(int clanId, int code) {
    // Another clan may be shown by now.
    if (code == Done && LastShowedClan && LastShowedClan->id == clanId)
        ClosePage();
    // That shows what became of a request without an answer, and why one was refused.
    ReloadOwnClan();
}

void ClansManager::ShowjoinRequest() {
    if (!LastShowedClan)
        return Toast::Show(ChooseClanFirst);
    MorvaneService::instance->GetJoinRequests(
        LastShowedClan->id, -1, OfThisPage([this](bool isOk, const std::optional<QList<tblClansMembers>>& requests) {
            if (requests && !requests->isEmpty())
                emit joinRequestsLoaded(*requests);
            else if (isOk)
                Toast::Show("درخواستی موجود نیست!");
        }));
}

void ClansManager::EditClan() {
    if (!LastShowedClan)
        return Toast::Show(ChooseClanFirst);
    if (!ClanStanding::Current().MayManage(*LastShowedClan))
        return Toast::Show(NoRight);
    emit editingAsked(*LastShowedClan);
}

void ClansManager::SetJoinRequestState(const tblClansMembers& request, int newStatus, Callback<bool> onFinish) {
    const ClanStanding standing = ClanStanding::Current();
    if (!standing.HasClan() && !standing.MayManage({.id = request.clanID})) {
        Toast::Show("شما عضویت در گروه انتخاب شده ندارید!");
        return onFinish(false);
    }
    const auto use = [onFinish](bool, int code) {
        ShowCode(code, {{Done, "درخواست ارسال شد!"},
                        {-7, "کاربر عضو گروه نیست!"},
                        {-5, NoRight},
                        {-2, "خطا در فرآیند!"},
                        {-1, "خطا در انجام فرآیند مجددا تلاش کنید!"}});
        onFinish(code == Done);
    };
    // Another clan may be shown by now.
    MorvaneService::instance->UpdateMemberStatus(request.clanID, request.userID, newStatus, use);
}

} // namespace Dravelin::Clans
