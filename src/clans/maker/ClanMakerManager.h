#pragma once

#include "engine/scene/Component.h"
#include "protocol/records/Clan.h"
#include "ui/lists/VirtualRows.h"

Q_MOC_INCLUDE("media/pictures/ClanAppearanceView.h")

namespace Dravelin {
class ClanAppearanceView;
}

namespace Dravelin::Clans {

/// The form that founds a clan or edits one, with its price in gems.
class ClanMakerManager : public Component {
    Q_OBJECT
    SCENE_INSTANCE(ClanMakerManager, instance)
    ELEMENT(panelCreateEdit)
    REFERENCE(Dravelin::ClanAppearanceView, deliveredAppearance)
    /// How many pictures there are. A clan may choose all but the first, which has the number 0.
    SETTING(int, deliveredAvatarCount, 0)
    SETTING(int, deliveredBannerCount, 0)

    ELEMENT_AS(groupName, GroupName)
    /// The name with its colours.
    ELEMENT_AS(groupNameDemo, GroupNameDemo)
    ELEMENT(txtSlogan)
    ELEMENT(txtLink)
    ELEMENT(txtRule)
    ELEMENT(txtAdminMessage)
    ELEMENT(dropdownJoinType)
    ELEMENT(tglByGameCount)
    ELEMENT(tglByPlayTime)
    ELEMENT(tglByNezaratTime)
    ELEMENT(txtByGameCount)
    ELEMENT(txtByPlayTime)
    ELEMENT(txtByNezaratTime)
    /// Both have a `color`: that of the clan, and that of the name's next letters.
    ELEMENT(colorPicker)
    ELEMENT(colorPickerClanName)
    ELEMENT(txtPriceCreateRoom)
    ELEMENT(txtPriceBanner)
    ELEMENT(txtPriceAvatar)

    SHOWN_VALUE(bool, IsCreatePage, true)
    /// The form is on its way.
    SHOWN_VALUE(bool, isSending, false)

    // The choice of an avatar or a banner.
    Q_PROPERTY(Dravelin::VirtualRows* choices READ Choices CONSTANT)
    ELEMENT(panelChoices)
    SHOWN_VALUE(bool, choosesBanner, false)

public:
    VirtualRows* Choices() { return &m_choices; }
    int AvatarCount() const { return deliveredAvatarCount; }
    int BannerCount() const { return deliveredBannerCount; }

    int IndexAvatar = 1;
    int IndexBanner = 1;
    /// What the edited clan has; changing it costs gems.
    int OldAvatrIndex = 1;
    int OldBannerIndex = 1;
    int price = 0;

    Q_INVOKABLE void SetIsCreatePage(bool isCreating);
    Q_INVOKABLE void ShowAndEdit(const Dravelin::Clan& clan);
    Q_INVOKABLE void Close();

    Q_INVOKABLE void BindAvatars() { OpenChoices(false); }
    Q_INVOKABLE void BindBanners() { OpenChoices(true); }
    Q_INVOKABLE void CloseChoices();
    void onAvatarChanged(int number);
    void onBannerChanged(int number);

    /// Shows the name in its colours.
    Q_INVOKABLE void ShowName() { setRichText(GroupNameDemo, textOf(GroupName)); }
    /// The name goes on in the chosen colour.
    Q_INVOKABLE void SetColorClanName();
    Q_INVOKABLE void AddClan();

protected:
    void OnCreated() override;

private:
    struct Filter {
        QQuickItem* toggle;
        QQuickItem* input;
        int ClanJoinFilters::* minimum;
        const char* missing;
    };

    void restUI();
    void BindAppearance();
    void UpdatePrice();
    int AvatarPrice(int number) const;
    int BannerPrice(int number) const;
    void OpenChoices(bool banners);

    std::array<Filter, 3> Filters() const;
    void ShowFilters(const ClanJoinFilters& filters);
    /// None, or false, when the form is not complete; the player has then been told why.
    std::optional<Clan> ReadForm();
    bool ReadTexts(Clan& clan) const;
    std::optional<ClanJoinFilters> ReadFilters() const;
    void Finish(int form, bool wasCreating, int code);
    /// What has been paid already costs nothing more, also when its answer was lost.
    void TakeStored(const Clan& clan);
    /// Takes away the form for a new clan when the player has one, of which an answer may have been lost.
    void CloseIfFounded();
    void CloseFinished();

    VirtualRows m_choices;
    Clan m_updateClan;
    /// Moves on whenever the form is filled anew.
    int m_form = 0;
};

/// An avatar or banner to choose from, with its price.
class ClanBanerItem : public Component {
    Q_OBJECT
    /// A `DeliveredPicture`.
    ELEMENT(deliveredImage)
    ELEMENT(txtPrice)
    SHOWN_VALUE(int, index, 0)
    SHOWN_VALUE(bool, isChosen, false)

public:
    void Bind(int number, int gems, ClanMakerManager* maker, bool isBanner);
    Q_INVOKABLE void Choose();

private:
    QPointer<ClanMakerManager> m_maker;
    bool m_isBanner = false;
};

} // namespace Dravelin::Clans
