#include "localserver/results/PastGames.h"

#include "core/Time.h"
#include "localserver/accounts/Account.h"
#include "localserver/results/GameStory.h"
#include "localserver/rooms/Crowd.h"

namespace Dravelin::Local {
namespace {

constexpr int GameCount = 40;
constexpr int PlayerCount = 10;
/// Its vote is still open.
constexpr int SecondsSinceTheLast = 300;
constexpr int SecondsBetween = 77'777;
constexpr int FirstSimulatedId = 950'000;
constexpr int ModeratedEach = 11;
constexpr int GameWithPrizes = GameCount - 3;

GameStory MakeStory(const Account& account, int number) {
    QRandomGenerator dice(number);
    const bool isModerated = number % ModeratedEach == 0;
    const double seconds = 1500 + dice.bounded(1500);
    GameStory story{.game = QUuid::createUuid(),
                    .scenario = number * 5 % (GameMode::LastNewer + 1),
                    .roomId = 100 + number,
                    .ended = Time::UtcNow().addSecs(-SecondsSinceTheLast - (GameCount - number) * SecondsBetween),
                    .winner = dice.bounded(2),
                    .mostViewers = dice.bounded(12)};
    story.started = story.ended.addSecs(-qint64(seconds));

    const int ownSeat = isModerated ? Seats::FirstModerator : dice.bounded(PlayerCount);
    for (int seat = 0; seat < PlayerCount; ++seat) {
        const RoomUser guest = SimulatedMember(number * 7 + seat);
        story.members[seat] = {.userId = FirstSimulatedId + seat,
                               .name = guest.DisplayName,
                               .avatar = guest.AvatarIndex,
                               .side = seat % 3 == 1 ? 1 : 0};
    }
    GameStory::Member& own = story.members[ownSeat];
    own.userId = account.profile.ID;
    own.name = account.profile.DisplayName;
    own.avatar = account.profile.Avatar;
    own.isPerson = true;
    own.presentSeconds = seconds - dice.bounded(60);
    own.microphoneSeconds = 60 + dice.bounded(240);
    own.microphoneOpenings = 4 + dice.bounded(9);

    static const QStringList abilities{"DetectiveQuery", "Heal", "DerazShot", "Guard", "SniperShot"};
    for (int deed = 0; deed < 14 * PlayerCount; ++deed) {
        const int seat = dice.bounded(PlayerCount);
        const auto kind = GameDeed::Kind(dice.bounded(int(GameDeed::Kind::Ability) + 1));
        const bool isAbility = kind == GameDeed::Kind::Ability;
        if (!isAbility || dice.bounded(4) == 0)
            story.deeds.append({kind, seat, (seat + 1 + dice.bounded(PlayerCount - 1)) % PlayerCount,
                                isAbility ? abilities[seat % abilities.size()] : QString()});
    }
    return story;
}

void AddPrizes(Results::Scoreboard& board) {
    board.Game.Kind = "public";
    board.Game.PublicState = "Settled";
    const QStringList titles{"قهرمان میز", "نایب‌قهرمان", "نفر سوم"};
    for (int place = 0; place < titles.size(); ++place) {
        Results::ScoreRow& row = board.Players[place];
        row.GrantState = "Granted";
        row.AwardRank = place + 1;
        row.Award = Results::ScoreAward{.Title = titles[place], .Diamonds = 150 / (place + 1)};
    }
}

} // namespace

QList<GameReport> PastGames(const Account& account) {
    QList<GameReport> games;
    for (int number = 1; number <= GameCount; ++number) {
        games.append(GameReport(MakeStory(account, number)));
        games.last().id = number;
        if (number == GameWithPrizes)
            AddPrizes(games.last().board);
    }
    return games;
}

} // namespace Dravelin::Local
