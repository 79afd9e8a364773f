#include "clans/maker/ClanMakerManager.h"
#include "settings/GameState.h"
#include "shell/pages/Page.h"
#include "tests/clans/pages/ClanPagesTest.h"

namespace Dravelin::Clans {
namespace {

using Local::ClanHall;
using Local::Fault;

class ClanMaker : public ClanPagesTest {
public:
    static constexpr auto LongEnough = "با هم بازی می‌کنیم و می‌خندیم.";

    static ClanMakerManager& Maker() { return *ClanMakerManager::instance; }
    static const BaseInfo& Prices() { return GameState::instance->baseINFO; }
    void OpenNew() {
        BeWithoutClan();
        OpenClans();
        Look("clans-without-own");
        Tap("foundClan");
    }
    void OpenOwn() {
        OpenClans();
        OpenClan(ClanHall::ReadyClanId);
        Tap("editClan");
    }
    static void FillTexts(const QString& name) {
        setText(Maker().GroupName, name);
        for (QQuickItem* text : {Maker().txtSlogan, Maker().txtAdminMessage, Maker().txtRule})
            setText(text, LongEnough);
    }
    void Send(const QString& notice) {
        Tap("sendClan");
        ExpectText(notice);
        PassNotice();
    }
    /// What has been sent last.
    Clan SentClan(const QString& call) {
        return FromJson<Clan>(ParseJson(Https().Requests("services/" + call).last().body));
    }
};

TEST_F(ClanMaker, FoundsAClanForThePriceThatItShows) {
    OpenNew();
    Picture("clan-maker");
    EXPECT_EQ(Maker().price, Prices().GemCreateClan);
    Tap("انتخاب نشان");
    Look("clan-maker-avatars");
    Click("clanChoice3");
    Tap("انتخاب بنر");
    Click("clanChoice2");
    EXPECT_EQ(Maker().price, Prices().GemCreateClan + Prices().GemClanAvatar + Prices().GemClanBanner);

    Fill("clanNameInput", "شب");
    Tap("paintClanName");
    Click(centreOf(FindShown("colourDisc")) + QPointF(100, 0));
    Picture("clan-maker-colour");
    Click("addNameColour");
    Type("نشینان");
    EXPECT_TRUE(textOf(Maker().GroupName).startsWith("شب<color=#F")) << textOf(Maker().GroupName).toStdString();
    Fill("clanSlogan", LongEnough);
    Key(Qt::Key_Tab);
    Type(LongEnough);
    EXPECT_EQ(textOf(Maker().txtAdminMessage), LongEnough);
    Fill("clanRules", LongEnough);
    Picture("clan-maker-filled");

    const int gems = ServerAccount().profile.Gem;
    const int price = Maker().price;
    Send("گروه با موفقیت ساخته شد؛ منتظر تایید باشد!");
    EXPECT_FALSE(isShown(Maker().panelCreateEdit));
    EXPECT_EQ(Maker().price, Prices().GemCreateClan) << "that of the form which has been reset";
    Expect("the own clan", [] { return GameState::instance->clan.has_value(); });
    Expect("the new balance", [&] { return CachedAccount().Gem == gems - price; });
    Reach("نام تایید نشده");
    EXPECT_FALSE(FindShown("foundClan"));
}

TEST_F(ClanMaker, SaysWhatIsMissingAndSendsNothing) {
    OpenNew();
    GameState::instance->CashUserData->Gem = 0;
    struct Step {
        std::function<void()> prepare;
        const char* notice;
        /// What the player is led to.
        QQuickItem* field;
    };
    const Step steps[] = {
        {[] { FillTexts("شب"); }, "نام گروه حداقل باید 4 کرکتر باشد!", Maker().GroupName},
        {[] {
             FillTexts("شبگرد");
             setText(Maker().txtAdminMessage, "سلام");
         },
         "پیام مدیر حداقل باید 20 کرکتر باشد!", Maker().txtAdminMessage},
        {[] {
             FillTexts("شبگرد");
             setText(Maker().txtRule, "سلام");
         },
         "پیام قوانین حداقل باید 20 کرکتر باشد!", Maker().txtRule},
        {[] {
             FillTexts("شبگرد");
             setText(Maker().txtSlogan, "سلام");
         },
         "شعار گروه حداقل باید 20 کرکتر باشد!", Maker().txtSlogan},
        {[] { FillTexts("شبگرد"); }, "الماس کافی ندارید!", nullptr},
        {[] {
             GameState::instance->CashUserData->Gem = 1'000'000;
             setChecked(Maker().tglByPlayTime, true);
         },
         "فیلتر دقایق بازی را وارد نمایید!", Maker().txtByPlayTime},
    };
    const QPointF form = centreOf(Maker().GroupName);
    for (const auto& [prepare, notice, field] : steps) {
        prepare();
        for (const int away : {-100, 100}) {
            Wheel(form, away);
            Advance(1);
            Send(notice);
            EXPECT_TRUE(!field || elementsAt(centreOf(field)).contains(field)) << notice;
            EXPECT_TRUE(!field || field->hasActiveFocus()) << notice;
        }
    }
    EXPECT_EQ(Sent("AddClan"), 0);
}

TEST_F(ClanMaker, EditsAClanWithWhatItHas) {
    Clan& stored = servers->Get<ClanHall>().Find(ClanHall::ReadyClanId)->clan;
    stored.joinFilters = R"({"GameCount":12,"PlayTime":-1,"NazerTime":0})";
    stored.color = "no colour";
    stored.bg = "none";
    stored.name = "کمانداران آب\u064A";
    OpenOwn();
    EXPECT_EQ(Maker().price, 0);
    EXPECT_EQ(textOf(Maker().txtByGameCount), "12");
    EXPECT_TRUE(isChecked(Maker().tglByGameCount) && !isChecked(Maker().tglByPlayTime));
    EXPECT_EQ(textOf(Maker().txtByPlayTime), "");

    Https().SetFault("services/EditClan", Fault::Status(200, "-1"), 1);
    Send("گروه برای ویرایش پیدا نشد!");
    setText(Maker().GroupName, "سیمرغ");
    Send("نام گروه تکراری است.");
    setText(Maker().GroupName, stored.name);
    Https().SetFault("services/EditClan", Fault::Dropped(), 1);
    Send("خطا در برقراری ارتباط با سرور!");

    // Its last letter has two units, of which only the first would fit.
    setText(Maker().txtAdminMessage, QString(332, u'س') + "👏");
    setText(Maker().txtByGameCount, "۱۵");
    Send("ثبت شد");
    const Clan sent = SentClan("EditClan");
    EXPECT_EQ(sent.adminMessage, QString(332, u'س'));
    EXPECT_EQ(sent.joinFilters, R"({"GameCount":15,"PlayTime":-1,"NazerTime":-1})");
    EXPECT_EQ(sent.id, ClanHall::ReadyClanId);
    EXPECT_EQ(sent.bg, "none");
    EXPECT_EQ(sent.name, stored.name);
    EXPECT_TRUE(sent.createDate.isValid());
    Expect("the changed page",
           [] { return Manager().LastShowedClan && Manager().LastShowedClan->adminMessage.startsWith("سس"); });
}

TEST_F(ClanMaker, WhatIsWrittenStaysWhenTheGameWaitsForThePlayer) {
    OpenOwn();
    setText(Maker().txtSlogan, LongEnough);
    Page::Tell(Page::TableCall);
    EXPECT_FALSE(isShown(Maker().panelCreateEdit));
    const int other = servers->Get<ClanHall>().All().last().clan.id;
    for (const int clan : {other, int(ClanHall::ReadyClanId)}) {
        Manager().ShowClan(clan);
        Expect("the clan", [clan] { return Manager().LastShowedClan && Manager().LastShowedClan->id == clan; });
        EXPECT_TRUE(isInFrontOf(Manager().panelShowClan, Maker().panelCreateEdit)) << clan;
    }
    Tap("editClan");
    EXPECT_TRUE(isShown(Maker().panelCreateEdit));
    EXPECT_EQ(textOf(Maker().txtSlogan), LongEnough);

    Key(Qt::Key_Back);
    Tap("editClan");
    EXPECT_NE(textOf(Maker().txtSlogan), LongEnough) << "the player has given it up";
}

TEST_F(ClanMaker, AnEditWhoseAnswerWasLostIsPaidOnce) {
    OpenOwn();
    Tap("انتخاب نشان");
    Click("clanChoice5");
    EXPECT_EQ(Maker().price, Prices().GemClanAvatar);
    ServerAccount().profile.Gem = Prices().GemClanAvatar;
    Https().SetFault("services/EditClan", Fault::Lost(), 1);
    Send("خطا در برقراری ارتباط با سرور!");
    Expect("the new balance", [] { return CachedAccount().Gem == 0; });
    Send("ثبت شد");
    EXPECT_FALSE(isShown(Maker().panelCreateEdit));
}

TEST_F(ClanMaker, AClanWhoseAnswerWasLostIsFoundAgainAndClosesItsForm) {
    OpenNew();
    FillTexts("شبگرد\u064A");
    const int gems = ServerAccount().profile.Gem;
    Https().SetFault("services/AddClan", Fault::Lost(), 1);
    Https().SetFault("services/GetUserClans2", Fault::Dropped(), 1);
    Tap("sendClan");
    EXPECT_TRUE(Maker().isSending);
    Maker().AddClan();
    ExpectText("خطا در برقراری ارتباط با سرور!");
    PassNotice();
    EXPECT_EQ(Sent("AddClan"), 1);
    Tap("sendClan");
    ExpectText("کلن شما ساخته شده است");
    EXPECT_TRUE(GameState::instance->clan);
    EXPECT_FALSE(isShown(Maker().panelCreateEdit));
    Expect("the new balance", [&] { return CachedAccount().Gem == gems - Prices().GemCreateClan; });
    EXPECT_EQ(SentClan("AddClan").name, "شبگردی") << "as it will be searched";
}

} // namespace
} // namespace Dravelin::Clans
