#include "interaction/offers/GenericDecisionPanel.h"
#include "interaction/offers/GenericOfferPresenter.h"
#include "protocol/messages/MessageGame.h"
#include "scenarios/details/DetailValue.h"
#include "shell/UIManager.h"
#include "tests/protocol/InteractionSamples.h"
#include "tests/support/board/BoardTest.h"

namespace Dravelin::NewScenariosClient {
namespace {

using testing::ElementsAre;
using testing::IsEmpty;

InteractionOffer Titled(const QString& title, OfferMode mode, OfferTrigger trigger = OfferTrigger::Click) {
    InteractionOffer offer = SampleOffer(title, mode);
    offer.Header = title;
    offer.Trigger = trigger;
    return offer;
}

InteractionOffer Confirmed(InteractionOffer offer) {
    offer.Confirmation = true;
    return offer;
}

/// A table at which the room's offers stand. The answers that the player gives are written as "id target origin
/// choice".
class Offers : public BoardTest {
protected:
    void SetUp() override { Begin({}); }

    void Begin(const Game& game) {
        Play(game);
        controller.SendRequested = [this](const QString& message) {
            QStringList fields;
            MessageGame::TranslateMessage(message, fields);
            replies += InteractionCodec::Decode<InteractionReply>(fields.value(0), InteractionCodec::MaximumReplyBytes);
        };
        QQuickItem* screens = instantiate("Interaction/offers/OfferScreens", UIManager::instance->panelGame);
        auto* presenter = componentInChildren<GenericOfferPresenter>(screens);
        presenter->Initialize(controller);
        QObject::connect(presenter, &GenericOfferPresenter::SubmissionRejected, presenter,
                         [this](const QString& code) { refusals += code; });
    }

    /// The next state, with just these offers.
    void Offer(const QList<InteractionOffer>& offers) {
        state.Private->Domain.Offers = offers;
        Send();
    }

    void Send() {
        state.Sequence = ++state.Revision;
        if (!controller.IsConnected())
            controller.BeginConnection(state.Scenario.Id);
        ASSERT_TRUE(controller.HandleState(Encoded(state)));
        Advance(0.3);
    }

    void Drop(const QString& title, int seat) {
        ScrollIntoView(FindShown("offer " + title)->parentItem());
        Drag(centreOf(FindShown("offer " + title)), centreOf(Card(seat).element()));
        Advance(0.3);
    }

    void Refuse(const QString& code) {
        const InteractionReceipt receipt{.CommandId = replies.last().CommandId, .Code = code};
        ASSERT_TRUE(controller.HandleReceipt(InteractionCodec::Encode(receipt, 4096)));
        Frames();
    }

    QStringList Answers() {
        QStringList answers;
        for (const InteractionReply& reply : std::exchange(replies, {}))
            answers += QStringList{reply.OfferId, reply.Target ? QString::number(*reply.Target) : "-",
                                   reply.Origin ? QString::number(*reply.Origin) : "-", reply.Choice.value_or("-")}
                           .join(' ');
        return answers;
    }

