#pragma once

#include "engine/scene/Component.h"
#include "protocol/rooms/RoomUser.h"

Q_MOC_INCLUDE("media/appearance/RoomCardAppearance.h")

namespace Dravelin {

class RoomCardAppearance;

/// The card of one occupied seat: name, avatar, access tag and speaking indicator. It is the base of the game card and
/// of the results row, and belongs to whoever copied its template. Any of its elements may be absent.
class LobbyItem : public Component {
    Q_OBJECT
    ELEMENT(txtDisplayname)
    ELEMENT(txtDisplaynameTop)
    REFERENCE(Dravelin::RoomCardAppearance, roomAppearance)
    ELEMENT(imgSpeak)
    /// The pictures that a client profile decorates; each takes a delivered `key`.
    ELEMENT(imgMicrophone)
    ELEMENT(imgHand)
    ELEMENT_AS(tag_Img, Tag_Img)
    ELEMENT_AS(imgTag2, ImgTag2)
    ELEMENT(txtTagTmp)
    // The tag's colours for the account types 1 to 5.
    SETTING(QColor, color1, {})
    SETTING(QColor, color2, {})
    SETTING(QColor, color3, {})
    SETTING(QColor, color4, {})
    SETTING(QColor, color5, {})
    /// The card is the signed-in player's own.
    SHOWN_VALUE(bool, isMine, false)
    /// A `Microphone`, shown on the player's own card alone.
    SHOWN_VALUE(int, microphone, Locked)

public:
    enum Microphone { Locked, Closed, Open };
    Q_ENUM(Microphone)

    struct Title {
        QString text;
        QColor colour;
    };

    int idCustomRoomManager = -1;
    int IdInRoom = -1;
    std::optional<RoomUser> usr;
    bool isOpen = false;
    bool inLobbyReported = false;

    virtual void BindUI(int id, RoomUser user);
    virtual void BindUserAppearance(const RoomUser& user);
    /// Takes a newer record of the member it is bound to, and keeps all else that it shows.
    void Update(RoomUser user);

    /// Presents the card again if the member's client profile is no longer the one shown.
    void RefreshClientProfile();
    void RefreshClientProfileDecorations();
    bool TrySetClientProfileTag();
    void setGroupText(const QString& text) { setText(txtTagTmp, text); }
    /// None for an ordinary account.
    std::optional<Title> AccessTitle() const;
    /// Hides the tag when there is no title.
    void ShowTag(const std::optional<Title>& title);

    void SetSpeakState(bool state);
    void ShowMicrophone(Microphone state);

protected:
    virtual void ShowName();
    void OnDestroyed() override;

private:
    void Present();

    std::shared_ptr<const ClientProfile> lastPresentedClientProfile;
};

} // namespace Dravelin
