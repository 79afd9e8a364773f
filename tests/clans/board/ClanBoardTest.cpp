#include "api/ApiClient.h"
#include "api/UserTransport.h"
#include "clans/board/ClanChatDarkMessage.h"
#include "clans/board/PanelConversationBinder.h"
#include "clans/members/PanelClanMemberBinder.h"
#include "clans/members/PaneljoinrequestBinder.h"
#include "clans/pages/ConnectedClanPage.h"
#include "core/Setting.h"
#include "localserver/clans/ClanHall.h"
#include "protocol/clans/ClanChatSettings.h"
#include "settings/GameState.h"
#include "shell/pages/Page.h"
#include "tests/support/guest/Guest.h"
#include "tests/support/walk/RoomsClient.h"
#include "ui/text/InteractionText.h"

#include <QTcpServer>

namespace Dravelin::Clans {
namespace {

using Local::ClanEntry;
using Local::ClanHall;
using Local::Fault;

/// The client on the page of the ready account's own clan.
class OwnClanPage : public RoomsClient {
public:
    OwnClanPage() {
        LaunchToMainPage();
        Https().KeepRequests();
        Tap("clans");
        Expect("the clans", [] { return ClansManager::instance->Clans()->rowCount() > 0; });
        ClansManager::instance->ShowClan(ClanHall::ReadyClanId);
        Expect("the clan", [] { return ClansManager::instance->LastShowedClan.has_value(); });
    }

    ClanEntry& Entry() { return *servers->Get<ClanHall>().Find(ClanHall::ReadyClanId); }
    Local::FrameServer& Chat() { return servers->Get<ClanHall>().ChatServer(); }
    PanelConversationBinder& Board() { return *Find<PanelConversationBinder>(); }
    qsizetype Sent(const QString& call) { return Https().Requests("services/" + call).size(); }
};

/// The members as the older calls list and change them, without the newer window.
class ClanMembers : public OwnClanPage {
public:
    ClanMembers() {
        ClansManager::instance->ConnectedClan = nullptr;
        Members().ConnectedNextPage = Members().ConnectedMembershipChanged = {};
        Members().Properties->ConnectedClan = nullptr;
        ClansManager::instance->ShowClan(ClanHall::ReadyClanId);
        Expect("the clan", [] { return !ClansManager::instance->isDuringLoad; });
    }

