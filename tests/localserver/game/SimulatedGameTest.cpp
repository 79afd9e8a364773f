#include "localserver/game/SimulatedGame.h"
#include "localserver/game/NightDeeds.h"
#include "localserver/rooms/GameServers.h"
#include "localserver/rooms/Room.h"
#include "localserver/voice/SimulatedSpeakers.h"
#include "protocol/interaction/InteractionCodec.h"
#include "protocol/management/RoomManagement.h"
#include "tests/support/guest/Guest.h"
#include "tests/support/local/LocalServersTest.h"

#include <QRegularExpression>

namespace Dravelin::Local {
namespace {

using testing::Contains;
using testing::ElementsAre;
using testing::Field;
using testing::IsEmpty;
using testing::IsSupersetOf;

constexpr int Detective = 2;
constexpr int Doctor = 4;
constexpr int Boss = 8;

QString FieldOf(const QString& message, int index = 0) {
    return message.section('`', index + 1, index + 1);
}

class SimulatedTable : public LocalServersTest {
public:
    void Open(int scenario, int seats = 0, const QString& owner = {}) {
        RoomPlan plan{.record = {.name = "میز", .MaxUser = seats, .SenarioIndex = scenario}};
        plan.record.CreatorUsername = owner;
        room = &Games().OpenRoom(plan);
    }

    /// People take the seats from 0 up, in the order in which they first come.
    std::unique_ptr<Guest> Enter(const QString& username, const QString& request = "jtr^%1^^{}",
                                 const QString& hello = {}) {
        AccountStore& accounts = servers->Accounts();
        Account* account = accounts.ByUsername(username);
        const QString token = accounts.IssueToken(account ? *account : accounts.Create(username, "secret", username));
        auto guest = std::make_unique<Guest>(*this, room->Port());
        if (!hello.isEmpty())
            guest->Say(hello);
        guest->Say(QString("ath^%1^%2^device^100").arg(username, token));
        guest->Hear("gau^");
        guest->Say(request.arg(room->Record().id));
        guest->Hear("gau^");
        return guest;
    }
    std::unique_ptr<Guest> Watch() { return Enter("viewer", "jav^%1^"); }

