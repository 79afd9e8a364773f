#pragma once

#include "protocol/records/Customize.h"
#include "services/lists/RemotePage.h"

namespace Dravelin {

/// Fills the customization page from `CustomizationManager`: one page of avatars, the catalogue's or the player's own,
/// and all frames, tombstones and emoji. It draws whenever the page is shown and whenever the account changes.
class CustomizationPresenter : public RemotePage {
    Q_OBJECT
    TEMPLATE(templateCustomization)
    ELEMENT(parentAvatars)
    ELEMENT(parentAvatarFrames)
    ELEMENT(parentTombstones)
    ELEMENT(parentEmojies)
    ELEMENT(tglMyBuy)
    ELEMENT(dropDownAvatarSession)
    ELEMENT(tglAvatarMan)
    ELEMENT(tglAvatarWoman)
    ELEMENT(txtCustmozationcurentPage)
    ELEMENT(txtCustmozationDisplayname)
    ELEMENT(imgCustomization)
    ELEMENT(imgFrameCustomization)
    SHOWN_VALUE(bool, isFirstPage, true)
    SHOWN_VALUE(bool, isLastPage, true)

public:
    /// Draws the page, after fetching the catalogue where what is loaded will not do.
    Q_INVOKABLE void BindCustomization();
    void DrawCustomization();

    /// These change the page; `BindCustomization` then shows it.
    Q_INVOKABLE void GotoNextPage();
    Q_INVOKABLE void GotoPrePage();
    Q_INVOKABLE void GotoLastPage();
    Q_INVOKABLE void GotoFirstPage();

protected:
    void OnCreated() override;
    void OnShown() override { BindCustomization(); }

private:
    /// Takes the catalogue's page range from the chosen set and gender.
    void SetupAvatarSession();
    void MoveTo(int page);
    void ShowPaging();
    bool ShowsFirstSet() const { return valueOf(dropDownAvatarSession, "currentIndex").toInt() == 0; }
    QList<CustomizeConfig> OwnAvatars() const;
    QString WornPicture(int category) const;

    QList<CustomizeConfig> customizConfigUser;
    int MinAvatarPage = 1;
    int MaxAvatarPage = 1;
    /// The loaded avatars are not those of the catalogue's current page.
    bool curentPageAvatatChanged = false;
    bool lastStatetglMyBuy = false;
    /// The loaded items cannot tell this: the player's own avatars are put among them.
    bool m_fetchFailed = false;
};

} // namespace Dravelin
