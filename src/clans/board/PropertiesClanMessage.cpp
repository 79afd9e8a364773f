#include "clans/board/PropertiesClanMessage.h"

#include "clans/pages/ClanStanding.h"
#include "services/legacy/MorvaneService.h"
#include "settings/AccountMark.h"
#include "social/profile/PublicProfileNavigation.h"
#include "ui/Toast.h"
#include "ui/text/InteractionText.h"

namespace Dravelin::Clans {

QML_COMPONENT(PropertiesClanMessage)

void PropertiesClanMessage::Bind(const ClanMessage& message) {
    clanMessage = message;
    Publish(canDelete, ClanStanding::Current().MayDeleteMessages() || message.UserID == CachedAccount().ID);
    Publish(canShowProfile, message.UserID >= 0);
    Publish(sender, message.DisplayName);
    Publish(text, InteractionText::FromRight(message.Message));
    show(element());
}

void PropertiesClanMessage::ShowProfileUser() {
    if (auto* profiles = Social::PublicProfileNavigation::instance.get())
        profiles->Open(element()->parentItem(), clanMessage.UserID);
    Close();
}

void PropertiesClanMessage::DeleteMessage() {
    if (!canDelete)
        return Toast::Show("دسترسی این کار ندارید!");
    const auto use = [self = QPointer(this), id = clanMessage.Id](bool ok, int code) {
        if (!ok || code != 1)
            Toast::Show("خطا در انجام کار و یا دسترسی ندارید!");
        else if (self)
            emit self->deleted(id);
    };
    MorvaneService::instance->DeleteMessage(clanMessage.ClanID, clanMessage.Id, use);
    Close();
}

} // namespace Dravelin::Clans