    PanelClanMemberBinder& Members() { return *Find<PanelClanMemberBinder>(); }
    void LoadAll() {
        while (Members().HasMore()) {
            Members().LoadMoreAchivement();
            Expect("the page", [&] { return !Members().loading; });
        }
    }
    /// What can be done with the first member of that rank.
    tblClansMembers OpenFirst(int rank) {
        const auto row = std::ranges::find(Members().Data(), rank, &tblClansMembers::userType);
        Members().Open(row->Id);
        return *row;
    }
};

TEST_F(ClanMembers, AreListedPageByPage) {
    Members().LoadMoreAchivement();
    Members().LoadMoreAchivement();
    Expect("the page", [&] { return !Members().loading; });
    EXPECT_EQ(Sent("GetClanMembers"), 1);
    LoadAll();
    EXPECT_EQ(Members().Data().size(), Entry().Rows(true).size());
}

TEST_F(ClanMembers, GetAnotherRankOrGo) {
    const tblClansMembers member = OpenFirst(ClanEntry::Ordinary);
    Tap("وی آی پی");
    ExpectText("انجام شد!");
    EXPECT_EQ(Entry().RankOf(member.userID), ClanEntry::Special);
    EXPECT_EQ(OpenFirst(ClanEntry::Special).Id, member.Id);
    Tap("removeMember");
    Click("no");
    EXPECT_TRUE(Entry().HasMember(member.userID));
    Tap("removeMember");
    EXPECT_TRUE(Shows(InteractionText::Quoted(member.DisplayName)));
    Look("clan-remove-member");
    Click("yes");
    ExpectText("درخواست انجام شد!");
    EXPECT_FALSE(Entry().HasMember(member.userID));
    EXPECT_NE(Members().Data().first().Id, member.Id);
}

TEST_F(ClanMembers, WhoRemovesHimselfStaysWithoutAClan) {
    const QString clans = "services/GetUserClans2";
    Https().SetFault(clans, Fault::Late(), 1);
    bool isAnswered = false;
    GameState::instance->LoadMyClan([&] { isAnswered = true; });
    Expect("the held answer", [&] { return Https().LateAnswerCount() == 1; });

    Https().SetFault("services/RemoveMemberFromClan", Fault::Status(200, "1"), 1);
    Https().SetFault(clans, Fault::Status(200, "[]"), 1);
    PropertiesClanMember& panel = *Members().Properties;
    panel.Show({.userID = CachedAccount().ID, .userType = ClanEntry::Ordinary});
    panel.RemoveFromGroup();
    Click("yes");
    Expect("the end", [&] { return !panel.busy && !GameState::instance->clan; });
    Https().ReleaseLateAnswers();
    Expect("the late answer", [&] { return isAnswered; });
    EXPECT_FALSE(GameState::instance->clan);
}

TEST_F(ClanMembers, AreChangedOnlyByThoseAboveThem) {
    LoadAll();
    GameState::instance->clan->ClansMembers.first().userType = ClanEntry::Leader;
    const PropertiesClanMember& panel = *Members().Properties;
    OpenFirst(ClanEntry::Leader);
    EXPECT_FALSE(panel.canChangeRank || panel.canRemove);
    OpenFirst(ClanEntry::CoLeader);
    EXPECT_TRUE(panel.canChangeRank && panel.canRemove);
    GameState::instance->clan->ClansMembers.clear();
    OpenFirst(ClanEntry::CoLeader);
    EXPECT_FALSE(panel.canChangeRank || panel.canRemove);
}

TEST_F(OwnClanPage, TakesInWhoAsksAndShowsThemThen) {
    Tap("joinRequests");
    Reach("پذیرش");
    Look("clan-requests");
    const auto& requests = *Find<PaneljoinrequestBinder>();
    const tblClansMembers asker = requests.Data()[0];
    const tblClansMembers other = requests.Data()[1];
    const tblClansMembers third = requests.Data()[2];
    Https().SetFault("services/UpdateMemberStatus", Fault::Dropped(), 1);
    Click("پذیرش");
    ExpectText("لطفا دوباره تلاش کنید");
    Tap("acceptRequest" + QString::number(asker.Id));
    Tap("rejectRequest" + QString::number(other.Id));
    Expect("the answers", [&] { return Entry().HasMember(asker.userID) && !Entry().RowOf(other.userID); });
    ExpectText("درخواست ارسال شد!");
    Expect("the outcome", [&] { return !FindShown("acceptRequest" + QString::number(asker.Id)); });
    Https().SetFault("services/UpdateMemberStatus", Fault::Lost(), 1);
    Tap("acceptRequest" + QString::number(third.Id));
    Expect("the list without the new member",
           [&] { return std::ranges::count(requests.Data(), third.Id, &tblClansMembers::Id) == 0; });
    Tap("back");
    ExpectText(QString("%1/60").arg(Entry().Rows(true).size()));
}

TEST_F(OwnClanPage, ReadsABoardAgainThatCouldNotBeRead) {
    Https().SetFault("services/GetClanMessages", Fault::Dropped(), 1);
    Tap("openBoard");
    Reach("تلاش دوباره");
    Look("clan-board-failed");
    Click("تلاش دوباره");
    Expect("the messages", [&] { return Find<PanelConversationBinder>()->messageCount > 0; });
}

TEST_F(OwnClanPage, HearsTheOthersAlsoOnABoardThatCameWithTheFirstOwnMessage) {
    Https().SetFault("services/GetClanMessages", Fault::Dropped(), 1);
    Tap("openBoard");
    Reach("تلاش دوباره");
    PassNotice();
    Click("messageInput");
    Type("سلام");
    Key(Qt::Key_Return);
    Expect("the others' messages", [&] { return Board().messageCount > 1; });
    Expect("the live link", [&] { return !Chat().Peers().isEmpty(); });
}

TEST_F(OwnClanPage, IsOpenedAnewAfterARoomHasClosedIt) {
    const std::pair<QString, QString> pages[] = {
        {"openBoard", "messageInput"}, {"joinRequests", "پذیرش"}, {"editClan", "sendClan"}};
    for (const auto& [button, content] : pages) {
        Tap(button);
        Reach(content);
        if (auto& board = *Find<PanelConversationBinder>(); board.IsActive()) {
            Expect("the messages", [&] { return board.messageCount > 0; });
            board.Open(Entry().messages.first().Id);
            Reach("messageSender");
        }
        Page::Tell(Page::RoomExit);
        Frames();
        Tap("clans");
        Reach("سیمرغ");
        ClansManager::instance->ShowClan(ClanHall::ReadyClanId);
        Expect("the clan", [] { return ClansManager::instance->LastShowedClan.has_value(); });
    }
    Tap("openBoard");
    Reach("messageInput");
    EXPECT_FALSE(FindShown("messageSender"));
}

/// The board of that clan, which has more than a page of messages. An administrator reads and writes there, too.
class ClanBoard : public OwnClanPage {
public:
    ClanBoard() {
        Tap("openBoard");
        Expect("the live link", [&] { return Sent("GetClanMessages") == 2 && !Board().loading; });
    }

