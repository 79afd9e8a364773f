#include "management/ManagementMenus.h"

#include "game/tools/UserPropertiesManager.h"
#include "management/RoomManagementDialog.h"
#include "net/NetworkManager.h"
#include "rooms/backgrounds/RoomBackgroundPicker.h"
#include "shell/UIManager.h"
#include "table/chairs/RoomChairCatalog.h"
#include "table/layout/DynamicRoomManager.h"

namespace Dravelin::RoomManagementClient {

QML_COMPONENT(ManagementMenus)

namespace {

const QString LimitsTitle = "محدودیت‌های گرداننده";

} // namespace

std::function<bool()> ManagementMenus::Unchanged() const {
    const RoomManagementState* state = bridge->Current();
    return [this, room = state->RoomId, revision = state->Revision] {
        const RoomManagementState* now = bridge->Current();
        return now && now->RoomId == room && now->Revision == revision;
    };
}

void ManagementMenus::AddSwitch(const QString& text, const QString& action, bool isOn) {
    dialog->AddChoice(
        text,
        [this, action, isOn] {
            if (bridge->Send(action, Arguments{.enabled = !isOn}))
                dialog->Hide();
        },
        isOn);
}

void ManagementMenus::AddPrivacySwitches(const RoomManagementState& state) {
    const QString level = QString("روشن — حداقل سطح %1").arg(state.MinAccTypeViewrGame);
    AddSwitch("پنهان کردن پیام از تماشاگران: " + QString(state.HideMessages ? "روشن" : "خاموش"),
              RoomAction::HideMessages, state.HideMessages);
    AddSwitch("محدودکردن پخش زنده: " + (state.MinAccTypeViewrGame > 0 ? level : "خاموش"), RoomAction::LimitWatching,
              state.MinAccTypeViewrGame > 0);
}

void ManagementMenus::ShowLobbyControls() {
    const auto mayOpen = [this] {
        return bridge->HasLobbyControls() && (bridge->MayManageLobby() || bridge->CanManagePrivacy());
    };
    if (!mayOpen())
        return;
    dialog->Open("تنظیمات لابی", [mayOpen, unchanged = Unchanged()] { return unchanged() && mayOpen(); });
    const RoomManagementState& state = *bridge->Current();
    if (bridge->CanManagePrivacy())
        AddPrivacySwitches(state);
    if (bridge->MayManageLobby())
        AddSwitch("چیدمان شروع بازی: " + QString(state.RandomSeat ? "تصادفی" : "ترتیبی"), RoomAction::ShuffleSeats,
                  state.RandomSeat);
}

void ManagementMenus::ShowPrivacySettings() {
    if (!bridge->CanManagePrivacy())
        return;
    dialog->Open("تنظیمات مخفی بودن اتاق",
                 [this, unchanged = Unchanged()] { return unchanged() && bridge->CanManagePrivacy(); });
    AddPrivacySwitches(*bridge->Current());
}

void ManagementMenus::ShowChairSkins() {
    const auto mayOpen = [this] { return bridge->HasLobbyControls() && bridge->MayManageLobby(); };
    if (!mayOpen())
        return;
    const auto chosen = std::make_shared<int>(bridge->Current()->ChairIndex);
    dialog->Open(
        "طرح صندلی‌های اتاق", [mayOpen, unchanged = Unchanged()] { return unchanged() && mayOpen(); },
        [this, chosen] { return bridge->Send(RoomAction::SetChair, Arguments{.value = *chosen}); });
    for (const int chair : RoomChairCatalog::Order(bridge->Current()->ChairIndices)) {
        if (!RoomChairCatalog::Known(chair, RoomChairCatalog::LegacyCount))
            continue;
        const int row = int(dialog->rows.size());
        const auto choose = [this, chosen, chair, row] {
            *chosen = chair;
            dialog->Select(row);
        };
        dialog->AddChoice(RoomChairCatalog::Name(chair), choose, chair == *chosen,
                          "room-chair/" + QString::number(chair));
    }
    if (dialog->rows.isEmpty())
        dialog->AddText("طرح قابل نمایش در این نسخه موجود نیست.");
}

void ManagementMenus::ShowBackgrounds() {
    if (!bridge->MayManageLobby())
        return;
    const RoomManagementState& state = *bridge->Current();
    QList<RoomBackgroundPicker::Background> backgrounds;
    for (const auto& [id, name] : state.Backgrounds) {
        if (id >= 0 && id < DynamicRoomManager::BackgroundCount)
            backgrounds.append({id, name.isEmpty() ? QString("پس‌زمینه %1").arg(id + 1) : name, {}});
    }
    std::ranges::sort(backgrounds, {}, &RoomBackgroundPicker::Background::id);
    const auto isCurrent = [this, room = state.RoomId] {
        const RoomManagementState* now = bridge->Current();
        return bridge->MayManageLobby() && now->RoomId == room;
    };
    // A room without lobby controls leaves its owner all of them, bought or not.
    const auto level = [this] {
        return bridge->HasLobbyControls() ? bridge->Current()->AccessType : RoomBackgroundPicker::ManagerLevel;
    };
    backgroundPicker->Open(
        backgrounds, state.BackgroundId, isCurrent, level,
        [this, isCurrent](int id) {
            return isCurrent() && bridge->Send(RoomAction::SetBackground, Arguments{.background = id});
        },
        true);
}

void ManagementMenus::ShowPin() {
    if (bridge->MayManageLobby())
        AskForPin(bridge->Current()->PinnedMessage);
}

void ManagementMenus::AskForPin(const QString& text) {
    dialog->Prompt(
        "پیام پین شده — حداکثر ۷۲ کاراکتر", text, int(RoomManagementState::LongestPin),
        [this] { return bridge->MayManageLobby(); },
        [this](const QString& typed) {
            m_sentPin = typed;
            return bridge->Send(RoomAction::SetPin, Arguments{.text = typed});
        });
}

void ManagementMenus::ShowSort() {
    if (!bridge->HasDirectory())
        return;
    dialog->Open("ترتیب اتاق‌ها", [this] { return bridge->HasDirectory(); });
    const std::pair<RoomSortMode, const char*> modes[] = {
        {RoomSortMode::OwnAndClan, "اتاق‌های من و کلن من"},
        {RoomSortMode::Recent, "آخرین اتاق‌های بازدیدشده"},
        {RoomSortMode::Popular, "شلوغ‌ترین اتاق‌ها"},
        {RoomSortMode::Score, "بالاترین امتیاز"},
        {RoomSortMode::Random, "تصادفی"}};
    for (const auto& [mode, text] : modes) {
        const auto choose = [this, mode = mode] {
            bridge->SetSortMode(mode);
            dialog->Hide();
        };
        dialog->AddChoice(text, choose, mode == bridge->SortMode());
    }
    dialog->AddText(
        "اتاق‌های بلو ساین همیشه ابتدا و بر اساس تعداد بازی نمایش داده می‌شوند.");
}

void ManagementMenus::ConfirmTransfer() {
    const QPointer panel = UserPropertiesManager::instnce;
    if (!panel || !bridge->CanTransferOwnership() || bridge->IsBusy())
        return;
    const int seat = panel->IdUser;
    const QString username = panel->usernameSelect;
    const RoomUser* recipient = bridge->LobbyRecipient(seat, username);
    if (!recipient)
        return;
    const RoomManagementState& state = *bridge->Current();
    dialog->Open(
        "انتقال مالکیت اتاق به " + UIManager::RemoveTag(recipient->DisplayName),
        [=, this, room = state.RoomId, creator = state.CreatorUsername] {
            return bridge->CanTransferOwnership() && !bridge->IsBusy() && bridge->Current()->RoomId == room &&
                   bridge->Current()->CreatorUsername.compare(creator, Qt::CaseInsensitive) == 0 && panel &&
                   panel->IdUser == seat && panel->usernameSelect == username && bridge->LobbyRecipient(seat, username);
        },
        [=, this] {
            return bridge->Send(RoomAction::TransferOwnership, Arguments{.seat = seat, .username = username});
        });
    dialog->AddText("پس از تأیید، این عضو سازنده و مدیر اتاق می‌شود.");
}

void ManagementMenus::ChooseGameAction(const QString& action, const QString& question, int player) {
    if (!bridge->Allowed(action) || bridge->IsBusy())
        return;
    const std::optional<int> seat = Seats::IsPlayer(player) ? std::optional(player) : std::nullopt;
    const auto moment = [this] {
        const RoomManagementGameState& game = *bridge->Current()->Game;
        return std::tuple(game.GameId, game.WindowId, game.Revision);
    };
    dialog->Open(
        question + (seat ? QString(" — بازیکن شماره %1").arg(*seat + 1) : QString()),
        [this, action, moment, then = moment()] { return bridge->Allowed(action) && moment() == then; },
        [this, action, seat] { return bridge->Send(action, seat); });
    dialog->AddText("فرمان پس از تأیید و پذیرش سرور اعمال می‌شود.");
}

bool ManagementMenus::AreLimitsShown() const {
    return dialog->title == LimitsTitle && dialog->IsActive();
}

void ManagementMenus::ShowLimits() {
    if (bridge->CanGame() && bridge->Current()->Game && !AreLimitsShown())
        ListLimits();
}

void ManagementMenus::OnCreated() {
    connect(bridge, &RoomManagementClientBridge::published, this, [this] {
        const RoomManagementState* room = bridge->Current();
        if (AreLimitsShown() && bridge->CanGame() && room->Game && room->Game->Limits != m_limits)
            ListLimits();
    });
    connect(bridge, &RoomManagementClientBridge::refused, this, [this](const QString& action) {
        if (action == RoomAction::SetPin && bridge->MayManageLobby() && !dialog->IsActive())
            AskForPin(m_sentPin);
    });
}

void ManagementMenus::ListLimits() {
    m_limits = bridge->Current()->Game->Limits;
    dialog->Open(LimitsTitle, [this] { return bridge->CanGame(); });
    QList<RoomManagement::RoomPlayerManagementState> limits = m_limits;
    std::ranges::sort(limits, {}, &RoomManagement::RoomPlayerManagementState::Seat);
    for (const auto& [seat, abilityDays, voteDays, isOutTonight] : std::as_const(limits)) {
        const QString player = QString("بازیکن %1 — ").arg(seat + 1);
        const auto add = [&](bool applies, const QString& text, const QString& action) {
            if (applies)
                dialog->AddChoice(player + text, [this, action, seat = seat] { bridge->Send(action, seat); });
        };
        add(abilityDays > 0, QString("قابلیت: %1 روز؛ رفع").arg(abilityDays), RoomAction::LiftAbilityBan);
        add(voteDays > 0, QString("رأی: %1 روز؛ رفع").arg(voteDays), RoomAction::LiftVoteBan);
        add(isOutTonight, "خروج پایان شب؛ لغو", RoomAction::SpareAtNight);
    }
    if (dialog->rows.isEmpty())
        dialog->AddText("محدودیت یا خروج برنامه‌ریزی‌شده‌ای وجود ندارد.");
}

} // namespace Dravelin::RoomManagementClient
