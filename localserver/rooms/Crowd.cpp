/*
 * One timer per room drives its simulated members. Each tick makes at most one move: start the
 * game, seat somebody, send somebody away, or have somebody talk or react. After it the timer is
 * set again, until a tick finds a game in the room and the chain ends. The draws come from a
 * generator seeded with the room's id.
 */
#include "localserver/rooms/Crowd.h"

#include "localserver/rooms/Room.h"

namespace Dravelin::Local {
namespace {

/// Women and men by turns.
constexpr std::array Names = {
    "سارا",  "کاوه",  "نیلوفر",  "بهرام", "مهسا", "رستم",  "شیرین", "داریوش", "ترانه", "سهراب", "پریسا", "کیان",
    "یاسمن", "فرهاد", "آناهیتا", "بابک",  "رویا", "سیاوش", "گلنار", "نیما",   "لیلا",  "پویا",  "مینا",  "آرمان",
};

constexpr std::array Lines = {
    "سلام به همه!",
    "کی شروع می‌کنیم؟",
    "من آماده‌ام.",
    "امشب شهر می‌برد.",
    "دست قبل خیلی نزدیک بود!",
    "لطفاً نوبت را رعایت کنید.",
    "یک نفر دیگر بیاید شروع کنیم.",
    "من که همیشه شهروندم 🙂",
    "چای ریختم، برگشتم.",
    "موفق باشید!",
};

constexpr int SeatsLeftForPeople = 2;
constexpr int AvatarCount = 60;
constexpr int EmojiCount = 8;

} // namespace

RoomUser SimulatedMember(int number) {
    // Everything follows from the number by remainders. Number 7 gets the name at index 7, avatar
    // (49 + 3) % 60 = 52, frame 3 and, as 7 % 5 is 2, the group.
    RoomUser user{.Username = QString("guest #%1").arg(number),
                  .DisplayName = Names[number % Names.size()],
                  .AccType = number % 9 == 4 ? 1 : 0,
                  .AvatarIndex = (number * 7 + 3) % AvatarCount,
                  .AvatarFrameIndex = number % 4};
    if (number % 5 == 2) {
        user.GroupName = "سیمرغ";
        user.GroupColor = R"({"r":0.36,"g":0.84,"b":0.69,"a":1})";
    }
    return user;
}

// Goes by the name's place in Names, even for women and odd for men, so the table must keep its
// alternation.
bool IsWoman(const RoomUser& simulated) {
    return (std::ranges::find(Names, simulated.DisplayName) - Names.begin()) % 2 == 0;
}

Crowd::Crowd(Room& room) : m_room(room), m_random(quint32(room.Record().id)) {
    Wait();
}

void Crowd::Wait() {
    // A tick comes after 1 to 3 seconds, or 0.3 to 0.9 in a matchmaker room.
    const double pace = m_room.Record().gameType == GameType::MatchMaker ? 0.3 : 1;
    m_next.Start(pace * (1 + 2 * m_random.generateDouble()), [this] {
        if (m_room.Game())
            return;
        Act();
        Wait();
    });
}

void Crowd::Act() {
    // A copy of the users, so `someone` stays valid below even when Unseat takes that member out
    // of the room.
    QList<RoomUser> simulated;
    bool hasPerson = false;
    for (const Room::Member& member : m_room.Members()) {
        if (member.IsSimulated())
            simulated.append(member.user);
        hasPerson = hasPerson || member.peer;
    }

    const bool isEager = hasPerson && !m_room.HasOwner();
    // With five free seats an eager crowd wants all five, any other crowd three.
    const int wanted = m_room.FreeSeatCount() - (isEager ? 0 : SeatsLeftForPeople);
    if (isEager && wanted <= 0 && Chance(0.5) && m_room.StartGame())
        return;
    if (wanted > 0 && !m_room.IsSet(MessageType::LockJoin) && Chance(hasPerson ? 0.7 : 0.15)) {
        m_room.SeatSimulated();
    } else if (!simulated.isEmpty()) {
        const RoomUser& someone = simulated[m_random.bounded(int(simulated.size()))];
        // Nobody leaves an eager room, or its table might never fill.
        if (!isEager && Chance(0.12))
            m_room.Unseat(someone.Username);
        else
            Talk(someone.IdInRoom);
    }
}

// Likes, raised hands and emojis get one draw in six each, chat lines the other three. Where a
// lock or a lost right to write forbids it, the tick passes silently.
void Crowd::Talk(int seat) {
    switch (m_random.bounded(6)) {
    case 0: return m_room.PassOn(Message::CreateMessageLike(seat));
    case 1: return m_room.PassOn(Message::CreateMessageHandUp(seat));
    case 2:
        if (!m_room.IsSet(MessageType::LockEmoji))
            m_room.PassOn(Message::CreateMessageEmoji(seat, m_random.bounded(EmojiCount)));
        return;
    default:
        if (!m_room.IsSet(MessageType::LockChat) && m_room.MemberAt(seat)->mayWrite)
            m_room.PassOnLine(seat, Lines[m_random.bounded(int(Lines.size()))]);
    }
}

} // namespace Dravelin::Local
