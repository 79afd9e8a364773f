/*
 * Turns records a scenario has sent into Persian sentences, either for one player or for
 * everybody. Both paths look up a sentence by scenario and name in a fixed table, then put seat
 * names in place of %1 and %2. Kinds whose wording depends on a number, a list, an optional seat
 * or the catalog are built in code instead. A null string is given rather than a sentence with a
 * gap, and no state is kept between calls.
 */
#include "scenarios/details/ReceivedMessages.h"

#include "scenarios/catalog/ScenarioCatalogState.h"
#include "scenarios/catalog/ScenarioId.h"

#include <span>

namespace Dravelin::NewScenariosClient {
namespace {

using namespace ScenarioId;

// One row of a table. Scenario and kind form the key together, since a kind can recur with other
// words: GunReceived has one text for Jarah and another for Elclasico.
struct Sentence {
    int scenarioId;
    // Compared with the record's Kind for Results, but with its Detail for Facts.
    const char* kind;
    /// A seat stands for %1, and a second one for %2. Without them, there is no sentence.
    const char* text;
    /// Where there is one, the record must say which of the two holds.
    const char* ifNot = nullptr;
};

// ResultSentence offers only Target as a seat, so a text here may use %1, while one with %2 would
// always come out null.
constexpr Sentence Results[] = {
    {Motekhases, "MotSnowTransferred", "گلوله برفی به شما منتقل شد."},
    {Motekhases, "MotSnowHit", "شما هدف گلوله برفی قرار گرفتید."},
    {Motekhases, "MotDuelGranted", "قابلیت دوئل برای شما فعال شد."},
    {Motekhases, "MotSpellVictim", "طلسم شدید و از بازی خارج می‌شوید."},
    {Motekhases, "MotRangerActivated", "شلیک رنجر فعال شد؛ یک هدف انتخاب کنید."},
    {Jarah, "GunReceived", "یک تفنگ جنگی دریافت کردید."},
    {Jarah, "SeerFoundManson", "%1 نقش مانسون را دارد."},
    {Dentist, "DentistCorrect", "انتخاب شما درست بود"},
    {Dentist, "DentistRole", "انتخاب شما درست بود"},
    {Dentist, "Converted", "نقش شما توسط چرچیل به دراز ساده تغییر کرد."},
    {Dentist, "GunReceived", "یک تفنگ جنگی دریافت کردید."},
    {Darbar, "DarbarSwordGranted", "یک شمشیر دریافت کردید."},
    {Namayande, "NamGuideRevealed", "%1 نقش راهنما را دارد."},
    {Namayande, "NamInquiryGranted", "قابلیت استعلام راهنما برای شما فعال شد."},
    {Namayande, "NamBulletGranted", "تیر سرباز در اختیار شما قرار گرفت."},
    {Namayande, "NamMineVictimOffered",
     "به دارنده مین شلیک کردید و می‌بایست یک عضو دراز را به‌عنوان قربانی مین انتخاب کنید."},
    {Elclasico, "JuanBlocked", "قابلیت شما امشب توسط خوآن غیرفعال شده است."},
    {Elclasico, "ChurchillImmortal", "نامیرایی شبانه شما فعال شد."},
    {Elclasico, "GunReceived", "یک تفنگ از مورنو دریافت کردید."},
    {Elclasico, "OfficerBlocked", "قابلیت شلیک شما امشب توسط خوآن غیرفعال شده است."},
    {Elclasico, "Purchased", "نقش شما توسط بلانکو به دراز ساده تغییر کرد."},
    {Elclasico, "PabloDual", "امشب قابلیت شات و سلاخی همزمان برای شما فعال است."},
    {Motekhases, "MotAuditResult", "بازجویی: استعلام‌ها دستکاری شده بودند.",
     "بازجویی: استعلام‌ها سالم بودند."},
    {Jarah, "CommissionerResult", "%1؛ نتیجه استعلام: مثبت", "%1؛ نتیجه استعلام: منفی"},
    {Dentist, "DetectiveResult", "%1؛ نتیجه استعلام: مثبت", "%1؛ نتیجه استعلام: منفی"},
    {Darbar, "DarbarInspection", "%1؛ نتیجه استعلام: مثبت", "%1؛ نتیجه استعلام: منفی"},
    {Namayande, "NamInquiryResult", "%1؛ نتیجه استعلام: مثبت", "%1؛ نتیجه استعلام: منفی"},
};

// FactSentence reads no flag, so a second text in a row here would be ignored. Texts with both
// places, such as KapoTargets, need two seats in Targets.
constexpr Sentence Facts[] = {
    {Kapo, "KapoTargets", "معتمد، %1 و %2 را به‌عنوان تارگت انتخاب کرد."},
    {Kapo, "BlankRound", "گلوله شلیک‌شده مشقی بود."},
    {Kapo, "AirShot", "شلیک هوایی انجام شد."},
    {Kapo, "PoisonDeath", "بازیکن مسموم از بازی خارج شد."},
    {Kapo, "TargetShot", "شلیک به %1 صورت گرفت."},
    {Kapo, "PoisonEntered", "شب گذشته زهر وارد بازی شد."},
    {Kapo, "LiveHit", "گلوله جنگی به %1 اصابت کرد و این بازیکن از بازی خارج شد."},
    {Kapo, "PoisonSaved", "عطار به بازیکن مسموم پادزهر داد و او در بازی ماند."},
    {Faramason, "TerrorTarget", "تروریست %1 را جهت ترور انتخاب کرده است."},
    {Faramason, "GunShot", "به %1 شلیک شد."},
    {Faramason, "FakeGun", "تفنگ مشقی بود."},
    {Faramason, "SacrificeAccepted", "%1 فدایی بود و خود را فدا کرد و از بازی خارج شد."},
    {Faramason, "SacrificeDeclined", "فدایی مایل به فدا کردن خود نبود و هدف تروریست از بازی خارج شد."},
    {Faramason, "CowboyStarted", "%1 کابوی بود و %2 را جهت خروج از بازی انتخاب کرد."},
    {Faramason, "CowboyDeraz",
     "هدف کابوی عضو تیم دراز بود و هر دو بازیکن از بازی خارج شدند و رأی‌گیری امروز لغو شد."},
    {Faramason, "RealGun", "تفنگ جنگی بود و %1 از بازی خارج شد."},
    {Faramason, "SabotageBackfire", "تفنگ %1 دستکاری شده بود؛ گلوله به خودش برگشت و از بازی خارج شد."},
    {Faramason, "CowboyCity",
     "هدف کابوی عضو تیم شهروندان بود و کابوی به‌تنهایی از بازی خارج شد و رأی‌گیری امروز لغو شد."},
    {Faramason, "TerroristRevealed",
     "%1 تروریست بود و می‌تواند یک بازیکن را به همراه خود از بازی خارج کند."},
    {Faramason, "NoTerrorTarget", "تروریست بازیکنی را جهت ترور انتخاب نکرد."},
    {Faramason, "LinkCollapsed", "شب گذشته مرگ لینک ماسونی رخ داد."},
    {Shahname, "BowDeflected", "هدف سپر داشت؛ در بازی ماند و کمان به او منتقل شد."},
    {Shahname, "BowDeraz", "هدف کمان از تیم اهریمن بود و از بازی خارج شد."},
    {Shahname, "BowCity", "هدف کمان از تیم روشنایی بود و از بازی خارج شد."},
    {Shahname, "BowTarget", "%1، %2 را هدف کمان قرار داد."},
    {Shahname, "DirectDefender", "%1 مستقیماً وارد دفاعیه شد."},
    {Shahname, "BowDeclined", "صاحب کمان از شلیک منصرف شد و کمان از بازی خارج شد."},
    {Shahname, "BowHit", "شلیک توسط صاحب کمان انجام شد."},
    {Shahname, "DuelApproved", "دوئل بین %1 و %2 توسط اعضای انجمن تأیید شد."},
    {Shahname, "DuelDeclined", "دوئل بین %1 و %2 توسط اعضای انجمن تأیید نشد."},
};

// The first match wins, so a second row with the same scenario and kind would never be reached.
// The pointer leads into a static table and stays valid after the call.
const Sentence* Find(std::span<const Sentence> sentences, int scenarioId, const QString& kind) {
    const auto sentence = std::ranges::find_if(
        sentences, [&](const Sentence& each) { return each.scenarioId == scenarioId && kind == each.kind; });
    return sentence != sentences.end() ? &*sentence : nullptr;
}

// Seats for which the text has no place are ignored. With the single seat A, the text of
// TargetShot is filled, while that of KapoTargets gives null because nothing stands for %2.
QString Fill(QString text, const QStringList& seats) {
    for (qsizetype place = 0; place < 2; ++place) {
        // The arg call replaces the %1 inside %%1 and leaves the first percent sign, so place 0
        // gives the mark %1 and place 1 gives %2.
        const QString mark = QString("%%1").arg(place + 1);
        if (text.contains(mark) && seats.value(place).isEmpty())
            return {};
        text.replace(mark, seats.value(place));
    }
    return text;
}

// An empty list gives an empty string, by which ResultSentence can tell that nobody is to be
// named.
QString NamesOf(const QList<int>& seats) {
    QStringList names;
    for (const int seat : seats)
        names += SeatName(seat);
    return names.join(" و ");
}

} // namespace

// Darbar and Shahname have their own words for two of the sides; other scenarios share the common
// ones. An unknown side gives null, which FactSentence turns into no sentence.
QString SideName(const QString& side, int scenarioId) {
    if (side == u"Deraz")
        return scenarioId == Darbar ? "درباریان" : scenarioId == Shahname ? "اهریمن" : "دراز";
    if (side == u"City")
        return scenarioId == Darbar ? "رعایا" : scenarioId == Shahname ? "روشنایی" : "شهروندان";
    return side == u"Independent" ? "مستقل" : QString();
}

// The table comes first, so a kind with a row in Results never reaches the special cases below.
// One of those kinds without its flag, number or list falls through to the last line and gives
// null.
QString ResultSentence(int scenarioId, DetailValue result, const ScenarioCatalogState& catalog) {
    const QString kind = result["Kind"].Text();
    const QString target = result["Target"].Seat();
    // What counts is whether Flag is present, not whether it is true: Flag false with Positive
    // true gives false.
    const std::optional<bool> flag = result["Flag"].Flag() ? result["Flag"].Flag() : result["Positive"].Flag();
    const std::optional<int> value = result["Value"].Number();
    const auto is = [&](int scenario, const char* name) { return scenarioId == scenario && kind == name; };

    if (const Sentence* sentence = Find(Results, scenarioId, kind)) {
        if (sentence->ifNot && !flag)
            return {};
        // CommissionerResult with Positive false takes ifNot and shows the negative answer with
        // the target's name. A row with one text ignores the flag. The check above guarantees that
        // the flag has a value wherever ifNot is set.
        return Fill(sentence->ifNot && !*flag ? sentence->ifNot : sentence->text, {target});
    }
    // The target is optional here, which a %1 in the table could not express: Fill would give null
    // without it.
    if (is(Motekhases, "MotSnowResult") && flag)
        return (target.isEmpty() ? "" : target + "؛ ") + "نتیجه گلوله برفی: " + (*flag ? "دراز" : "شهروند");
    if (const auto errors = result["Errors"].Number(); is(Dentist, "DentistError") && errors)
        return "تعداد خطاهای ثبت‌شده: " + QString::number(*errors);
    // IsList keeps an empty list apart from a missing one. The first is told as nobody having
    // targeted the player, the second gives no sentence.
    if (is(Darbar, "DarbarTracking") && result["Targets"].IsList()) {
        const QString trackers = NamesOf(result["Targets"].Seats());
        return trackers.isEmpty() ? "شب گذشته هیچ بازیکنی شما را هدف نگرفت."
                                  : trackers + " شب گذشته شما را هدف گرفتند.";
    }
    // An empty optional equals neither 1 nor 2, so a missing value needs no check of its own.
    if (is(Elclasico, "GeneralCode") && (value == 1 || value == 2))
        return Fill(QString("%1 ژنرال بناپارت است و کد ") + (value == 1 ? "یک" : "دو") +
                        " را برای شما انتخاب کرده است.",
                    {result["Actor"].Seat()});
    // Value is a role id here. For any other kind role stays null, so the return below is also the
    // answer for everything not handled above.
    const auto* role = is(Elclasico, "RoleChanged") && value ? catalog.TryGetRole(scenarioId, *value) : nullptr;
    return role && !role->Name.isEmpty() ? "نقش شما به " + role->Name + " تغییر کرد." : QString();
}

// Detail holds a side when Kind is SideRevealed, and the key into Facts when it is a notice.
QString FactSentence(int scenarioId, DetailValue fact) {
    const QString kind = fact["Kind"].Text();
    const QString detail = fact["Detail"].Text();
    QStringList seats;
    for (const int seat : fact["Targets"].Seats())
        seats += SeatName(seat);
    // The single Target counts only when Targets gave no seats. From here on the list has at least
    // one entry, perhaps an empty string, so first() can be called below.
    if (seats.isEmpty())
        seats += fact["Target"].Seat();

    if (kind == u"SideRevealed") {
        const QString side = scenarioId == Kapo || scenarioId == Faramason ? SideName(detail, scenarioId) : QString();
        return side.isEmpty() ? QString() : Fill("%1 عضو تیم " + side + " بود.", seats);
    }
    // Each of these scenarios has one kind of notice. Under another scenario's kind, a Detail is
    // not looked up even if a row would match it.
    const char* notice = scenarioId == Kapo        ? "KapoNotice"
                         : scenarioId == Faramason ? "FramassonNotice"
                         : scenarioId == Shahname  ? "ShahnameNotice"
                                                   : nullptr;
    if (!notice || kind != notice)
        return {};
    // Handled before the table because the sentence also holds without a seat, where Fill would
    // give null.
    if (scenarioId == Shahname && detail == u"LinkedDeath")
        return (seats.first().isEmpty() ? "رستم" : seats.first() + " (رستم)") +
               " به‌دلیل پیوند مرگ از بازی خارج شد.";
    const Sentence* sentence = Find(Facts, scenarioId, detail);
    return sentence ? Fill(sentence->text, seats) : QString();
}

} // namespace Dravelin::NewScenariosClient