    QPointer<Room> room;
    /// Of the last management state that was read.
    qint64 revision = 0;
};

TEST_F(SimulatedTable, EveryScenarioIsPlayedToAFairEndAtAnyTable) {
    for (int scenario = GameMode::Takavar; scenario <= GameMode::Masson; ++scenario) {
        for (const int seats : {0, 5, 16}) {
            SCOPED_TRACE(QString("scenario %1, %2 seats").arg(scenario).arg(seats).toStdString());
            servers->Get<Local::SimulatedGames>().seed = scenario * 100 + seats;
            Open(scenario, seats);
            while (room->FreeSeatCount() > 0)
                room->SeatSimulated();
            const auto viewer = Watch();
            QObject::connect(room, &Room::said, [](int, const QString& words) {
                EXPECT_TRUE(SimulatedSpeakers::CanSay(words)) << words.toStdString();
            });
            ASSERT_TRUE(room->StartGame([this](Room& table) {
                return SimulatedGame::Make(table, servers->Get<Local::SimulatedGames>());
            })) << "8 is the newer game of that number unless told otherwise";
            const QStringList heard = viewer->HearLater("gfn^");

            const auto awards = ParseRecord<QList<Award>>(FieldOf(heard.filter("gcm^awd").value(0))).value();
            ASSERT_EQ(awards.size(), room->PlayerSeats().size());
            const auto hasLivingDeraz = std::ranges::any_of(awards, [&](const Award& award) {
                const auto lastNews = [&](const char* code) {
                    return heard.lastIndexOf(QString("gcm^%1`%2").arg(code).arg(award.roomIdNumber));
                };
                return award.FanDeraz && lastNews("die") <= lastNews("clp");
            });
            const int winner = FieldOf(heard.filter("gcm^win").value(0)).toInt();
            EXPECT_TRUE(winner > 1 || hasLivingDeraz == (winner == 1)) << winner;
            EXPECT_THAT(heard.filter(QRegularExpression("^(uri|gcm\\^(tac|txp|lba|sbv))")), IsEmpty())
                << "a secret got out";
            bool isTeamAwake = false;
            for (qsizetype index = 0; index < heard.size(); ++index) {
                const QString& message = heard[index];
                if (message.startsWith("gcm^stt"))
                    isTeamAwake = message == "gcm^stt`3";
                EXPECT_FALSE(isTeamAwake && message.startsWith("mc")) << "it tells who is awake";
                if (message.startsWith("gcm^clp"))
                    EXPECT_EQ(heard.value(index + 1), "gcm^era`True") << "the revived may react again";
                if (message == "gcm^stt`6")
                    EXPECT_EQ(heard.mid(index + 2, 2).filter("mca^").size(), 2) << "on the last day everybody speaks";
            }
        }
    }
}

TEST_F(SimulatedTable, TwoPeoplePlayAgainstEachOther) {
    servers->Get<Local::SimulatedGames>().roles = {{"boss", Boss}, {"sleuth", Detective}};
    Open(GameMode::Takavar, 4);
    const auto boss = Enter("boss");
    const auto sleuth = Enter("sleuth");
    ASSERT_TRUE(room->StartGame());
    EXPECT_EQ(boss->HearLater("uri^").last(), "uri^8");

    boss->HearLater("gcm^dcl`2");
    boss->Say("gcm^hte`1");
    boss->Say("gcm^skp`0");
    const double skipped = Time::Real();
    EXPECT_THAT(sleuth->HearLater("mca^1"), IsSupersetOf({"gcm^hte`1", "mcd^0", "gcm^sel`1"}));
    EXPECT_LT(Time::Real() - skipped, 2);

    boss->HearLater("gcm^tac");
    for (const char* refused : {"fre`0", "fre`99", "fre", "qry`1", "sdp`1", "vot`x"})
        boss->Say(QString("gcm^") + refused);
    sleuth->Say("gcm^fre`0");
    boss->Say("gcm^fre`2");
    boss->Say("gcm^fre`3");
    EXPECT_THAT(sleuth->HearLater("gcm^tac").filter(QRegularExpression("srl|lba")), IsEmpty());
    sleuth->Say("gcm^qry`0");
    EXPECT_EQ(FieldOf(sleuth->Hear("gcm^txp").last(), 1), "boss از گروه دراز است!");

    const int gems = servers->Accounts().ByUsername("boss")->profile.Gem;
    const QStringList rest = boss->HearLater("gfn^");
    const auto works = ParseRecord<QMap<QString, QList<WorkDetail>>>(FieldOf(rest.filter("gcm^wks").value(0))).value();
    EXPECT_THAT(works["0"], ElementsAre(Field(&WorkDetail::targetId, 2)));
    EXPECT_THAT(works["1"], ElementsAre(Field(&WorkDetail::Succeed, true)));
    const auto awards = ParseRecord<QList<Award>>(FieldOf(rest.filter("gcm^awd").value(0))).value();
    const LoginData& profile = servers->Accounts().ByUsername("boss")->profile;
    EXPECT_EQ(profile.Gem, gems + awards[0].countGem);
    EXPECT_EQ(profile.WinDeraz + profile.LooseDeraz, 1);
}

TEST_F(SimulatedTable, WhoeverComesBackIsOfferedOnlyWhatIsStillOpen) {
    constexpr int nato = 6;
    servers->Get<Local::SimulatedGames>().roles = {{"nato", nato}};
    Open(GameMode::Takavar);
    auto player = Enter("nato");
    ASSERT_TRUE(room->StartGame());
    const auto offered = [&] {
        return ParseRecord<QList<ActionList>>(FieldOf(player->HearLater("gcm^tac").last())).value();
    };
    const QList<ActionList> offer = offered();
    ASSERT_EQ(offer.size(), 2);

    int victim = 0;
    while (std::ranges::count(offer[0].limits, QString::number(victim), &ActionLimit::limit))
        ++victim;
    player->Say(QString("gcm^fre`%1").arg(victim));
    player->Hear("gcm^lba");
    player->HangUp();
    player = Enter("nato");
    EXPECT_EQ(player->Hear("gcm^csp").last(), "gcm^csp`2`1`2`-1`[]`[]`2");
    EXPECT_THAT(offered(), ElementsAre(Field(&ActionList::action, MessageGameType::Natoii)));
    EXPECT_EQ(player->Hear("mc").last(), "mca^0") << "the team may talk";
}

TEST_F(SimulatedTable, AModeratorSkipsPausesKillsAndRevives) {
    Open(GameMode::Takavar, 8, "host");
    const auto host = Enter("host");
    host->Say("sag^host^{}");
    host->Hear("sgr^1");
    const auto player = Enter("player");
    ASSERT_TRUE(room->StartGame());

    host->HearLater("gcm^sel`0");
    host->Say("gcm^skp`16");
    const double skipped = Time::Real();
    host->HearLater("gcm^sel`1");
    EXPECT_LT(Time::Real() - skipped, 2);

    host->Hear("gcm^txa");
    host->Say("gcm^pau");
    host->Hear("gcm^txa`گرداننده");
    Advance(30, 0.25);
    host->Say("gcm^sdp`99");
    host->Say("gcm^sdp`2");
    host->Say("gcm^sdp`3");
    host->Say("gcm^slp`3");
    EXPECT_THAT(host->Hear("gcm^slp").filter("gcm"), ElementsAre("gcm^die`2", "gcm^die`3", "gcm^slp`3"))
        << "the game stands still";

    host->Say("gcm^rsm");
    EXPECT_EQ(host->HearLater("gcm^sel").last(), "gcm^sel`3") << "the dead lose their turn, the revived keep it";
}

TEST_F(SimulatedTable, OfThoseWhoWatchOnlyAnAdministratorKillsAndRevives) {
    Open(GameMode::Takavar, 8);
    const auto player = Enter("player");
    ASSERT_TRUE(room->StartGame());
    player->HearLater("gcm^sel`0");
    const auto viewer = Watch();
    const auto administrator = Enter(servers->Accounts().Administrator().profile.Username, "jav^%1^");
    viewer->Say("gcm^sdp`4");
    administrator->Say("gcm^sdp`2");
    administrator->Say("gcm^slp`2");
    EXPECT_THAT(player->Hear("gcm^slp").filter(QRegularExpression("gcm.(die|slp)")),
                ElementsAre("gcm^die`2", "gcm^slp`2"));
}

TEST_F(SimulatedTable, OfThosePlayingOnlyAnAdministratorKillsAndRevives) {
    Open(GameMode::Takavar, 8);
    const auto player = Enter("player");
    const auto administrator = Enter(servers->Accounts().Administrator().profile.Username);
    ASSERT_TRUE(room->StartGame());
    player->HearLater("gcm^sel`0");
    player->Say("gcm^sdp`4");
    administrator->Say("gcm^sdp`2");
    administrator->Say("gcm^slp`2");
    EXPECT_THAT(player->Hear("gcm^slp").filter(QRegularExpression("gcm.(die|slp)")),
                ElementsAre("gcm^die`2", "gcm^slp`2"));
}

TEST_F(SimulatedTable, ObeysThoseWhoManageTheRoom) {
    using namespace RoomManagement;
    Open(GameMode::Takavar, 8, "host");
    const auto host = Enter("host", "jtr^%1^^{}", "rmcap^1");
    host->Say("sag^host^{}");
    host->Hear("sgr^1");
    const auto player = Enter("player", "jtr^%1^^{}", "rmcap^1");
    ASSERT_TRUE(room->StartGame());

    RoomManagementGameState game;
    const auto read = [&](const QString& message) {
        const auto state = NewScenariosClient::InteractionCodec::Decode<RoomManagementState>(message.section('^', 1),
                                                                                             MaximumStateBytes);
        revision = state.Revision;
        game = state.Game.value_or(RoomManagementGameState());
    };
    const auto follow = [&](Guest& guest, const std::function<bool()>& isMet) {
        do {
            read(guest.HearLater("rmstate^").last());
        } while (!isMet());
    };
    const auto command = [&](const QString& action, std::optional<int> seat = {}, qint64 age = 0) {
        const RoomManagementRequest request{.RequestId = QUuid::createUuid(),
                                            .RoomId = room->Record().roomIdentity,
                                            .ExpectedRevision = revision,
                                            .Action = action,
                                            .TargetSeat = seat,
                                            .GameId = game.GameId,
                                            .WindowId = game.WindowId,
                                            .ExpectedGameRevision = game.Revision - age};
        host->Say("rmcmd^" + NewScenariosClient::InteractionCodec::Encode(request, MaximumCommandBytes));
        const auto receipt = NewScenariosClient::InteractionCodec::Decode<RoomManagementReceipt>(
            host->Hear("rmack^").last().section('^', 1), MaximumCommandBytes);
        if (receipt.Accepted)
            read(host->Hear("rmstate^").last());
        return receipt.Code;
    };

    host->HearLater("gcm^sel`0");
    follow(*host, [&] { return game.Phase == "Day" && game.TotalMs > 0; });
    const int total = game.TotalMs;
    EXPECT_EQ(command("game.time.add"), "");
    EXPECT_GT(game.TotalMs, total);
    EXPECT_EQ(command("game.vote.add-day", 0, 1), "StaleWindow");
    EXPECT_EQ(command("game.vote.add-day", 9), "InvalidTarget");
    EXPECT_EQ(command("game.vote.add-day", 0), "");
    EXPECT_EQ(command("game.kill-night.add", 5), "");
    ASSERT_EQ(game.Limits.size(), 2);
    EXPECT_EQ(game.Limits[0].VoteDays, 1);
    follow(*player, [&] { return game.SelfVotesBlocked; });
    EXPECT_THAT(game.AllowedActions, IsEmpty()) << "a player manages nothing";
    EXPECT_THAT(game.Limits, IsEmpty()) << "nor learns who is limited";

    follow(*host, [&] { return true; });
    const double skipped = Time::Real();
    EXPECT_EQ(command("game.phase.next"), "");
    host->HearLater("gcm^stt`2");
    EXPECT_LT(Time::Real() - skipped, 2) << "nobody else speaks today";
    EXPECT_THAT(host->HearLater("gcm^sel"), Contains("gcm^die`5")) << "at the night's end";
    follow(*player, [&] { return game.Day == 2; });
    EXPECT_FALSE(game.SelfVotesBlocked) << "the limit was for one day";
}

TEST_F(SimulatedTable, GoesOnWithoutAModeratorWhoPausedAndLeft) {
    Open(GameMode::Takavar, 8, "host");
    const auto host = Enter("host");
    host->Say("sag^host^{}");
    host->Hear("sgr^1");
    const auto viewer = Watch();
    ASSERT_TRUE(room->StartGame());
    host->HearLater("gst^");
    host->Say("gcm^pau");
    viewer->Hear("gcm^txa`گرداننده");
    host->HangUp();
    viewer->Hear("dcn^host");
    EXPECT_EQ(viewer->HearLater("gcm^sel").last(), "gcm^sel`0");
}

TEST_F(SimulatedTable, APlayerWhoIsBannedIsOutOfTheGameAndStaysOut) {
    servers->Get<Local::SimulatedGames>().roles = {{"cheat", Boss}};
    Open(GameMode::Takavar, 4);
    servers->Accounts().Create("viewer", "secret", "viewer").profile.AccType = 3;
    const auto cheat = Enter("cheat");
    const auto staff = Watch();
    ASSERT_TRUE(room->StartGame());
    cheat->HearLater("gst^");

    cheat->Say("blp^cheat^12^False^why");
    cheat->Hear("acb^");
    staff->Say("blp^cheat^12^False^why");
    cheat->Hear("ybl^12^why");
    EXPECT_THAT(staff->Hear("sru^cheat^0"), Contains("gcm^die`0"));
    EXPECT_EQ(staff->HearLater("gcm^win").last(), "gcm^win`0") << "the only deraz is gone";
    Account& account = *servers->Accounts().ByUsername("cheat");
    EXPECT_EQ(Games().Admit("cheat", servers->Accounts().IssueToken(account)), nullptr);
}

TEST_F(SimulatedTable, ATieIsBrokenByTheAnswerOfWhoeverIsAsked) {
    constexpr int seats = 4;
    Open(GameMode::Takavar, seats);
    std::vector<std::unique_ptr<Guest>> players;
    for (int seat = 0; seat < seats; ++seat)
        players.push_back(Enter(QString("player%1").arg(seat)));
    const auto viewer = Watch();
    ASSERT_TRUE(room->StartGame());

    const auto everybodyVotes = [&] {
        const QString accused = FieldOf(viewer->HearLater("gcm^vcn").last());
        for (const auto& player : players)
            player->Say(QString("gcm^vot`%1`True").arg(accused));
        viewer->Hear(QString("gcm^vcn`%1`%2").arg(accused).arg(seats - 1));
        return accused.toInt();
    };
    const QList<int> tied{everybodyVotes(), everybodyVotes()};
    viewer->HearLater("gcm^swc`False");
    everybodyVotes();
    everybodyVotes();

    int arbiter = 0;
    while (tied.contains(arbiter))
        ++arbiter;
    const QString question = players[arbiter]->HearLater("gcm^vnc").last();
    // Without an answer the first of the two would leave.
    const QString spared = FieldOf(question, 0);
    const QString chosen = FieldOf(question, 1);
    EXPECT_THAT(tied, testing::UnorderedElementsAre(spared.toInt(), chosen.toInt()));
    players[chosen.toInt()]->Say("gcm^voi`" + spared);
    Advance(1, 0.25);
    players[arbiter]->Say("gcm^voi`" + chosen);
    EXPECT_EQ(FieldOf(viewer->HearLater("gcm^die").last()), chosen);
}

TEST(NightDeeds, AreSettledTogether) {
    using enum RoleBook::Effect;
    enum Who { Shooter, Victim, Helper, Mate };
    struct Step {
        Who actor;
        RoleBook::Effect effect;
        Who target;
        int guess = -1;
    };
    const struct {
        const char* name;
        QList<Step> steps;
        QList<int> killed;
    } cases[] = {
        {"a shot", {{Shooter, Shoot, Victim}}, {Victim}},
        {"a rescue", {{Shooter, Shoot, Victim}, {Helper, Rescue, Victim}}, {}},
        {"a blocked rescue", {{Shooter, Shoot, Victim}, {Helper, Rescue, Victim}, {Mate, Block, Helper}}, {Victim}},
        {"a careful shot that hits", {{Helper, ShootWithCare, Mate}}, {Mate}},
        {"a careful shot at a citizen", {{Helper, ShootWithCare, Victim}}, {Helper}},
        {"a right guess and a wrong one", {{Mate, Guess, Helper, Doctor}, {Shooter, Guess, Victim, Doctor}}, {Helper}},
        {"two deaths of one player", {{Mate, Guess, Helper, Doctor}, {Shooter, Shoot, Helper}}, {Helper}},
    };
    for (const auto& [name, steps, killed] : cases) {
        Cast cast(0);
        for (int seat = 0; const int role : {Boss, 0, Doctor, 6})
            cast.Add(GameMode::Takavar, {.seat = seat++, .role = role});
        NightDeeds deeds;
        for (const Step& step : steps)
            deeds.Add({cast.At(step.actor), {MessageGameType::Unknown, step.effect}, cast.At(step.target), step.guess});
        QList<int> seats;
        for (const Player* player : deeds.Settle().killed)
            seats.append(player->seat);
        EXPECT_EQ(seats, killed) << name;
    }
}

} // namespace
} // namespace Dravelin::Local