    ChatVirtualList& List() { return *Board().ConversationListview; }
    QQuickItem* Input() { return FindShown("messageInput"); }

    int WriteAsOther(const QString& text) {
        const Json message{{"ClanID", ClanHall::ReadyClanId}, {"Message", text.toStdString()}};
        const QString path = "services/AddMessage?TokenUser=" + otherToken;
        return Await(m_transport.PostAsync(path, message, otherToken, {})).Value().toInt();
    }
    void Write(const QString& text) {
        Click(Input());
        Type(text);
        Key(Qt::Key_Return);
        Expect("the message", [&] { return RowOf(Entry().messages.first().Id) && Shows(text); });
    }
    /// Cuts the link, and waits until the client knows.
    void CutAndNotice() {
        Chat().CutAll();
        ASSERT_TRUE(WaitFor([&] { return Logged("[ClanChat] Link: lost"); }));
    }
    /// Further messages, of which the link does not tell.
    void AddUntold(int count) {
        for (ClanMessage message = Entry().messages.first(); count > 0; --count) {
            message.Id = servers->Get<ClanHall>().NextId();
            Entry().messages.prepend(message);
        }
    }
    /// Reads on to the beginning.
    void ExpectAll() {
        Expect("all messages", [&] {
            Board().LoadMoreMessage();
            return Board().messageCount == Entry().messages.size();
        });
    }
    /// None for a message that is not in sight.
    QQuickItem* RowOf(int id) {
        for (const auto* row : componentsInChildren<ClanChatDarkMessage>(stage->DesignArea()))
            if (row->IsActive() && row->id == id)
                return row->element();
        return nullptr;
    }

