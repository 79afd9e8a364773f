#include "clans/pages/ClansManager.h"

#include "clans/pages/ClanRows.h"
#include "clans/pages/ClanTexts.h"
#include "clans/pages/ConnectedClanPage.h"
#include "media/pictures/ClanAppearanceView.h"
#include "services/legacy/MorvaneService.h"
#include "settings/GameState.h"
#include "ui/Toast.h"
#include "ui/text/InteractionText.h"
#include "ui/text/WholeNumber.h"

namespace Dravelin::Clans {

QML_COMPONENT(ClansManager)

namespace {

constexpr int TopClans = 30;
constexpr int ShortestSearch = 4;

} // namespace

void ClansManager::OnCreated() {
    m_clans.DrawRow = [this](QQuickItem* row, int index) {
        componentOf<ItemClan>(row)->Bind(m_clans.Records()[index]);
    };
    m_badges.DrawRow = [this](QQuickItem* row, int index) {
        const tblClansAchivements& badge = m_badges.Records()[index];
        componentOf<ItemAchivementClan>(row)->Bind(badge.title, badge.img.toInt());
    };
}

void ClansManager::OnHidden() {
    RemotePage::OnHidden();
    LeaveShownClan();
    hide(panelShowClan);
    m_isAlone = false;
}

void ClansManager::BeginList(Action again) {
    DeleteClansUI();
    Publish(hasAsked, true);
    show(panelClans);
    m_again = std::move(again);
    m_beginsWithOwn = false;
}

void ClansManager::Bind() {
    BeginList([this] { Bind(); });
    m_beginsWithOwn = true;
    const qint64 read = NextRead();
    SetLoading();
    GameState::instance->LoadMyClan([self = QPointer(this), read] {
        if (self && self->IsReadCurrent(read))
            MorvaneService::instance->GetRandom50Clans(
                self->Continuing([self](bool isOk, const ClanList& clans) { return self->ListClans(isOk, clans); }));
    });
}

void ClansManager::TopClan() {
    BeginList([this] { TopClan(); });
    MorvaneService::instance->GetTopRankedClans(
        TopClans, Reading([this](bool isOk, const ClanList& clans) { return ListClans(isOk, clans); }));
}

void ClansManager::SerachClan() {
    const QString name = WithPersianYeh(textOf(txtSerachClanByName));
    const std::optional<int> code = WholeNumber(textOf(txtSerachClanByCode));
    if ((name.isEmpty() && !code) || (!name.isEmpty() && name.size() < ShortestSearch))
        return Toast::Show("باید حداقل یک ورودی را کامل درج کنید!");
    setText(txtSerachClanByName, name);
    const auto search = [this, name, code] {
        MorvaneService::instance->SearchClans(
            name, code, Reading([this](bool isOk, const ClanList& clans) { return ListClans(isOk, clans); }));
    };
    BeginList(search);
    search();
}

void ClansManager::Retry() {
    if (const Action again = m_again)
        again();
}

bool ClansManager::ListClans(bool isOk, const ClanList& clans) {
    ClansLoaded = clans.value_or(QList<Clan>());
    RedrawClans();
    return isOk;
}

void ClansManager::RedrawClans() {
    const std::optional<Clan>& own = GameState::instance->clan;
    Publish(hasClan, ClanStanding::Current().HasClan());
    if (m_beginsWithOwn && !ClansLoaded.isEmpty() && own && own->id > 0) {
        ClansLoaded.removeIf([&](const Clan& clan) { return clan.id == own->id; });
        ClansLoaded.prepend(*own);
    }
    m_clans.Set(ClansLoaded);
}

void ClansManager::Hide() {
    DeleteClansUI();
    hide(panelClans);
}

void ClansManager::DeleteClansUI() {
    NextRead();
    Publish(hasAsked, false);
    ClansLoaded.clear();
    m_clans.Set({});
}

void ClansManager::ShowClan(int clanId) {
    emit clanAsked();
    if (ConnectedClan)
        return ConnectedClan->OpenClan(clanId);
    if (isDuringLoad)
        return;
    LeaveShownClan();
    ClearClanPage({});
    ShowClanPage();
    Publish(isDuringLoad, true);
    MorvaneService::instance->GetClanById(
        clanId, OfThisPage([this](bool isOk, const std::optional<Clan>& clan) { ApplyClanResult(isOk, clan); }));
}

void ClansManager::ShowClanPage() {
    if (!isShown(panelClans))
        m_isAlone = true;
    show(panelClans);
    show(panelShowClan);
    // The request may have been answered since.
    if (ClanStanding::Current().IsAsking())
        ReloadOwnClan();
}

void ClansManager::CloseClan() {
    ClosePage();
    ReloadOwnClan();
}

void ClansManager::ClosePage() {
    LeaveShownClan();
    hide(panelShowClan);
    if (m_isAlone)
        Hide();
}

void ClansManager::ReloadOwnClan() {
    GameState::instance->LoadMyClan([self = QPointer(this)] {
        if (!self || !self->IsActive())
            return;
        self->RedrawClans();
        if (self->LastShowedClan)
            self->ShowButtons(*self->LastShowedClan);
        emit self->ownClanRead();
    });
}

void ClansManager::ShowChangedClan() {
    ReloadOwnClan();
    if (LastShowedClan)
        ShowClan(LastShowedClan->id);
}

void ClansManager::LeaveShownClan() {
    ++m_opening;
    Publish(isDuringLoad, false);
    LastShowedClan.reset();
}

void ClansManager::ApplyClanResult(bool isOk, const std::optional<Clan>& clan) {
    Publish(isDuringLoad, false);
    if (!isOk)
        return hide(panelShowClan);
    LastShowedClan = clan;
    setShown(panelShowClan, clan.has_value());
    if (!clan)
        return;

    ShowButtons(*clan);
    if (deliveredAppearance)
        deliveredAppearance->Bind(clan->avatar, clan->bg);
    setRichText(txtGroupName, ShownName(*clan));
    setRichText(txtGroupSlogan, InteractionText::FromRight(clan->slogan));
    setRichText(txtGroupRules, InteractionText::FromRight(clan->rules));
    setRichText(txtGroupAdminMessage, InteractionText::FromRight(clan->adminMessage));
    ShowCounts(*clan);
    setText(txtGroupID, QString::number(clan->Code));
    setText(txtGroupClanID, QString("#%1").arg(clan->id));
    setText(txtJoinType, JoinTypeText(*clan));
    setText(txtJoinFilters, JoinFiltersText(*clan));
    m_badges.Set(clan->ClansAchivements);
    emit clanRead(*clan);
    if (!ConnectedClan)
        emit membersLoaded(clan->ClansMembers);
}

QString ClansManager::ShownName(const Clan& clan) {
    return HasApprovedName(clan) || ClanStanding::Current().SeesEveryName() ? clan.name : UnapprovedName;
}

void ClansManager::ShowCounts(const Clan& clan) {
    setText(txtGroupCount, MemberCountText(clan));
    setText(txtGameCount, QString::number(clan.gameCount));
    setText(txtGroupScore, QString::number(clan.score));
}

void ClansManager::ShowButtons(const Clan& clan) {
    const ClanStanding standing = ClanStanding::Current();
    Publish(isAsking, standing.IsAsking());
    Publish(isTakenElsewhere, standing.IsTakenElsewhere(clan));
    setShown(btnJoin, standing.MayJoin());
    setShown(btnLeft, standing.MayLeave(clan));
    setShown(btnSetteings, standing.MayManage(clan));
    setShown(btnJoinRequests, standing.MayManage(clan));
    setShown(btnOpenChatRoom, standing.MayOpenBoard(clan));
}

void ClansManager::PrepareConnectedClan() {
    LeaveShownClan();
    ClearClanPage("…");
    if (deliveredAppearance)
        deliveredAppearance->Clear();
}

void ClansManager::ClearClanPage(const QString& unknownNumber) {
    for (QQuickItem* text : {txtGroupName, txtGroupSlogan, txtGroupRules, txtGroupAdminMessage})
        setRichText(text, QString());
    for (QQuickItem* text : {txtJoinType, txtJoinFilters, txtGroupClanID})
        setText(text, {});
    for (QQuickItem* number : {txtGameCount, txtGroupScore, txtGroupID, txtGroupCount})
        setText(number, unknownNumber);
    for (QQuickItem* button : {btnSetteings, btnJoinRequests, btnOpenChatRoom, btnJoin, btnLeft})
        hide(button);
    Publish(isTakenElsewhere, false);
    m_badges.Set({});
}

void ClansManager::RenderConnectedBadges(const QList<tblClansAchivements>& rows) {
    QList<tblClansAchivements> shown = rows;
    shown.removeIf([](const tblClansAchivements& badge) {
        bool isNumber = false;
        badge.img.toInt(&isNumber);
        return !isNumber;
    });
    m_badges.Set(shown);
}

QString ClansManager::ReplaceCharacterByAscii(QString text, int oldCode, int newCode) {
    return text.replace(QChar(oldCode), QChar(newCode));
}

QString ClansManager::WithPersianYeh(const QString& text) {
    constexpr int arabicYeh = 0x064A;
    constexpr int persianYeh = 0x06CC;
    return ReplaceCharacterByAscii(text, arabicYeh, persianYeh);
}

void ClansManager::ShowCharacterCodes(const QString& text) {
    QString codes = text + " :";
    for (const QChar unit : text)
        codes += QString::number(unit.unicode()) + ' ';
    Log::Info("Clans", codes);
}

} // namespace Dravelin::Clans