    InteractionProjection state = SampleState();
    InteractionClientController controller;
    QList<InteractionReply> replies;
    QStringList refusals;
};

TEST_F(Offers, ADecisionOpensByItselfOnceAndThenWaitsBehindItsToken) {
    InteractionOffer heal = Titled("نجات", OfferMode::Player, OfferTrigger::Drop);
    heal.ImageLayers = {9, 31};
    InteractionOffer ask = Titled("استعلام رئیس کارآگاهان", OfferMode::Player);
    ask.ImageLayers = {14};
    ask.AllowedTargets = {0, 1, 3, 4, 5, 6, 7, 8, 9};
    InteractionOffer answer = Titled("پاسخ", OfferMode::Choice);
    answer.Options[0].ImageId = 3;
    const QList<InteractionOffer> offers{heal, Titled("شلیک", OfferMode::Action), ask, answer};
    Offer(offers);
    Picture("offers-player");
    Click("بازیکن 4");
    EXPECT_THAT(Answers(), ElementsAre("استعلام رئیس کارآگاهان 3 - -"));
    Picture("offers-choice");
    Click("closePanel");
    Offer(offers);
    EXPECT_FALSE(FindShown("closePanel"));
    Picture("offers-tray");

    Click("offer پاسخ");
    Key(Qt::Key_Escape);
    ++answer.Revision;
    Offer({answer});
    Click("خیر");
    EXPECT_THAT(Answers(), ElementsAre("پاسخ - - no"));
}

TEST_F(Offers, AnAnswerStandsBesideItsPicture) {
    DeliverArt();
    InteractionOffer answer = Titled("پاسخ", OfferMode::Choice);
    // Of this width, the caption once changed the picture, and that the caption.
    answer.Options[0] = {.Id = "night", .Text = "شب؛", .ImageId = 3};
    Offer({answer});
    Picture("offers-choice-picture");
    Click("شب؛");
    EXPECT_THAT(Answers(), ElementsAre("پاسخ - - night"));
}

TEST_F(Offers, ATokenActsByATapOrOnTheCardOfAnAllowedSeat) {
    const InteractionOffer shoot = Titled("شلیک", OfferMode::Action);
    const InteractionOffer heal = Titled("نجات", OfferMode::Player, OfferTrigger::Drop);
    Offer({shoot, heal});
    Drop("نجات", 3);
    Click("offer نجات");
    EXPECT_TRUE(Shows("ابزار را بکشید و روی یک بازیکن رها کنید."));
    Drop("شلیک", 5);
    EXPECT_TRUE(Shows("این ابزار را فقط لمس کنید."));
    EXPECT_THAT(Answers(), IsEmpty());
    Drop("نجات", 5);
    Click("offer شلیک");
    EXPECT_THAT(Answers(), ElementsAre("نجات 5 - -", "شلیک - - -"));

    Drop("نجات", 2);
    EXPECT_THAT(Answers(), IsEmpty()) << "the first answer is under way";
    replies += controller.PendingCommands()[0].Reply;
    Refuse("NotNow");
    EXPECT_THAT(refusals, ElementsAre("NotNow"));
    Answers();
    Drop("نجات", 2);
    EXPECT_THAT(Answers(), ElementsAre("نجات 2 - -"));
}

TEST_F(Offers, WhatAsksForConfirmationWaitsForIt) {
    Offer({Confirmed(Titled("شلیک", OfferMode::Action)), Confirmed(Titled("پاسخ", OfferMode::Choice)),
           Confirmed(Titled("نجات", OfferMode::Player, OfferTrigger::Drop))});
    EXPECT_FALSE(FindShown("تأیید")->isEnabled());
    Click("خیر");
    Click("بله");
    EXPECT_THAT(Answers(), IsEmpty());
    Click("تأیید");
    EXPECT_THAT(Answers(), ElementsAre("پاسخ - - yes"));

    Click("offer شلیک");
    Click("تأیید");
    EXPECT_THAT(Answers(), ElementsAre("شلیک - - -"));

    Drop("نجات", 5);
    EXPECT_TRUE(Shows("بازیکن شماره 6"));
    EXPECT_FALSE(FindShown("بازیکن 6")) << "the target stays as it is";
    Picture("offers-dropped");
    Click("تأیید");
    EXPECT_THAT(Answers(), ElementsAre("نجات 5 - -"));
}

TEST_F(Offers, AFormAsksForSeatsThatDifferAndForAChoice) {
    InteractionOffer form = Confirmed(Titled("جابه‌جایی", OfferMode::Form));
    form.FormFields = {
        {.Id = FieldId::Origin, .Label = "از", .AllowedTargets = {3, 6}, .DifferentFromField = FieldId::Target},
        {.Id = FieldId::Target, .Label = "به", .Required = true, .AllowedTargets = {0, 3}},
        {.Id = FieldId::Choice,
         .Kind = FieldKind::Choice,
         .Label = "چگونه",
         .Required = true,
         .Options = {{.Id = "a", .Text = "آرام"}, {.Id = "b", .Text = "تند"}}}};
    Offer({form});
    Click("بازیکن 7");
    Click("بازیکن 4");
    Click("آرام");
    Picture("offers-form");
    EXPECT_THAT(Answers(), IsEmpty());
    Click("تأیید");
    EXPECT_THAT(Answers(), ElementsAre("جابه‌جایی 3 6 a"));

    form.Id = "long";
    form.FormFields[0].AllowedTargets = form.FormFields[1].AllowedTargets = {0, 1, 2, 3, 4, 5, 6, 7, 8, 9, 10, 11};
    Offer({form});
    Click("بازیکن 7");
    Advance(0.3);
    EXPECT_TRUE(boundsOf(FindShown("popupLines")).contains(centreOf(FindShown("آرام"))))
        << "the next question comes into view";
}

TEST_F(Offers, NothingIsAnsweredThatHasChangedMeanwhile) {
    InteractionOffer heal = Titled("نجات", OfferMode::Player, OfferTrigger::Drop);
    Offer({heal});
    const QPointF home = centreOf(FindShown("offer نجات"));
    Press(home);
    MoveTo(centreOf(Card(5).element()));
    Offer({heal});
    Picture("offers-drag");
    ++heal.Revision;
    Offer({heal});
    Release();
    EXPECT_THAT(Answers(), IsEmpty());

    heal = Confirmed(heal);
    Offer({heal});
    Drop("نجات", 5);
    heal.AllowedTargets = {2};
    Offer({heal});
    EXPECT_FALSE(FindShown("تأیید")) << "the seat is no longer allowed";

    InteractionOffer answer = Confirmed(Titled("پاسخ", OfferMode::Choice));
    Offer({answer});
    Click("بله");
    const QPointer button = FindShown("بله");
    const QPointer token = FindShown("offer پاسخ");
    answer.SelectionRemainingMs -= 5'000;
    Offer({answer});
    EXPECT_TRUE(FindShown("تأیید")->isEnabled());
    EXPECT_TRUE(button && token) << "nothing is made anew when only the clock has changed";
    ++answer.Revision;
    Offer({answer});
    EXPECT_FALSE(FindShown("تأیید")->isEnabled());
    Offer({});
    EXPECT_FALSE(FindShown("تأیید") || FindShown("offer پاسخ"));
}

TEST_F(Offers, APausedOrLostGameTakesNothingAndAsksAgainLater) {
    const InteractionOffer answer = Titled("پاسخ", OfferMode::Choice);
    Offer({answer});
    state.PublicState.Paused = true;
    Send();
    EXPECT_FALSE(FindShown("بله")->isEnabled());
    Advance(3);
    EXPECT_TRUE(Shows("زمان: 20 ثانیه"));
    state.PublicState.Paused = false;
    Send();
    Advance(3);
    EXPECT_TRUE(Shows("زمان: 17 ثانیه"));
    Click("closePanel");

    controller.Disconnect();
    Frames();
    EXPECT_FALSE(FindShown("offer پاسخ"));
    Send();
    Click("بله");
    EXPECT_THAT(Answers(), ElementsAre("پاسخ - - yes"));
}

TEST_F(Offers, TextsOfAnyLengthAndMarkupStayInsideThePanel) {
    const QString endless = QString("<b>شهر</b> <img src='file:///x'> در خواب است. ").repeated(60);
    InteractionOffer offer = Confirmed(Titled("پاسخ", OfferMode::Choice));
    offer.Header = offer.Text = endless;
    offer.Options = {{.Id = "long", .Text = endless, .ImageId = 2}, {.Id = "word", .Text = QString("W").repeated(200)}};
    Offer({offer});
    Picture("offers-long");
    for (const QString& button : {"تأیید", "closePanel"})
        EXPECT_TRUE(QRectF(0, 0, 1080, 1920).contains(boundsOf(FindShown(button))));
    EXPECT_FALSE(Shows("<"));

    QQuickItem* lines = FindShown("popupLines");
    Wheel(centreOf(lines), -10);
    EXPECT_GT(valueOf(lines, "contentY").toReal(), 0);
    offer.Id = "next";
    Offer({offer});
    EXPECT_EQ(valueOf(lines, "contentY").toReal(), 0) << "another question begins at its beginning";
}

/// A table with that many players, in windows of all shapes.
class SeatsInSight : public Offers, public testing::WithParamInterface<int> {
protected:
    void SetUp() override {
        DeliverArt();
        Begin({.players = GetParam()});
        for (int seat = 0; seat < GetParam(); ++seat)
            everybody += seat;
        Board().ApplyInteractionTurn(4);
    }

