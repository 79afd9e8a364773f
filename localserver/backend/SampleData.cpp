/*
 * Computes the lists, players and pictures that the older service shows, without storing anything.
 * Values follow by arithmetic from an id, a page or an account's counters, so the same input gives
 * the same rows on each call; paging and collected awards depend on that. `Rival` is the base for
 * `Guest` and `Leaderboard`, while `NewestFirst` builds badges, games and past clans from a count.
 * Changing a formula or the order of a list therefore changes what players have already seen.
 */
#include "localserver/backend/SampleData.h"

#include "localserver/customization/ShopStock.h"

#include <QBuffer>
#include <QPainter>

#include <numbers>

namespace Dravelin::Local::SampleData {

namespace {

constexpr int MaxPastRows = 200;
constexpr int AvatarCount = 60;
// Pages 1 to 17 mix all avatars, 18 to 42 show men and 43 to 67 women, 25 pages each.
constexpr int FirstPageOfMen = 18;
constexpr int FirstPageOfWomen = 43;
constexpr int FirstRivalId = 900'000;
constexpr int RivalCount = 100;

// Wraps around at the end of the list. The index must not be negative, and the list must outlive
// the returned reference, which is why callers pass static lists.
const QString& Pick(const QStringList& choices, int index) {
    return choices[index % choices.size()];
}

// Evenings differ but repeat for the same day: day 5 is 9 January, and 5 * 37 % 180 = 5 minutes
// makes it 18:05. The hour stays between 18:00 and 20:59.
QDateTime DayOfPast(int day) {
    return QDateTime(QDate(2025, 1, 4), QTime(18, 0), Qt::UTC).addDays(day).addSecs(day * 37 % 180 * 60);
}

/// Rows with the ids `count` down to 1.
template <class Make>
auto NewestFirst(int count, Make make) {
    QList<decltype(make(1))> rows;
    // With more than `MaxPastRows` the count itself is cut, so 250 wins give ids 200 to 1, not 250
    // to 51. Zero gives an empty list.
    for (int id = std::min(count, MaxPastRows); id >= 1; --id)
        rows.append(make(id));
    return rows;
}

int GamesOf(const Account& account) {
    return account.profile.Win + account.profile.Loose;
}

} // namespace

QList<ServerModel> Servers(quint16 lobbyPort, int busyRooms) {
    const auto server = [&](int id, const QString& name, bool forAdults) {
        return ServerModel{.Id = id,
                           .ServerName = name,
                           .ServerAddress = "127.0.0.1",
                           .ServerPort = lobbyPort,
                           .RoomCount = 100,
                           .RoomBusy = busyRooms,
                           .VoipBitrate = 24'000,
                           .VoipFrameCount = 2,
                           .VoipGainProcess = true,
                           .VoipAutoGain = true,
                           .VoipBuferprecent = 50,
                           .VoipBuferLength = 9600,
                           .Enable = true,
                           .ServerForAult = forAdults,
                           .SortID = id - 1};
    };
    // The two differ in id, name, order and age group; port and load are shared because one lobby
    // stands behind both.
    return {server(1, "سرور البرز", true), server(2, "سرور نوجوانان", false)};
}

QList<CustomizeServer> ShopPage(int page) {
    if (page < 1 || page > AvatarPages)
        return {};
    const QList<CustomizeImage> pictures = CustomizationPictures();
    QList<CustomizeServer> rows;
    const auto add = [&](int place) {
        const auto& [group, item, key] = pictures[place];
        // An item without a price is still listed, at 0 and with its flag false.
        const std::optional<int> price = PriceOf(group, item);
        rows.append({price.value_or(0), group, place, price.has_value(), Account::IsMultiSelect(group), item});
    };
    // The avatars open the picture table, men at its even places and women at the odd ones.
    if (page < FirstPageOfMen) {
        // Each page goes on where the last one stopped and wraps at 60: page 1 holds places 0 to
        // 31, page 2 holds 32 to 59 and then 0 to 3.
        for (int cell = 0; cell < AvatarsOnPage; ++cell)
            add(((page - 1) * AvatarsOnPage + cell) % AvatarCount);
    } else {
        // Steps of two keep to one half of the avatars, and 30 cells show each of that half once.
        // Each page starts seven people further on: page 18 at place 0, page 19 at 14. The added 1
        // moves women to odd places, and since 60 is even the wrap keeps them there.
        for (int cell = 0; cell < AvatarCount / 2; ++cell)
            add((2 * ((page - FirstPageOfMen) * 7 + cell) + (page >= FirstPageOfWomen)) % AvatarCount);
    }
    // Everything after the avatars is repeated on each page. This relies on the picture table
    // having exactly its first 60 places filled with avatars.
    for (int place = AvatarCount; place < pictures.size(); ++place)
        add(place);
    return rows;
}

std::optional<Account> Rival(int id) {
    static const QStringList names{"سارا",  "کیان",  "نیلوفر", "بهرام", "مهسا",
                                   "پارسا", "ترانه", "سهراب",  "رویا",  "نیما"};
    static const QStringList families{"تهرانی", "شیرازی", "کرمانی", "تبریزی", "گیلانی", "یزدی",
                                      "کاشانی", "اهوازی", "سمنانی", "همدانی", "لرستانی"};
    if (id < FirstRivalId || id >= FirstRivalId + RivalCount)
        return std::nullopt;
    const int rival = id - FirstRivalId;
    Account account;
    LoginData& profile = account.profile;
    profile.ID = id;
    // Ten names against eleven families share no divisor, so the pair first repeats after 110
    // rivals and all hundred are distinct.
    profile.DisplayName = Pick(names, rival) + ' ' + Pick(families, rival);
    profile.Avatar = (rival * 7 + 3) % AvatarCount;
    // Falls steadily with the rival's number, from 30000 / 8 = 3750 for the first to 280 - 99 =
    // 181 for the last. The wins follow from it: 3750 / 28 = 133, with 88 losses.
    profile.Cup = 30'000 / (rival + 8) - rival;
    profile.Win = profile.Cup / 28;
    profile.Loose = profile.Win * 2 / 3;
    profile.WinDeraz = profile.Win / 3;
    profile.WinMostaghel = profile.Win / 10;
    // Takes the remainder, so the three kinds of win add up to `Win` despite rounding: 133 - 44 -
    // 13 = 76.
    profile.WinCity = profile.Win - profile.WinDeraz - profile.WinMostaghel;
    profile.PlayTime = 35 * GamesOf(account);
    profile.GodCount = rival % 9;
    profile.PlayTimeGod = (30 + rival * 7 % 25) * profile.GodCount;
    profile.RefralCount = rival % 5;
    profile.DisconnectCount = rival % 4;
    return account;
}

Account Guest(const RoomUser& member) {
    // The fixed seed ties a username to one rival, so a member's past does not change between
    // calls. The remainder stays below `RivalCount`, so `Rival` has a value here. The `ID` remains
    // the rival's, as a member has no account.
    Account account = *Rival(FirstRivalId + int(qHash(member.Username, 0) % RivalCount));
    account.profile.DisplayName = member.DisplayName;
    account.profile.Avatar = member.AvatarIndex;
    account.profile.AccType = member.AccType;
    return account;
}

QList<LeaderBoardModel> Leaderboard(const std::deque<Account>& accounts) {
    QList<LeaderBoardModel> rows;
    const auto add = [&](const LoginData& player) {
        rows.append({.Cup = player.Cup,
                     .DisplayName = player.DisplayName,
                     .Win = player.Win,
                     .Avatar = player.Avatar,
                     .UserID = player.ID});
    };
    for (int rival = 0; rival < RivalCount; ++rival)
        add(Rival(FirstRivalId + rival)->profile);
    for (const Account& account : accounts)
        add(account.profile);

    std::ranges::sort(rows, std::greater(), &LeaderBoardModel::Cup);
    // The hundred rivals are always there, so this can only cut rows, never add blank ones.
    // Sorting must come first, or the wrong players would be dropped.
    rows.resize(RivalCount);
    // Ranks are plain positions, so players with equal cups get different ones.
    for (int rank = 1; LeaderBoardModel & row : rows)
        row.Rank = rank++;
    return rows;
}

QList<AchivementModel> Achievements(const Account& account) {
    struct Ladder {
        const char* name;
        int progress;
        std::array<int, 3> goals;
    };
    const LoginData& profile = account.profile;
    const Ladder ladders[] = {
        {"%1 بازی", GamesOf(account), {10, 50, 200}},       {"%1 برد", profile.Win, {5, 40, 100}},
        {"%1 برد با شهر", profile.WinCity, {10, 30, 80}},   {"%1 برد با دراز", profile.WinDeraz, {5, 20, 60}},
        {"گرداندن %1 بازی", profile.GodCount, {3, 10, 50}},
    };

    QList<AchivementModel> achievements;
    for (const Ladder& ladder : ladders) {
        for (int award = 20; const int goal : ladder.goals) {
            // The id is the place in the whole list: three goals per ladder make the second goal
            // for wins number 5. Accounts store these ids in `collectedAwards`, so new goals
            // belong at the end; one put in earlier would shift the marks onto other awards.
            const int id = int(achievements.size()) + 1;
            achievements.append({id, QString(ladder.name).arg(goal), goal, award, true, ladder.progress,
                                 account.collectedAwards.contains(id)});
            // Each ladder starts again at 20, so its goals pay 20, 40 and 80.
            award *= 2;
        }
    }
    return achievements;
}

QList<UserAchivement> Badges(const Account& account) {
    static const QStringList titles{"ستارهٔ میز",  "کارآگاه تیزبین", "ناجی شهر",   "سخنران برتر",
                                    "شلیک طلایی", "آخرین بازمانده", "استاد فریب", "بازیکن خوش‌اخلاق"};
    // One badge per win, with title and picture number both taken from the id modulo 8.
    return NewestFirst(account.profile.Win, [&](int id) {
        return UserAchivement{id, account.profile.ID, Pick(titles, id), QString::number(id % titles.size())};
    });
}

QList<UserGameHistory> History(const Account& account) {
    static const QStringList rooms{"شب‌نشینی دوستان", "کافه نیمه‌شب",
                                   "میز حرفه‌ای‌ها", "دورهمی جمعه", "شهر خاموش"};
    return NewestFirst(GamesOf(account), [&](int id) {
        // A game really played replaces the made-up row with its id, so it shows only if that id
        // lies within the counted games and the row limit.
        const auto played = std::ranges::find(account.games, id, &UserGameHistory::Id);
        if (played != account.games.end())
            return *played;
        return UserGameHistory{.Id = id,
                               .Name = Pick(rooms, id),
                               .Senario = id % 8,
                               .DateStart = DayOfPast(id),
                               .DateEnd = DayOfPast(id).addSecs(40 * 60),
                               .TotalViewerCount = id * 5 % 23,
                               .WinnerID = id % 3 == 0 ? 1 : 0};
    });
}

const QStringList& ClanNames() {
    static const QStringList names{"شب‌گردان",     "سیمرغ",   "یاران شهر", "نقاب‌داران",
                                   "چراغ‌داران", "کوچهٔ آخر"};
    return names;
}

QList<ClanMembershipHistory> PastClans(const Account& account) {
    constexpr int clansInPast = 4;
    // One membership for every three games, and row n spans days 3n - 2 to 3n, so stays never
    // overlap. Seven games give two rows; the newer runs from day 4 to day 6 in clan 902.
    return NewestFirst(GamesOf(account) / 3, [&](int id) {
        const int clan = id % clansInPast;
        return ClanMembershipHistory{.id = id,
                                     .userId = account.profile.ID,
                                     .clanId = FirstClanId + clan,
                                     .clanName = ClanNames()[clan],
                                     .clanAvatar = QString::number(clan),
                                     .BG = QString::number(clan),
                                     .joinDate = DayOfPast(id * 3 - 2),
                                     .leaveDate = DayOfPast(id * 3),
                                     .gameCount = 3};
    });
}

// A table of friends under the moon. It has no text, since the servers run without fonts.
QByteArray BoardPicture() {
    const QColor night("#0F1322"), dusk("#283050"), moonlight("#F4F1EA"), lamp("#F2B84B");
    const QColor clothes[] = {"#5CD6B0", "#FF7A7A", "#B79CFF", "#6CC4FF"};
    QImage picture(900, 1100, QImage::Format_RGB32);
    QPainter painter(&picture);
    painter.setRenderHint(QPainter::Antialiasing);
    painter.setPen(Qt::NoPen);
    // Width and height are measured from the centre, so they are half the size of the drawn
    // ellipse.
    const auto disc = [&](const QBrush& fill, QPointF centre, double width, double height) {
        painter.setBrush(fill);
        painter.drawEllipse(centre, width, height);
    };

    QLinearGradient sky(0, 330, 0, picture.height());
    sky.setStops({{0, night}, {1, dusk}});
    // A new `QImage` holds undefined pixels, so the sky must cover all of it before anything else
    // is drawn.
    painter.fillRect(picture.rect(), sky);
    disc(lamp, {660, 200}, 100, 100);
    // A disc in the sky's colour cuts the moon to a crescent. It blends in because the gradient
    // begins at 330, below the disc's lower edge at 262.
    disc(night, {615, 170}, 92, 92);
    for (int star = 1; star <= 40; ++star)
        disc(moonlight, QPointF(star * star * 37 % 520 + 20, star * 131 % 430 + 20), 1.5 + star % 3, 1.5 + star % 3);

    const QPointF table(450, 830);
    constexpr int guests = 7;
    // Draws from the far middle seat outwards to the near ends, so nearer guests overlap those
    // behind them.
    for (const int guest : {3, 2, 4, 1, 5, 0, 6}) {
        const double angle = std::numbers::pi * (guest + 0.5) / guests;
        const QPointF seat = table - QPointF(350 * std::cos(angle), 130 * std::sin(angle) + 20);
        disc(clothes[guest % std::size(clothes)], seat, 56, 74);
        disc(moonlight, seat - QPointF(0, 108), 38, 40);
    }
    // The table comes after the guests to hide their lower halves; the darker disc 26 lower shows
    // as its edge.
    disc(QColor("#5B3F2C"), table + QPointF(0, 26), 390, 140);
    disc(QColor("#86603F"), table, 390, 140);
    QRadialGradient glow(table, 130);
    glow.setStops({{0, lamp}, {1, QColor(lamp.red(), lamp.green(), lamp.blue(), 0)}});
    disc(glow, table, 130, 130);
    painter.fillRect(QRectF(table - QPointF(12, 60), QSizeF(24, 70)), moonlight);
    disc(lamp, table - QPointF(0, 82), 11, 20);
    // Painting must be finished before the picture is read for saving.
    painter.end();

    QBuffer png;
    picture.save(&png, "PNG");
    return png.data();
}

} // namespace Dravelin::Local::SampleData