    Local::Account& other = servers->Accounts().Administrator();
    const QString otherToken = servers->Accounts().IssueToken(other);

private:
    const ApiOptions m_options = PatientApiOptions();
    const std::shared_ptr<ApiClient> m_client =
        std::make_shared<ApiClient>(m_options.endpoints[int(EndpointId::Clan)], m_options, [] { return QString(); });
    ApiUserTransport m_transport{m_client.get()};
};

TEST_F(ClanBoard, BothSidesSeeEachMessageAtOnce) {
    Look("clan-board");
    Guest listener(*this, Chat().Port());
    listener.Say("ath^" + other.profile.Username + '^' + otherToken + '^');
    listener.Hear("are^1^");
    listener.Say("sub^1");
    listener.Hear("dok^");

    Click(Input());
    Type("سلامي به همه ^");
    Key(Qt::Key_Return);
    EXPECT_TRUE(listener.Hear("msg^1^").last().endsWith("Z^سلامی به همه ^"));
    Expect("the message", [&] { return RowOf(Entry().messages.first().Id) && textOf(Input()).isEmpty(); });

    const int answer = WriteAsOther("خوش آمدی <b>دوست</b> من");
    Expect("the answer", [&] { return RowOf(answer); });
    Look("clan-board-live");
    Click(RowOf(answer));
    Tap("messageSender");
    Reach("cardName");
    Key(Qt::Key_Escape);
    Click(RowOf(answer));
    Look("clan-message");
    Tap("deleteClanMessage");
    listener.Hear("del^1^" + QString::number(answer));
    Expect("its end", [&] { return !RowOf(answer); });
}

TEST_F(ClanBoard, NothingMovesWhatIsBeingRead) {
    const int count = Board().messageCount;
    List().Top();
    Frames();
    const QQuickItem* chip = FindShown("olderMessages");
    EXPECT_LE(chip->mapToScene({0, chip->height()}).y(), RowOf(Entry().messages[count - 1].Id)->mapToScene({}).y());
    Tap("olderMessages");
    Expect("older messages", [&] { return Board().messageCount > count; });
    const QQuickItem* row = RowOf(Entry().messages[count - 1].Id);
    const QPointF place = row->mapToScene({});
    WriteAsOther("پیام تازه");
    Expect("the message", [&] { return Board().messageCount == Entry().messages.size(); });
    Frames();
    EXPECT_EQ(row->mapToScene({}), place);
    EXPECT_FALSE(List().AtBottom());

    Click(Input());
    Type("من");
    Key(Qt::Key_Return);
    Expect("the own message", [&] { return List().AtBottom(); });
}

TEST_F(ClanBoard, WhatChangedWhileTheLinkWasDownIsCaughtUpWith) {
    const int deleted = Entry().messages[1].Id;
    EXPECT_TRUE(RowOf(deleted));
    Chat().CutAll();
    Entry().messages.removeAt(1);
    const int missed = WriteAsOther("در نبود شما");
    Expect("the message", [&] { return RowOf(missed); });
    EXPECT_FALSE(RowOf(deleted));
    Chat().CutAll();
    Entry().messages.removeFirst();
    Expect("its end", [&] { return !RowOf(missed); });
}

TEST_F(ClanBoard, WhatIsBeingReadStaysInPlaceAlsoAfterALongBreak) {
    const int count = Board().messageCount;
    List().Top();
    Frames();
    const QQuickItem* row = RowOf(Entry().messages[count - 1].Id);
    const QPointF place = row->mapToScene({});
    Chat().CutAll();
    AddUntold(45);
    Expect("the missed ones", [&] { return Board().messageCount == count + 45; });
    Frames();
    EXPECT_EQ(row->mapToScene({}), place);
}

TEST_F(ClanBoard, AMessageThatArrivesDuringTheCatchingUpStays) {
    ClanMessage missed = Entry().messages.first();
    missed.Id = servers->Get<ClanHall>().NextId();
    missed.UserID = ClanChatDarkMessage::SystemUser;
    missed.Likes = 2;
    Chat().CutAll();
    Entry().messages = {missed};
    Https().SetFault("services/GetClanMessages", Fault::Late(), 1);
    Expect("the reading", [&] { return Https().LateAnswerCount() == 1; });
    const int live = WriteAsOther("همین حالا");
    Expect("the message", [&] { return RowOf(live); });
    Https().ReleaseLateAnswers();
    Expect("the missed one", [&] { return RowOf(missed.Id); });
    EXPECT_TRUE(RowOf(live));
    EXPECT_EQ(Board().messageCount, 2);
    EXPECT_TRUE(Shows("پسند: 2  •  " + missed.MessageDate.toLocalTime().toString("HH:mm")));
    // Nothing is older than what does not even fill the page.
    Expect("the end of the list", [&] { return !Board().hasOlder; });
    Look("clan-board-short");
}

TEST_F(ClanBoard, NoAnswerFromBeforeBringsADeletedMessageBack) {
    Chat().CutAll();
    Https().SetFault("services/GetClanMessages", Fault::Late(), 1);
    Expect("the reading", [&] { return Https().LateAnswerCount() == 1; });
    const int deleted = Entry().messages.takeFirst().Id;
    Chat().Peers().first()->Send(QString("~*!%del^1^%1").arg(deleted));
    Expect("its end", [&] { return !RowOf(deleted); });
    Https().ReleaseLateAnswers();
    PassNotice();
    EXPECT_FALSE(RowOf(deleted));
}

TEST_F(ClanBoard, AnOwnMessageThatIsConfirmedLateLeavesNoGap) {
    Click(Input());
    CutAndNotice();
    Https().SetFault("services/AddMessage", Fault::Late(), 1);
    Type("سلام");
    Key(Qt::Key_Return);
    ASSERT_TRUE(WaitFor([&] { return Https().LateAnswerCount() == 1; }));
    AddUntold(45);
    Advance(ClientService::RetrySeconds + 1, 0.1);
    ASSERT_TRUE(WaitFor([&] { return RowOf(Entry().messages.first().Id); })) << "The list begins anew.";
    Https().ReleaseLateAnswers();
    Expect("the answer", [&] { return !Board().isSending; });
    ExpectAll();
}

TEST_F(ClanBoard, ALiveMessageOutlastsAnAnswerFromBeforeIt) {
    PassNotice();
    Entry().messages.remove(1, Entry().messages.size() - 1);
    Board().drawConversation({});
    Https().SetFault("services/GetClanMessages", Fault::Late(), 1);
    Chat().CutAll();
    Expect("the question", [&] { return Https().LateAnswerCount() == 1; });
    Board().RefreshListView({.Id = Entry().messages.first().Id + 1, .ClanID = ClanHall::ReadyClanId}, true);
    Https().ReleaseLateAnswers();
    Expect("both", [&] { return Board().messageCount == 2; });
}

TEST_F(ClanBoard, AnOwnMessageIsShownWhateverBecomesOfTheLink) {
    // The link is up, and tells of nothing.
    for (Local::Peer* peer : Chat().Peers())
        peer->account = nullptr;
    Write("یک");

    // What has been missed meanwhile is asked for until an answer comes.
    Chat().CutAll();
    Frames(3);
    const int missed = WriteAsOther("در نبود شما");
    Https().SetFault("services/GetClanMessages", Fault::Dropped(), 2);
    Write("دو");
    Expect("the missed one", [&] { return RowOf(missed); });
}

TEST_F(ClanBoard, MissesNothingWhereTheServerConfirmsNoSubscription) {
    Games().isStrict = true;
    int subscriptions = 0;
    Chat().intercept = [&](Local::Peer&, const QString& message) {
        subscriptions += message.contains("sub^");
        return false;
    };
    Chat().CutAll();
    AddUntold(1);
    Expect("the missed one", [&] { return RowOf(Entry().messages.first().Id); });
    Advance(Deadline::Seconds + 1, 0.1);
    const int live = WriteAsOther("همین حالا");
    Expect("the message", [&] { return RowOf(live); });
    EXPECT_EQ(subscriptions, 1);

    // The next link tells of a message before anything was caught up with.
    Chat().CutAll();
    AddUntold(45);
    Expect("the subscription", [&] { return subscriptions == 2; });
    WriteAsOther("پیام تازه");
    ExpectAll();
}

TEST_F(ClanBoard, IsLiveWhateverNumberAcceptsTheSignInAndSoonAfterARefusal) {
    int subscriptions = 0;
    Chat().intercept = [&](Local::Peer& peer, const QString& message) {
        subscriptions += message.contains("sub^");
        if (!message.contains("ath^"))
            return false;
        const bool isRefused = subscriptions == 0;
        peer.account = isRefused ? nullptr : &ServerAccount();
        peer.Send(isRefused ? "~*!%are^-1^0" : "~*!%are^0^0");
        return true;
    };
    CutAndNotice();
    Advance(ClientService::RetrySeconds + 1, 0.1);
    ASSERT_TRUE(WaitFor([&] { return subscriptions == 1; }));
    Advance(ClientService::ConfirmationSeconds + ClientService::RetrySeconds + 1, 0.1);
    EXPECT_TRUE(Logged("It refuses the sign-in."));
    ASSERT_TRUE(WaitFor([&] { return subscriptions == 2; }));
    PassNotice();
    const qsizetype readings = Sent("GetClanMessages");
    const int live = WriteAsOther("همین حالا");
    Expect("the message", [&] { return RowOf(live); });
    EXPECT_EQ(Sent("GetClanMessages"), readings);
}

TEST_F(ClanBoard, ReadingsThatFailOneAfterAnotherLeaveNoGap) {
    CutAndNotice();
    AddUntold(45);
    Https().SetFault("services/GetClanMessages", Fault::Dropped(), 2);
    Write("یک");
    Write("دو");
    ExpectAll();
}

TEST_F(ClanBoard, TheFirstMessageHidesNoneThatIsCaughtUpWithAfterIt) {
    PassNotice();
    Click(Input());
    Entry().messages.clear();
    Board().drawConversation({});
    CutAndNotice();
    Https().SetFault("services/GetClanMessages", Fault::Late(), 2);
    Type("سلام");
    Key(Qt::Key_Return);
    ASSERT_TRUE(WaitFor([&] { return Https().LateAnswerCount() == 1; }));
    ClanMessage missed = Entry().messages.first();
    missed.Id = servers->Get<ClanHall>().NextId();
    Entry().messages.prepend(missed);
    Advance(ClientService::RetrySeconds + 1, 0.1);
    ASSERT_TRUE(WaitFor([&] { return Https().LateAnswerCount() == 2; })) << "The link is back.";
    Https().ReleaseLateAnswers();
    Expect("the missed one", [&] { return RowOf(missed.Id); });
}

TEST_F(ClanBoard, OnlyAMessageLongerThanAPlayerCanWriteIsCut) {
    const auto shown = [this](const QString& text) {
        const int id = WriteAsOther(text);
        Expect("the message", [&] { return RowOf(id); });
        return componentOf<ClanChatDarkMessage>(RowOf(id))->text;
    };
    const QString longest = QString("سلام و 😀 ").repeated(100);
    ASSERT_EQ(longest.size(), PanelConversationBinder::LongestMessage);
    EXPECT_EQ(shown(longest), longest);
    EXPECT_EQ(shown(QString("😀").repeated(8'000)), QString("😀").repeated(180) + "…");
}

TEST_F(ClanBoard, WhatIsWrittenWhileAMessageLeavesIsNotAddedToIt) {
    Click(Input());
    Https().SetFault("services/AddMessage", Fault::Late(), 1);
    Type("یک");
    Key(Qt::Key_Return);
    EXPECT_TRUE(Board().isSending);
    Type("دو");
    Key(Qt::Key_Return);
    EXPECT_TRUE(WaitFor([&] { return Sent("AddMessage") == 1; }));
    Https().ReleaseLateAnswers();
    Expect("the answer", [&] { return !Board().isSending; });
    EXPECT_EQ(textOf(Input()), "دو");
    EXPECT_EQ(Sent("AddMessage"), 1);

    // One that is not taken comes back.
    Https().SetFault("services/AddMessage", Fault::Status(500), 1);
    Key(Qt::Key_Return);
    Type("سه");
    Expect("the refusal", [&] { return !Board().isSending; });
    EXPECT_EQ(textOf(Input()), "دو\nسه");

    setText(Input(), QString(1001, u'ب'));
    Key(Qt::Key_Return);
    ExpectText("۱۰۰۰ کاراکتر");
    EXPECT_EQ(Sent("AddMessage"), 2);
}

TEST_F(ClanBoard, ALateAnswerReachesNoOtherBoard) {
    Https().SetFault("services/GetClanMessages", Fault::Late(), 1);
    Board().LoadMoreMessage();
    EXPECT_TRUE(WaitFor([&] { return Sent("GetClanMessages") == 3; }));
    Tap("back");
    Tap("openBoard");
    Expect("the live link", [&] { return Sent("GetClanMessages") == 5; });
    const int count = Board().messageCount;
    Https().ReleaseLateAnswers();
    PassNotice();
    EXPECT_EQ(Board().messageCount, count);
}

TEST_F(ClanBoard, WhatIsBeingWrittenStaysWithItsClan) {
    const auto reopen = [this] {
        Tap("back");
        Tap("openBoard");
        return textOf(Input());
    };
    setText(Input(), "برای ما");
    EXPECT_EQ(reopen(), "برای ما");
    // The player has moved to another clan.
    ClansManager::instance->LastShowedClan->id = GameState::instance->clan->id = 2;
    EXPECT_EQ(reopen(), "");
}

TEST_F(ClanBoard, ItsLinkServesOneClanAndOneSignIn) {
    const Local::FrameServer& server = Chat();
    ASSERT_EQ(server.Peers().size(), 1);
    server.Peers().first()->Send("~*!%msg^2^x^5^1^900001^2026-01-02T03:04:05Z^elsewhere");
    server.Peers().first()->Send("~*!%msg^1^x^5^1^900002^?^here");
    Expect("the message", [&] { return RowOf(900'002); });
    EXPECT_NE(componentOf<ClanChatDarkMessage>(RowOf(900'002))->time, "") << "whatever its date looks like";
    EXPECT_FALSE(RowOf(900'001));
    GameState::instance->LogoutLocalOnly();
    Expect("the end of the link", [&] { return server.Peers().isEmpty(); });
}

TEST_F(SceneTest, TheLiveLinkAlsoTriesAgainAfterAFailedFirstAttempt) {
    QTcpServer server;
    ASSERT_TRUE(server.listen(QHostAddress::LocalHost));
    const quint16 port = server.serverPort();
    server.close();
    Setting<ClanChatSettings>() = {"127.0.0.1", port};
    const ClientService link(1, nullptr);
    ASSERT_TRUE(WaitFor([&] { return link.State() == LinkState::Ended; }));
    const QStringList said = LogLines();
    EXPECT_TRUE(Logged("[ClanChat] 127.0.0.1:" + QString::number(port) + " cannot be used: Connection refused"));
    Advance(ClientService::RetrySeconds + 1);
    ASSERT_TRUE(WaitFor([&] { return link.State() == LinkState::Ended; }));
    EXPECT_EQ(LogLines(), said) << "It is not told again with each attempt.";
    ASSERT_TRUE(server.listen(QHostAddress::LocalHost, port));
    Advance(ClientService::RetrySeconds + 1);
    EXPECT_TRUE(WaitFor([&] { return link.IsConnected(); }));
}

} // namespace
} // namespace Dravelin::Clans
