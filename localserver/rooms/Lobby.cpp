/*
 * Answers the requests of signed-in lobby clients: the room list, making and removing rooms, and
 * looking up users. A new room passes the checks on its name and the room limit, then those on
 * scenario and price, and only then are gems taken and the room opened through GameServers. That
 * in turn sends the new list to the clients, before the creator gets the answer to the request.
 */
#include "localserver/rooms/Lobby.h"

#include "localserver/rooms/GameServers.h"
#include "localserver/rooms/Room.h"

namespace Dravelin::Local {
namespace {

/// The places of the create message's fields.
enum CreateField {
    Name,
    Creator,
    Scenario,
    IsPublic,
    Password,
    CreatorName,
    Kind,
    Background,
    Chair,
    Narrator,
    // Eight places, 10 to 17, belong to the clocks, which puts MinViewerAccess at 18.
    FirstClock,
    MinViewerAccess = FirstClock + 8,
    HideMessages,
    RandomSeats,
    NameId,
    IsClan
};

// Chairs 1 to 74 cost gems; 0 and those from 75 on are free.
constexpr int FirstFreeChair = 75;
constexpr int Approved = 1;

// Reads the clocks in the order in which TalkTime::Fields visits them, which must match the
// message. A field of 2.5 becomes 2500 milliseconds; one that is unreadable or outside 1 to 3600
// seconds leaves the default, and the next field is still read from its own place.
TalkTime ClocksOf(const RoomMessage& request) {
    TalkTime clocks;
    int next = FirstClock;
    TalkTime::Fields(clocks, [&](std::string_view, int& milliseconds) {
        if (const double seconds = request.fields[next++].toDouble(); seconds >= 1 && seconds <= 3600)
            milliseconds = qRound(seconds * 1000);
    });
    return clocks;
}

} // namespace

void Lobby::BroadcastRooms() {
    if (!Peers().isEmpty())
        Broadcast(RoomList());
}

// MessageServer passes requests on only after the sign-in, so the account is set here.
void Lobby::OnRequest(Peer& peer, const RoomMessage& request) {
    switch (request.type) {
        using enum MessageType;
    case GetRoomList: return peer.Send(Lobby::RoomList());
    case CreateRoom: return peer.Send(Create(*peer.account, request));
    case roomRemoved: return peer.Send(Message::Create(Remove(*peer.account, request.Text(0))));
    case SearchUser: return peer.Send(Search(request.Text(0), request.Text(1)));
    case userDisconectFromServer: return peer.Close();
    default: return;
    }
}

QString Lobby::RoomList() const {
    QStringList records;
    for (const Room* room : m_servers.Rooms()) {
        if (room->IsListed())
            records.append(room->Record().ToText());
    }
    return Message::Create(MessageType::RoomList, records);
}

Lobby::CreateResult Lobby::MayOpen(const Account& creator, int nameId) const {
    const auto name = std::ranges::find(creator.roomNames, nameId, &RoomName::id);
    if (name == creator.roomNames.end() || name->state != Approved)
        return NameNotApproved;
    if (std::ranges::any_of(m_servers.Rooms(),
                            [&](Room* room) { return room->IsListed() && room->Record().name == name->name; }))
        return NameInUse;
    // The limit counts unlisted rooms too, unlike the check of the name above.
    return m_servers.Rooms().size() >= GameServers::MostRooms ? TooManyRooms : Created;
}

int Lobby::PriceOfDesign(const RoomDefenation& room) const {
    const BaseInfo& prices = m_servers.Prices();
    const bool isPaidChair = room.ChairIndex > 0 && room.ChairIndex < FirstFreeChair;
    return (room.RoomLocationIndex != 0 ? prices.GemRoom : 0) + (isPaidChair ? prices.GemChair : 0);
}

Room& Lobby::Open(const RoomPlan& plan) {
    Room& room = m_servers.OpenRoom(plan);
    if (m_servers.IsSimulating())
        room.InviteCrowd();
    return room;
}

QString Lobby::Create(Account& creator, const RoomMessage& request) {
    const auto answer = [](CreateResult result, int gems = 0) {
        return Message::Create(MessageType::CreateRoomResault, int(result), gems);
    };
    if (const CreateResult result = MayOpen(creator, request.Integer(NameId)); result != Created)
        return answer(result);
    // MayOpen has found this entry already, so the search can't come back empty.
    const auto name = std::ranges::find(creator.roomNames, request.Integer(NameId), &RoomName::id);

    RoomPlan plan{.password = request.Flag(IsPublic) ? QString() : request.Text(Password), .clocks = ClocksOf(request)};
    // Creators can't ask for more than their own access: a wish for 2 from an account with 1 gives
    // 1.
    plan.minViewerAccess = std::min(request.Integer(MinViewerAccess), creator.profile.AccType);
    plan.randomSeats = request.Flag(RandomSeats);
    plan.hidesMessages = request.Flag(HideMessages);
    // The names, score and game count come from the account. What the client sent as room name and
    // creator is not used.
    plan.record = {.name = name->name,
                   .CreatorUsername = creator.profile.Username,
                   .SenarioIndex = request.Integer(Scenario),
                   .CreatorDisplayname = creator.profile.DisplayName,
                   .RoomLocationIndex = request.Integer(Background),
                   .ChairIndex = request.Integer(Chair),
                   .score = name->score,
                   .totalGame = name->totalGame,
                   .raviindex = request.Integer(Narrator)};
    const int price = m_servers.Prices().GemCreateRoom + PriceOfDesign(plan.record);
    // Both refusals come before anything is charged. A balance equal to the price is enough.
    if (!m_servers.scenarios.contains(plan.record.SenarioIndex) || creator.profile.Gem < price)
        return answer(NotPossible);

    creator.profile.Gem -= price;
    m_servers.Accounts().Save();
    Open(plan);
    return answer(Created, price);
}

MessageType Lobby::Remove(const Account& asker, const QString& identity) {
    Room* room = m_servers.FindRoom(QUuid::fromString(identity));
    if (!room)
        return MessageType::Failed;
    if (!room->IsOwnedBy(asker))
        return MessageType::AccessBlocked;
    m_servers.RemoveRoom(*room);
    return MessageType::Done;
}

// Looks up crosswise: a username gives the display name, and a display name gives the username.
// Both places are filled in each answer, with a text for "not found" where there is no match.
QString Lobby::Search(const QString& username, const QString& displayName) const {
    const QString nobody = "پیدا نشد";
    const Account* byUsername = m_servers.Accounts().ByUsername(username);
    const Account* byDisplayName = m_servers.Accounts().ByDisplayName(displayName);
    return Message::Create(MessageType::SearchUser, byUsername ? byUsername->profile.DisplayName : nobody,
                           byDisplayName ? byDisplayName->profile.Username : nobody);
}

} // namespace Dravelin::Local
