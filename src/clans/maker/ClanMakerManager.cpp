#include "clans/maker/ClanMakerManager.h"

#include "clans/pages/ClanTexts.h"
#include "clans/pages/ClansManager.h"
#include "core/Time.h"
#include "engine/input/ListFocus.h"
#include "media/pictures/ClanAppearanceView.h"
#include "services/legacy/ClanCodes.h"
#include "services/legacy/MorvaneService.h"
#include "settings/GameState.h"
#include "shell/audio/FxPlayer.h"
#include "ui/SerializableColor.h"
#include "ui/Toast.h"
#include "ui/text/WholeNumber.h"

namespace Dravelin::Clans {

QML_COMPONENT(ClanMakerManager)
QML_COMPONENT(ClanBanerItem)

namespace {

constexpr int FreeAvatars = 2;
constexpr int ChoiceSound = 1;
constexpr int NoDemand = -1;
constexpr int Done = 1;

/// The first `length` letters. A letter outside the basic plane is two units, and stays or goes as one.
QString Cut(const QString& text, qsizetype length) {
    if (text.size() <= length)
        return text;
    return text.first(text[length - 1].isHighSurrogate() ? length - 1 : length);
}

/// -1, of which there is no picture, for a text that names none.
int PictureNumber(const QString& text) {
    bool isNumber = false;
    const int number = text.toInt(&isNumber);
    return isNumber ? number : -1;
}

bool IsAboutName(bool wasCreating, int code) {
    return code == -6 || code == -4 || (code == -1 && wasCreating);
}

QString ReplyText(bool wasCreating, int code) {
    static const QString nameTaken = "نام گروه تکراری است. لطفاً نام دیگری انتخاب کنید.";
    if (!ClanCodes::IsFromBackend(code))
        return "خطا در برقراری ارتباط با سرور! لطفاً دوباره تلاش کنید.";
    switch (code) {
    case Done:
        return wasCreating ? "گروه با موفقیت ساخته شد؛ منتظر تایید باشد!"
                           : "ثبت شد، چنانچه نام تغییر کرده باید منتظر تایید باشد!";
    case -11: return "خطا در ساخت گروه! لطفاً دوباره تلاش کنید.";
    case -5:
        return QString(
                   "شما نمی‌توانید گروه جدید بسازید. ابتدا از %1 فعلی خارج شوید.")
            .arg(wasCreating ? "گروه" : "کلن");
    case -6: return nameTaken;
    case -4: return "نام گروه باید حداقل 4 کاراکتر باشد.";
    case -3: return "الماس کافی برای ساخت گروه ندارید!";
    case -2: return "خطای سیستمی! لطفاً بعداً دوباره تلاش کنید.";
    case -1: return wasCreating ? nameTaken : "گروه برای ویرایش پیدا نشد!";
    default: return "خطای ناشناخته! لطفاً دوباره تلاش کنید.";
    }
}

} // namespace

void ClanMakerManager::OnCreated() {
    m_choices.DrawRow = [this](QQuickItem* row, int index) {
        const int number = index + 1;
        componentOf<ClanBanerItem>(row)->Bind(number, choosesBanner ? BannerPrice(number) : AvatarPrice(number), this,
                                              choosesBanner);
    };
    if (!ClansManager::instance)
        return;
    connect(ClansManager::instance, &ClansManager::clanRead, this, &ClanMakerManager::TakeStored);
    connect(ClansManager::instance, &ClansManager::ownClanRead, this, &ClanMakerManager::CloseIfFounded);
}

void ClanMakerManager::SetIsCreatePage(bool isCreating) {
    ++m_form;
    Publish(IsCreatePage, isCreating);
    if (isCreating) {
        restUI();
        show(panelCreateEdit);
    }
}

void ClanMakerManager::restUI() {
    for (QQuickItem* input : {GroupName, txtSlogan, txtLink, txtAdminMessage, txtRule})
        setText(input, {});
    ShowName();
    IndexAvatar = IndexBanner = OldAvatrIndex = OldBannerIndex = 1;
    setValue(dropdownJoinType, "currentIndex", int(Open));
    ShowFilters({});
    BindAppearance();
    UpdatePrice();
}

void ClanMakerManager::ShowAndEdit(const Clan& clan) {
    // Only the pages around it had closed.
    if (!IsCreatePage && clan.id == m_updateClan.id && isShownItself(panelCreateEdit))
        return;
    SetIsCreatePage(false);
    m_updateClan = clan;
    setText(GroupName, clan.name);
    setText(txtSlogan, clan.slogan);
    setText(txtLink, clan.socials);
    setText(txtAdminMessage, clan.adminMessage);
    setText(txtRule, clan.rules);
    ShowName();
    IndexBanner = PictureNumber(clan.bg);
    IndexAvatar = PictureNumber(clan.avatar);
    setValue(dropdownJoinType, "currentIndex", std::clamp(clan.activeJoinRequest, int(Open), int(ByRequest)));
    ShowFilters(JoinFiltersOf(clan));
    if (const QColor colour = ClanColour(clan); colour.isValid())
        setColour(colorPicker, colour);
    BindAppearance();
    TakeStored(clan);
    show(panelCreateEdit);
}

void ClanMakerManager::Close() {
    hide(panelCreateEdit);
    if (ClansManager::instance)
        ClansManager::instance->ReloadOwnClan();
}

void ClanMakerManager::BindAppearance() {
    if (deliveredAppearance)
        deliveredAppearance->Bind(QString::number(IndexAvatar), QString::number(IndexBanner));
}

int ClanMakerManager::AvatarPrice(int number) const {
    const bool isFree = IsCreatePage ? number >= 1 && number <= FreeAvatars : number == OldAvatrIndex;
    return isFree ? 0 : GameState::instance->baseINFO.GemClanAvatar;
}

int ClanMakerManager::BannerPrice(int number) const {
    return number == OldBannerIndex ? 0 : GameState::instance->baseINFO.GemClanBanner;
}

void ClanMakerManager::UpdatePrice() {
    const int avatar = AvatarPrice(IndexAvatar);
    const int banner = BannerPrice(IndexBanner);
    price = avatar + banner + (IsCreatePage ? GameState::instance->baseINFO.GemCreateClan : 0);
    setText(txtPriceAvatar, QString::number(avatar));
    setText(txtPriceBanner, QString::number(banner));
    setText(txtPriceCreateRoom, QString::number(price));
}

void ClanMakerManager::OpenChoices(bool banners) {
    Publish(choosesBanner, banners);
    m_choices.Reset(std::max(0, (banners ? BannerCount() : AvatarCount()) - 1));
    show(panelChoices);
}

void ClanMakerManager::CloseChoices() {
    hide(panelChoices);
    m_choices.Reset(0);
}

void ClanMakerManager::onAvatarChanged(int number) {
    IndexAvatar = number;
    BindAppearance();
    UpdatePrice();
}

void ClanMakerManager::onBannerChanged(int number) {
    IndexBanner = number;
    BindAppearance();
    UpdatePrice();
}

void ClanMakerManager::SetColorClanName() {
    const auto colour = valueOf(colorPickerClanName, "color").value<QColor>();
    setText(GroupName, textOf(GroupName) + "<color=" + colour.name().toUpper() + '>');
    ShowName();
    if (GroupName)
        GroupName->forceActiveFocus();
}

std::array<ClanMakerManager::Filter, 3> ClanMakerManager::Filters() const {
    return {{{tglByGameCount, txtByGameCount, &ClanJoinFilters::GameCount, "فیلتر تعداد بازی را وارد نمایید!"},
             {tglByPlayTime, txtByPlayTime, &ClanJoinFilters::PlayTime, "فیلتر دقایق بازی را وارد نمایید!"},
             {tglByNezaratTime, txtByNezaratTime, &ClanJoinFilters::NazerTime, "فیلتر دقایق نظارت را وارد نمایید!"}}};
}

void ClanMakerManager::ShowFilters(const ClanJoinFilters& filters) {
    for (const Filter& filter : Filters()) {
        const int minimum = filters.*filter.minimum;
        setChecked(filter.toggle, minimum > 0);
        setText(filter.input, minimum > 0 ? QString::number(minimum) : QString());
    }
}

std::optional<ClanJoinFilters> ClanMakerManager::ReadFilters() const {
    ClanJoinFilters filters;
    for (const Filter& filter : Filters()) {
        const std::optional<int> minimum =
            isChecked(filter.toggle) ? WholeNumber(textOf(filter.input)) : std::optional(NoDemand);
        if (!minimum) {
            Toast::Show(filter.missing);
            leadTo(filter.input);
            return std::nullopt;
        }
        filters.*filter.minimum = *minimum;
    }
    return filters;
}

bool ClanMakerManager::ReadTexts(Clan& clan) const {
    struct Text {
        QQuickItem* input;
        QString Clan::* field;
        qsizetype shortest;
        qsizetype longest;
        const char* tooShort;
    };
    const Text texts[] = {
        {GroupName, &Clan::name, 4, 500, "نام گروه حداقل باید 4 کرکتر باشد!"},
        {txtAdminMessage, &Clan::adminMessage, 20, 333, "پیام مدیر حداقل باید 20 کرکتر باشد!"},
        {txtRule, &Clan::rules, 20, 1000, "پیام قوانین حداقل باید 20 کرکتر باشد!"},
        {txtSlogan, &Clan::slogan, 20, std::numeric_limits<qsizetype>::max(), "شعار گروه حداقل باید 20 کرکتر باشد!"},
    };
    for (const Text& text : texts) {
        QString written = textOf(text.input);
        // A name that only looks the same would have to be approved again.
        if (IsCreatePage || written != m_updateClan.*text.field)
            written = ClansManager::WithPersianYeh(written);
        if (written.size() < text.shortest) {
            Toast::Show(text.tooShort);
            leadTo(text.input);
            return false;
        }
        clan.*text.field = Cut(written, text.longest);
    }
    return true;
}

std::optional<Clan> ClanMakerManager::ReadForm() {
    Clan clan;
    if (!ReadTexts(clan))
        return std::nullopt;
    UpdatePrice();
    if (CachedAccount().Gem < price) {
        Toast::Show(" الماس کافی ندارید!");
        return std::nullopt;
    }
    const std::optional<ClanJoinFilters> filters = ReadFilters();
    if (!filters)
        return std::nullopt;

    clan.color = WriteRecord(SerializableColor(valueOf(colorPicker, "color").value<QColor>()));
    clan.joinFilters = WriteRecord(*filters);
    clan.socials = textOf(txtLink);
    clan.bg = IsCreatePage || IndexBanner != OldBannerIndex ? QString::number(IndexBanner) : m_updateClan.bg;
    clan.avatar = IsCreatePage || IndexAvatar != OldAvatrIndex ? QString::number(IndexAvatar) : m_updateClan.avatar;
    clan.activeJoinRequest = valueOf(dropdownJoinType, "currentIndex").toInt();
    clan.createDate = IsCreatePage ? Time::UtcNow() : m_updateClan.createDate;
    if (!IsCreatePage) {
        clan.id = m_updateClan.id;
        clan.Code = m_updateClan.Code;
    }
    return clan;
}

void ClanMakerManager::AddClan() {
    if (isSending)
        return;
    const std::optional<Clan> clan = ReadForm();
    if (!clan)
        return;
    Publish(isSending, true);
    const auto finish = [self = QPointer(this), account = AccountMark(), form = m_form,
                         wasCreating = IsCreatePage](bool, int code) {
        if (self && account.Find())
            self->Finish(form, wasCreating, code);
    };
    if (IsCreatePage)
        MorvaneService::instance->AddClan(*clan, finish);
    else
        MorvaneService::instance->EditClan(*clan, finish);
}

void ClanMakerManager::Finish(int form, bool wasCreating, int code) {
    Publish(isSending, false);
    if (Toast::Instance)
        Toast::Instance->ShowToast(ReplyText(wasCreating, code), 3, code == Done);
    if (IsAboutName(wasCreating, code) && form == m_form)
        leadTo(GroupName);
    // A new clan is refused, too, when it has been made already by an attempt without a readable answer.
    if (code != Done && ClanCodes::IsFromBackend(code) && !wasCreating)
        return;
    // The player may be filling it in for another clan by now.
    if (code == Done && form == m_form)
        CloseFinished();
    if (ClansManager::instance)
        ClansManager::instance->ShowChangedClan();
}

void ClanMakerManager::TakeStored(const Clan& clan) {
    if (IsCreatePage || clan.id != m_updateClan.id)
        return;
    m_updateClan = clan;
    OldBannerIndex = PictureNumber(clan.bg);
    OldAvatrIndex = PictureNumber(clan.avatar);
    UpdatePrice();
}

void ClanMakerManager::CloseIfFounded() {
    if (!IsCreatePage || isSending || !isShown(panelCreateEdit) || !ClanStanding::Current().HasFounded())
        return;
    CloseFinished();
    Toast::Show("کلن شما ساخته شده است.");
}

void ClanMakerManager::CloseFinished() {
    hide(panelCreateEdit);
    Publish(IsCreatePage, true);
    restUI();
}

void ClanBanerItem::Bind(int number, int gems, ClanMakerManager* maker, bool isBanner) {
    m_maker = maker;
    m_isBanner = isBanner;
    Publish(index, number);
    Publish(isChosen, number == (isBanner ? maker->IndexBanner : maker->IndexAvatar));
    setText(txtPrice, QString::number(gems));
    setPictureKey(deliveredImage, ClanAppearanceView::Key(isBanner, number));
}

void ClanBanerItem::Choose() {
    if (!m_maker)
        return;
    if (m_isBanner)
        m_maker->onBannerChanged(index);
    else
        m_maker->onAvatarChanged(index);
    if (FxPlayer::instance)
        FxPlayer::instance->PlayFx(ChoiceSound);
    m_maker->CloseChoices();
}

} // namespace Dravelin::Clans