    QList<int> everybody;
};

TEST_P(SeatsInSight, NoPanelCoversAFaceANameOrANumberAndEveryAnswerIsEasyToPress) {
    const QString brief = "به چه کسی بیشتر مشکوکید؟";
    const QString endless = QString("پس از شنیدن دفاع‌ها، ").repeated(20) + brief;
    InteractionOffer vote = Titled("رأی دنگ", OfferMode::Player);
    vote.AllowedTargets = everybody;
    vote.AllowedTargets.removeOne(2);
    InteractionOffer pair = vote;
    pair.AllowedTargets = {0, GetParam() - 1};
    InteractionOffer roles = Titled("نقش او چیست؟", OfferMode::Choice);
    roles.Options.clear();
    for (int role = 1; role < GetParam(); ++role)
        roles.Options += {.Id = QString::number(role), .Text = QString("نقش %1").arg(role)};
    InteractionOffer inquiry = Confirmed(Titled("استعلام رئیس", OfferMode::Form));
    for (const FieldId field : {FieldId::Target, FieldId::Origin})
        inquiry.FormFields += {.Id = field, .Label = "بازیکن", .Required = true, .AllowedTargets = vote.AllowedTargets};
    const struct {
        QString name;
        InteractionOffer offer;
        QString text;
        QString lastAnswer;
        bool scrolls = false;
    } questions[] = {
        {"vote", vote, brief, SeatName(GetParam() - 1)},
        {"vote-confirmed", Confirmed(vote), brief, SeatName(GetParam() - 1)},
        {"vote-long", vote, endless, SeatName(GetParam() - 1)},
        {"vote-pair", pair, brief, SeatName(GetParam() - 1)},
        {"roles", roles, brief, roles.Options.last().Text},
        {"inquiry", inquiry, brief, SeatName(GetParam() - 1), true},
    };
    for (const QSize window : {QSize(360, 640), QSize(405, 720), QSize(360, 800), QSize(1600, 900)}) {
        stage->Window()->resize(window);
        for (auto [name, offer, text, lastAnswer, scrolls] : questions) {
            offer.Id = QString("%1-%2-%3x%4").arg(name).arg(GetParam()).arg(window.width()).arg(window.height());
            offer.Text = text;
            SCOPED_TRACE(offer.Id.toStdString());
            Offer({offer});
            if (window == QSize(360, 640))
                Picture("seats-" + offer.Id);
            EXPECT_THAT(SeatsBehind(Find<GenericDecisionPanel>()->element()), IsEmpty());
            const QQuickItem* lines = FindShown("popupLines");
            EXPECT_TRUE(scrolls || valueOf(lines, "contentHeight").toReal() <= lines->height());
            const QRectF answer = boundsOf(FindShown(lastAnswer)->parentItem()->parentItem());
            EXPECT_GE(answer.width(), 132);
            EXPECT_GE(answer.height(), 105);
            Click(lastAnswer);
            EXPECT_EQ(Answers().size(), offer.Confirmation ? 0 : 1);
        }
    }
    Click("closePanel");
    Advance(1);
    EXPECT_TRUE(IsOnSpeakingSpot(4));
}

INSTANTIATE_TEST_SUITE_P(Players, SeatsInSight, testing::Values(10, 12, 16));

/// The private details of scenario 18, with what the server has of the proposal.
class Proposals : public Offers {
protected:
    void SetUp() override {
        Offers::SetUp();
        state = SampleState(GameMode::Zive);
        state.Private->Domain.Controls = InteractionControls{.Id = 7, .Revision = 1};
        Save(Json::object());
    }

