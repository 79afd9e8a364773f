#include "game/tools/PlayerActions.h"

#include "net/NetworkManager.h"
#include "net/RoomPlayer.h"
#include "ui/text/WholeNumber.h"

namespace Dravelin {

namespace {
using enum PlayerAction;

PlayerActions When(bool condition, PlayerActions actions) {
    return condition ? actions : PlayerActions();
}

PlayerActions ReportOn(const RoomStanding& me, int target) {
    return When(target != me.ownSeat, Report);
}

PlayerActions InLobby(const RoomStanding& me, int target) {
    const PlayerActions moderatorSet = VoiceGroup | MicRights | Remove | BlockChat | ChangeSeat;
    const PlayerActions creatorSet = moderatorSet | MicClose | Kick;
    const bool onModerator = Seats::IsModerator(target);
    const PlayerAction appointment = onModerator ? DismissModerator : MakeModerator;

    return ReportOn(me, target) | When(me.isCreator, creatorSet | appointment | When(!onModerator, Unjoin)) |
           When(Seats::IsModerator(me.ownSeat), moderatorSet) |
           When(me.accType >= AccessType::Observer,
                When(me.isJoined, creatorSet) | When(Seats::IsPlayer(target), Unjoin) | BoostAndAge | TimedBan) |
           When(me.accType >= AccessType::SeniorObserver, MicClose | Remove | Kick | MicRights | Unjoin) |
           When(me.accType >= AccessType::GameManager, appointment);
}

PlayerActions InGame(const RoomStanding& me, int target) {
    // An observer who plays in this game has no say over the lives and accounts of the others.
    const bool oversees =
        me.accType >= AccessType::SeniorObserver || (me.accType == AccessType::Observer && !me.isSeated);

    return When(!me.roomHasModerator, ReportOn(me, target)) |
           When(me.isModerator || me.accType >= AccessType::Observer, MicRights | MicClose | VoiceGroup) |
           When(me.accType >= AccessType::Observer, BoostAndAge) | When(oversees, TimedBan) |
           When(me.isModerator || oversees, KillAndRevive | BlockChat);
}

/// Neither the room nor the game takes these for such a seat.
PlayerActions WithoutEffectOn(int target) {
    return When(Seats::IsModerator(target), BlockChat | BoostAndAge) | When(!Seats::IsPlayer(target), KillAndRevive);
}

PlayerActions InResults(const RoomStanding& me) {
    return When(Seats::IsModerator(me.ownSeat) || me.accType >= AccessType::Observer, MicRights | Remove | MicClose) |
           When(me.accType >= AccessType::Observer, BoostAndAge) |
           When(me.accType >= AccessType::SeniorObserver, Kick | TimedBan);
}
} // namespace

RoomStanding RoomStanding::OfLocalPlayer() {
    const NetworkManager& network = *NetworkManager::instance;
    return {.accType = RoomPlayer::Access(),
            .isCreator = RoomPlayer::IsCreator(),
            .isModerator = RoomPlayer::IsModerator(),
            .isSeated = RoomPlayer::IsSeated(),
            .isJoined = network.isJoined(),
            .roomHasModerator = network.RoomHasGod(),
            .ownSeat = network.MyIdInRoom()};
}

PlayerActions RoomStanding::ActionsOn(int target, Phase phase) const {
    const PlayerActions offered = phase == Phase::lobby  ? InLobby(*this, target)
                                  : phase == Phase::Game ? InGame(*this, target)
                                                         : InResults(*this);
    // Whoever wants to go leaves, and is asked first.
    return offered & ~(WithoutEffectOn(target) | When(target == ownSeat, Remove | Kick));
}

std::optional<QString> TimedBanRefusal(int accType, const QString& hours, const QString& reason) {
    if (hours.isEmpty())
        return "زمان محدودیت وارد نشده است!";
    const std::optional<int> length = WholeNumber(hours);
    if (!length)
        return "زمان محدودیت درست وارد نشده است!";
    if (*length < 1)
        return "زمان محدودیت حداقل 1 ساعت است!";
    if (accType == AccessType::Observer && *length > 336)
        return "مقدار مجاز محدودیت برای شما حداکثر 336 ساعت است!!";
    if (accType == AccessType::SeniorObserver && *length > 720)
        return "مقدار مجاز محدودیت برای شما حداکثر 720 ساعت است!!";
    if (*length > 8760)
        return "مقدار مجاز محدودیت حداکثر 8760 ساعت است!!";
    if (accType <= AccessType::SeniorObserver && reason.size() < 3)
        return "حداقل 3 کارکتر باید توضیح دهید!!";
    return std::nullopt;
}

} // namespace Dravelin
