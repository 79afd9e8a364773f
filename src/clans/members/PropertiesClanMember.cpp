#include "clans/members/PropertiesClanMember.h"

#include "clans/members/MemberTexts.h"
#include "clans/pages/ClanStanding.h"
#include "clans/pages/ConnectedClanPage.h"
#include "services/legacy/MorvaneService.h"
#include "settings/AccountMark.h"
#include "settings/GameState.h"
#include "shell/UIManager.h"
#include "social/profile/PublicProfileNavigation.h"
#include "ui/Toast.h"
#include "ui/dialogs/ConfirmManager.h"
#include "ui/text/InteractionText.h"

namespace Dravelin::Clans {

QML_COMPONENT(PropertiesClanMember)

void PropertiesClanMember::Show(const tblClansMembers& member) {
    targetMember = member;
    Publish(name, member.DisplayName);
    Publish(role, RankTitle(member.userType));
    Publish(avatar, AvatarKey(member.avatar));
    Publish(rank, member.userType);
    Publish(busy, false);

    const bool mayChange = ClanStanding::Current().MayChange(member);
    SetRights(mayChange, mayChange);
    show(element());
    if (ConnectedClan)
        ConnectedClan->SelectMember(member);
}

void PropertiesClanMember::SetRights(bool changesRank, bool removes) {
    Publish(canChangeRank, changesRank);
    Publish(canRemove, removes);
}

void PropertiesClanMember::ShowProfileUser() {
    if (auto* profiles = Social::PublicProfileNavigation::instance.get(); profiles && targetMember)
        profiles->Open(element()->parentItem(), targetMember->userID);
    Close();
}

void PropertiesClanMember::ChangeRank(int newRank) {
    if (newRank == rank)
        return;
    if (ConnectedClan)
        return Forget(ConnectedClan->ChangeMembership(*targetMember, newRank));
    if (!BeginChange())
        return;
    const auto use = [self = QPointer(this), member = *targetMember, newRank](bool ok, int code) mutable {
        const bool isDone = ok && code == 1;
        Toast::Show(isDone ? "انجام شد!" : "خطا در انجام کار و یا دسترسی ندارید!");
        if (!self)
            return;
        if (isDone) {
            member.userType = newRank;
            emit self->rankChanged(member);
        }
        self->CloseFor(member);
    };
    MorvaneService::instance->ChangeUserType(targetMember->clanID, targetMember->userID, newRank, use);
}

void PropertiesClanMember::RemoveFromGroup() {
    if (!targetMember)
        return;
    const QString text =
        InteractionText::Quoted(targetMember->DisplayName) +
        " از کلن اخراج می‌شود و برای برگشتن باید دوباره درخواست بدهد.";
    const ConfirmWords question{
        .title = "اخراج از کلن", .text = text, .yes = "اخراج", .iconName = "highlight_off", .isDangerous = true};
    UIManager::instance->confirmManager->Ask(question, [self = QPointer(this), member = *targetMember] {
        if (self)
            self->Remove(member);
    });
}

void PropertiesClanMember::Remove(const tblClansMembers& member) {
    if (ConnectedClan)
        return Forget(ConnectedClan->ChangeMembership(member, {}));
    if (!BeginChange())
        return;
    const auto use = [self = QPointer(this), member, account = AccountMark()](bool, int code) {
        ShowRemovalNotice(code);
        const bool isDone = code == 1;
        if (const auto player = account.Find(); isDone && player && player->ID == member.userID) {
            GameState::instance->clan.reset();
            // An earlier reading would bring the clan back.
            GameState::instance->LoadMyClan();
        }
        if (!self)
            return;
        self->Publish(self->busy, false);
        if (isDone) {
            emit self->removed(member.Id);
            self->CloseFor(member);
        }
    };
    MorvaneService::instance->RemoveMemberFromClan(member.clanID, member.userID, use);
}

bool PropertiesClanMember::BeginChange() {
    if (busy || !targetMember)
        return false;
    if (targetMember->userType == ClanMembership::Creator) {
        Toast::Show("دسترسی این کار ندارید!");
        return false;
    }
    Publish(busy, true);
    return true;
}

void PropertiesClanMember::CloseFor(const tblClansMembers& member) {
    if (targetMember && targetMember->Id == member.Id)
        Close();
}

} // namespace Dravelin::Clans
