/*
 * Keeps a seat card in step with its user: name, appearance, profile decorations, tag and
 * microphone. BindUI sets everything up for a user, while Update and RefreshClientProfile go
 * through Present only when something differs from what is shown. SeatCards is given the card
 * under its IdInRoom, and is told when the card is destroyed.
 */
#include "table/cards/LobbyItem.h"

#include "media/appearance/RoomCardAppearance.h"
#include "net/RoomPlayer.h"
#include "net/profile/ClientProfileBridge.h"
#include "protocol/rooms/GameKinds.h"
#include "table/cards/RoomIdentityBadge.h"
#include "table/cards/RoomProfileDecorations.h"
#include "table/cards/SeatCards.h"

namespace Dravelin {

QML_COMPONENT(LobbyItem)

void LobbyItem::BindUI(int id, RoomUser user) {
    idCustomRoomManager = id;
    ClientProfileBridge::PrepareUser(user);
    IdInRoom = user.IdInRoom;
    usr = std::move(user);
    Publish(isMine, RoomPlayer::Is(usr->Username));

    ShowName();
    BindUserAppearance(*usr);
    RefreshClientProfileDecorations();
    SeatCards::RegisterSoundReciverLobby(IdInRoom, this);
    SetSpeakState(usr->IsMicOpen);

    // The badge needs txtTagTmp as well; a card with only Tag_Img falls back on the title of the
    // access level.
    if (Tag_Img && !TrySetClientProfileTag())
        ShowTag(AccessTitle());
}

void LobbyItem::BindUserAppearance(const RoomUser& user) {
    if (roomAppearance)
        roomAppearance->BindUser(&user);
}

void LobbyItem::Update(RoomUser user) {
    // The stored user was prepared, so the new one must be too before they are compared.
    ClientProfileBridge::PrepareUser(user);
    SeatCards::RegisterSoundReciverLobby(IdInRoom, this);
    // Also writes the microphone state into the stored user, so a change of that alone does not
    // lead to a full redraw below.
    SetSpeakState(user.IsMicOpen);
    if (usr == user)
        return;
    usr = std::move(user);
    Present();
}

void LobbyItem::RefreshClientProfile() {
    if (!usr)
        return;
    ClientProfileBridge::PrepareUser(*usr);
    // PrepareUser has just changed `usr` in place, so the comparison needs the separately kept
    // profile that was last presented.
    if (usr->ClientProfile != lastPresentedClientProfile)
        Present();
}

void LobbyItem::Present() {
    ShowName();
    if (roomAppearance)
        roomAppearance->RefreshUser(&*usr);
    else
        BindUserAppearance(*usr);
    RefreshClientProfileDecorations();
    TrySetClientProfileTag();
}

void LobbyItem::ShowName() {
    // Both labels are written each time, so the unused one keeps no old name.
    const bool above = idCustomRoomManager >= Seats::FirstFurther;
    setText(txtDisplayname, above ? QString() : usr->DisplayName);
    setText(txtDisplaynameTop, above ? usr->DisplayName : QString());
}

void LobbyItem::RefreshClientProfileDecorations() {
    lastPresentedClientProfile = usr ? usr->ClientProfile : nullptr;
    // The component is only created for a user with a profile. One that exists is refreshed
    // without a profile too, so that it can follow the change.
    auto* decorations = lastPresentedClientProfile ? ensureComponent<RoomProfileDecorations>(element())
                                                   : componentOf<RoomProfileDecorations>(element());
    if (decorations)
        decorations->Refresh(*this);
}

bool LobbyItem::TrySetClientProfileTag() {
    if (!usr || !Tag_Img || !txtTagTmp)
        return false;
    ensureComponent<RoomIdentityBadge>(element())->Refresh(*this);
    return true;
}

// No user counts as level 0, which like any level outside 1 to 5 has no title; ShowTag then hides
// Tag_Img.
std::optional<LobbyItem::Title> LobbyItem::AccessTitle() const {
    switch (usr ? usr->AccType : 0) {
    case 1: return Title{"کاربر ویژه", color1};
    case 2: return Title{"کاربر ناظر", color2};
    case 3: return Title{"ناظر ارشد", color3};
    case 4: return Title{"مدیر بازی", color4};
    case 5: return Title{"مدیر ارشد", color5};
    default: return std::nullopt;
    }
}

void LobbyItem::ShowTag(const std::optional<Title>& title) {
    hide(ImgTag2);
    setShown(Tag_Img, title.has_value());
    if (title) {
        setColour(Tag_Img, title->colour);
        setGroupText(title->text);
    }
}

void LobbyItem::SetSpeakState(bool state) {
    isOpen = state;
    if (usr)
        usr->IsMicOpen = state;
    setShown(imgSpeak, state);
}

void LobbyItem::ShowMicrophone(Microphone state) {
    Publish(microphone, state);
    // Only a change to or from Open reaches SetSpeakState, which keeps isOpen, the user's
    // IsMicOpen and the picture equal.
    if (isOpen != (state == Open))
        SetSpeakState(state == Open);
}

void LobbyItem::OnDestroyed() {
    // BindUI and Update handed `this` to SeatCards, which must not use it after the card is gone.
    SeatCards::CleanReciver(this, Seats::None);
}

} // namespace Dravelin
