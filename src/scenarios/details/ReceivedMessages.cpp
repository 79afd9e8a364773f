#include "scenarios/details/ReceivedMessages.h"

#include "scenarios/catalog/ScenarioCatalogState.h"

#include <span>

namespace Dravelin::NewScenariosClient {
namespace {

struct Sentence {
    int scenarioId;
    const char* kind;
    /// A seat stands for %1, and a second one for %2. Without them, there is no sentence.
    const char* text;
    /// Where there is one, the record must say which of the two holds.
    const char* ifNot = nullptr;
};

constexpr Sentence Results[] = {
    {9, "MotSnowTransferred", "گلوله برفی به شما منتقل شد."},
    {9, "MotSnowHit", "شما هدف گلوله برفی قرار گرفتید."},
    {9, "MotDuelGranted", "قابلیت دوئل برای شما فعال شد."},
    {9, "MotSpellVictim", "طلسم شدید و از بازی خارج می‌شوید."},
    {9, "MotRangerActivated", "شلیک رنجر فعال شد؛ یک هدف انتخاب کنید."},
    {11, "GunReceived", "یک تفنگ جنگی دریافت کردید."},
    {11, "SeerFoundManson", "%1 نقش مانسون را دارد."},
    {12, "DentistCorrect", "انتخاب شما درست بود"},
    {12, "DentistRole", "انتخاب شما درست بود"},
    {12, "Converted", "نقش شما توسط چرچیل به دراز ساده تغییر کرد."},
    {12, "GunReceived", "یک تفنگ جنگی دریافت کردید."},
    {13, "DarbarSwordGranted", "یک شمشیر دریافت کردید."},
    {15, "NamGuideRevealed", "%1 نقش راهنما را دارد."},
    {15, "NamInquiryGranted", "قابلیت استعلام راهنما برای شما فعال شد."},
    {15, "NamBulletGranted", "تیر سرباز در اختیار شما قرار گرفت."},
    {15, "NamMineVictimOffered",
     "به دارنده مین شلیک کردید و می‌بایست یک عضو دراز را به‌عنوان قربانی مین انتخاب کنید."},
    {17, "JuanBlocked", "قابلیت شما امشب توسط خوآن غیرفعال شده است."},
    {17, "ChurchillImmortal", "نامیرایی شبانه شما فعال شد."},
    {17, "GunReceived", "یک تفنگ از مورنو دریافت کردید."},
    {17, "OfficerBlocked", "قابلیت شلیک شما امشب توسط خوآن غیرفعال شده است."},
    {17, "Purchased", "نقش شما توسط بلانکو به دراز ساده تغییر کرد."},
    {17, "PabloDual", "امشب قابلیت شات و سلاخی همزمان برای شما فعال است."},
    {9, "MotAuditResult", "بازجویی: استعلام‌ها دستکاری شده بودند.",
     "بازجویی: استعلام‌ها سالم بودند."},
    {11, "CommissionerResult", "%1؛ نتیجه استعلام: مثبت", "%1؛ نتیجه استعلام: منفی"},
    {12, "DetectiveResult", "%1؛ نتیجه استعلام: مثبت", "%1؛ نتیجه استعلام: منفی"},
    {13, "DarbarInspection", "%1؛ نتیجه استعلام: مثبت", "%1؛ نتیجه استعلام: منفی"},
    {15, "NamInquiryResult", "%1؛ نتیجه استعلام: مثبت", "%1؛ نتیجه استعلام: منفی"},
};

constexpr Sentence Facts[] = {
    {10, "KapoTargets", "معتمد، %1 و %2 را به‌عنوان تارگت انتخاب کرد."},
    {10, "BlankRound", "گلوله شلیک‌شده مشقی بود."},
    {10, "AirShot", "شلیک هوایی انجام شد."},
    {10, "PoisonDeath", "بازیکن مسموم از بازی خارج شد."},
    {10, "TargetShot", "شلیک به %1 صورت گرفت."},
    {10, "PoisonEntered", "شب گذشته زهر وارد بازی شد."},
    {10, "LiveHit", "گلوله جنگی به %1 اصابت کرد و این بازیکن از بازی خارج شد."},
    {10, "PoisonSaved", "عطار به بازیکن مسموم پادزهر داد و او در بازی ماند."},
    {14, "TerrorTarget", "تروریست %1 را جهت ترور انتخاب کرده است."},
    {14, "GunShot", "به %1 شلیک شد."},
    {14, "FakeGun", "تفنگ مشقی بود."},
    {14, "SacrificeAccepted", "%1 فدایی بود و خود را فدا کرد و از بازی خارج شد."},
    {14, "SacrificeDeclined", "فدایی مایل به فدا کردن خود نبود و هدف تروریست از بازی خارج شد."},
    {14, "CowboyStarted", "%1 کابوی بود و %2 را جهت خروج از بازی انتخاب کرد."},
    {14, "CowboyDeraz",
     "هدف کابوی عضو تیم دراز بود و هر دو بازیکن از بازی خارج شدند و رأی‌گیری امروز لغو شد."},
    {14, "RealGun", "تفنگ جنگی بود و %1 از بازی خارج شد."},
    {14, "SabotageBackfire", "تفنگ %1 دستکاری شده بود؛ گلوله به خودش برگشت و از بازی خارج شد."},
    {14, "CowboyCity",
     "هدف کابوی عضو تیم شهروندان بود و کابوی به‌تنهایی از بازی خارج شد و رأی‌گیری امروز لغو شد."},
    {14, "TerroristRevealed",
     "%1 تروریست بود و می‌تواند یک بازیکن را به همراه خود از بازی خارج کند."},
    {14, "NoTerrorTarget", "تروریست بازیکنی را جهت ترور انتخاب نکرد."},
    {14, "LinkCollapsed", "شب گذشته مرگ لینک ماسونی رخ داد."},
    {16, "BowDeflected", "هدف سپر داشت؛ در بازی ماند و کمان به او منتقل شد."},
    {16, "BowDeraz", "هدف کمان از تیم اهریمن بود و از بازی خارج شد."},
    {16, "BowCity", "هدف کمان از تیم روشنایی بود و از بازی خارج شد."},
    {16, "BowTarget", "%1، %2 را هدف کمان قرار داد."},
    {16, "DirectDefender", "%1 مستقیماً وارد دفاعیه شد."},
    {16, "BowDeclined", "صاحب کمان از شلیک منصرف شد و کمان از بازی خارج شد."},
    {16, "BowHit", "شلیک توسط صاحب کمان انجام شد."},
    {16, "DuelApproved", "دوئل بین %1 و %2 توسط اعضای انجمن تأیید شد."},
    {16, "DuelDeclined", "دوئل بین %1 و %2 توسط اعضای انجمن تأیید نشد."},
};

const Sentence* Find(std::span<const Sentence> sentences, int scenarioId, const QString& kind) {
    const auto sentence = std::ranges::find_if(
        sentences, [&](const Sentence& each) { return each.scenarioId == scenarioId && kind == each.kind; });
    return sentence != sentences.end() ? &*sentence : nullptr;
}

QString Fill(QString text, const QStringList& seats) {
    for (qsizetype place = 0; place < 2; ++place) {
        const QString mark = QString("%%1").arg(place + 1);
        if (text.contains(mark) && seats.value(place).isEmpty())
            return {};
        text.replace(mark, seats.value(place));
    }
    return text;
}

QString NamesOf(const QList<int>& seats) {
    QStringList names;
    for (const int seat : seats)
        names += SeatName(seat);
    return names.join(" و ");
}

} // namespace

QString SideName(const QString& side, int scenarioId) {
    if (side == u"Deraz")
        return scenarioId == 13 ? "درباریان" : scenarioId == 16 ? "اهریمن" : "دراز";
    if (side == u"City")
        return scenarioId == 13 ? "رعایا" : scenarioId == 16 ? "روشنایی" : "شهروندان";
    return side == u"Independent" ? "مستقل" : QString();
}

QString ResultSentence(int scenarioId, DetailValue result, const ScenarioCatalogState& catalog) {
    const QString kind = result["Kind"].Text();
    const QString target = result["Target"].Seat();
    const std::optional<bool> flag = result["Flag"].Flag() ? result["Flag"].Flag() : result["Positive"].Flag();
    const std::optional<int> value = result["Value"].Number();
    const auto is = [&](int scenario, const char* name) { return scenarioId == scenario && kind == name; };

    if (const Sentence* sentence = Find(Results, scenarioId, kind)) {
        if (sentence->ifNot && !flag)
            return {};
        return Fill(sentence->ifNot && !*flag ? sentence->ifNot : sentence->text, {target});
    }
    if (is(9, "MotSnowResult") && flag)
        return (target.isEmpty() ? "" : target + "؛ ") + "نتیجه گلوله برفی: " + (*flag ? "دراز" : "شهروند");
    if (const auto errors = result["Errors"].Number(); is(12, "DentistError") && errors)
        return "تعداد خطاهای ثبت‌شده: " + QString::number(*errors);
    if (is(13, "DarbarTracking") && result["Targets"].IsList()) {
        const QString trackers = NamesOf(result["Targets"].Seats());
        return trackers.isEmpty() ? "شب گذشته هیچ بازیکنی شما را هدف نگرفت."
                                  : trackers + " شب گذشته شما را هدف گرفتند.";
    }
    if (is(17, "GeneralCode") && (value == 1 || value == 2))
        return Fill(QString("%1 ژنرال بناپارت است و کد ") + (value == 1 ? "یک" : "دو") +
                        " را برای شما انتخاب کرده است.",
                    {result["Actor"].Seat()});
    const auto* role = is(17, "RoleChanged") && value ? catalog.TryGetRole(scenarioId, *value) : nullptr;
    return role && !role->Name.isEmpty() ? "نقش شما به " + role->Name + " تغییر کرد." : QString();
}

QString FactSentence(int scenarioId, DetailValue fact) {
    const QString kind = fact["Kind"].Text();
    const QString detail = fact["Detail"].Text();
    QStringList seats;
    for (const int seat : fact["Targets"].Seats())
        seats += SeatName(seat);
    if (seats.isEmpty())
        seats += fact["Target"].Seat();

    if (kind == u"SideRevealed") {
        const QString side = scenarioId == 10 || scenarioId == 14 ? SideName(detail, scenarioId) : QString();
        return side.isEmpty() ? QString() : Fill("%1 عضو تیم " + side + " بود.", seats);
    }
    const char* notice = scenarioId == 10   ? "KapoNotice"
                         : scenarioId == 14 ? "FramassonNotice"
                         : scenarioId == 16 ? "ShahnameNotice"
                                            : nullptr;
    if (!notice || kind != notice)
        return {};
    if (scenarioId == 16 && detail == u"LinkedDeath")
        return (seats.first().isEmpty() ? "رستم" : seats.first() + " (رستم)") +
               " به‌دلیل پیوند مرگ از بازی خارج شد.";
    const Sentence* sentence = Find(Facts, scenarioId, detail);
    return sentence ? Fill(sentence->text, seats) : QString();
}

} // namespace Dravelin::NewScenariosClient