    void Save(const Json& draft) { state.Private->Domain.Details = {{"Draft", draft}, {"ProposalWindowId", 7}}; }

    static InteractionOffer Part(const QString& name, const QList<int>& seats) {
        InteractionOffer offer = Titled(name, seats.isEmpty() ? OfferMode::Choice : OfferMode::Player);
        offer.AbilityId = "zive.proposal-" + name;
        offer.AllowedTargets = seats;
        return offer;
    }
};

TEST_F(Proposals, EachPartIsSentAtOnceAndShowsWhatTheServerHas) {
    const QList<int> seats{0, 1, 2, 3, 4, 5, 6, 7, 8, 9};
    Offer({Part("first", seats), Part("second", seats)});
    EXPECT_FALSE(FindShown("offer first"));
    EXPECT_TRUE(Shows("آغازکننده رأی — پس از تعیین دو مدافع"));
    Picture("offers-proposal");
    Click("10");
    EXPECT_THAT(Answers(), ElementsAre("second 9 - -"));
    EXPECT_TRUE(Shows("در انتظار پاسخ سرور"));
    EXPECT_FALSE(FindShown("10")->isEnabled());

    Save({{"First", 3}, {"Second", 9}, {"Origin", 16}});
    InteractionOffer direction = Part("direction", {});
    direction.Options = {{.Id = "yes", .Text = "ساعتگرد"}, {.Id = "no", .Text = "پادساعتگرد"}};
    Offer({Part("origin", seats), direction});
    EXPECT_TRUE(Shows("مدافع دوم — بازیکن 10"));
    EXPECT_EQ(boundsOf(FindShown("پادساعتگرد")).height(), boundsOf(FindShown("10")).height()) << "no word is broken";
    Picture("offers-proposal-direction");
    Click("پادساعتگرد");
    EXPECT_THAT(Answers(), ElementsAre("direction - - no"));

    Save({{"First", 3}, {"Second", 9}, {"Origin", 0}, {"Clockwise", false}});
    Offer({});
    EXPECT_TRUE(Shows("جهت رأی‌گیری — پادساعتگرد") && Shows("پیشنهاد شما ثبت شد"));
    Picture("offers-proposal-saved");
}

TEST_F(Proposals, ThePanelOpensByItselfOnceAndLastsAsLongAsItsWindow) {
    const InteractionOffer first = Part("first", {0, 1});
    Offer({first});
    Click("closePanel");
    Offer({first});
    EXPECT_FALSE(FindShown("closePanel"));
    Click("تنظیم دفاعیه");
    EXPECT_TRUE(FindShown("2")->isEnabled());
    Advance(20);
    EXPECT_FALSE(FindShown("2")->isEnabled()) << "the offer's time is over";

    state.Private->Domain.Details["ProposalWindowId"] = 8;
    Offer({first});
    EXPECT_FALSE(Shows("تنظیم دفاعیه"));
    Click("بازیکن 2");
    EXPECT_THAT(Answers(), ElementsAre("first 1 - -")) << "outside its window the offer is one like any other";
}

} // namespace
} // namespace Dravelin::NewScenariosClient
