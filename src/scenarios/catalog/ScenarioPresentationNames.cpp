#include "scenarios/catalog/ScenarioPresentationNames.h"

#include "scenarios/catalog/ScenarioId.h"

#include <QRegularExpression>

#include <algorithm>

namespace Dravelin::NewScenariosClient {
namespace {

using namespace ScenarioId;

constexpr int Every = 0;

struct Title {
    int scenarioId;
    const char* ability;
    QStringView title;
};

constexpr Title Titles[] = {
    {Every, "day.challenge.grant", u"چالش"},
    {Every, "day.challenge.request", u"چالش"},
    {Every, "day.guest.choose", u"صحبت در دفاعیه"},
    {Every, "day.guest.volunteer", u"صحبت در دفاعیه"},
    {Every, "day.inquiry", u"استعلام وضعیت"},
    {Every, "day.report.answer", u"گزارش بازیکن"},
    {Every, "day.report.open", u"گزارش بازیکن"},
    {Every, "day.vote", u"رأی‌گیری"},
    {Jarah, "day.skip", u"پایان نوبت"},
    {Dentist, "day.skip", u"پایان نوبت"},
    {Elclasico, "day.skip", u"پایان نوبت"},
    {Zive, "day.skip", u"پایان نوبت"},
    {Every, "day.skip", u"رد کردن نوبت"},
    {Hanibal, "accept-boss", u"تخصیص رئیس دراز"},
    {Hanibal, "appoint-boss", u"تخصیص رئیس دراز"},
    {Hanibal, "choose-opponent", u"انتخاب حریف بازپرسی"},
    {Hanibal, "counter-shadow", u"قهرمان"},
    {Hanibal, "death-link", u"پیوند هانیبال"},
    {Hanibal, "detective", u"استعلام کارآگاه"},
    {Hanibal, "grant-inquest", u"معمار"},
    {Hanibal, "heal", u"نجات پزشک"},
    {Hanibal, "inquest-ballot", u"رأی‌گیری بازپرسی"},
    {Hanibal, "deraz-shot", u"شلیک دراز"},
    {Hanibal, "revenge-shot", u"انتقام‌جو"},
    {Hanibal, "shadow", u"سایه"},
    {Motekhases, "audit", u"بازجویی آفیسر"},
    {Motekhases, "challenge-duel", u"انتخاب حریف دوئل"},
    {Motekhases, "discover", u"کشف آفیسر"},
    {Motekhases, "duel-vote", u"رأی دوئل"},
    {Motekhases, "grant-duel", u"اعطای دوئل"},
    {Motekhases, "heal", u"نجات متخصص"},
    {Motekhases, "lobby", u"لابی"},
    {Motekhases, "deraz-shot", u"شلیک دراز"},
    {Motekhases, "push", u"پوش سایه"},
    {Motekhases, "ranger-shot", u"شلیک رنجر"},
    {Motekhases, "shield", u"شیلد شوالیه"},
    {Motekhases, "snowball", u"گلوله برفی"},
    {Motekhases, "spell", u"طلسم گادفادر"},
    {Motekhases, "watch", u"رصد رنجر"},
    {Kapo, "antidote", u"پادزهر عطار"},
    {Kapo, "antidote-vote", u"رأی پادزهر"},
    {Kapo, "armor", u"زره‌ساز"},
    {Kapo, "bullet-order", u"ترتیب گلوله‌ها"},
    {Kapo, "detective", u"استعلام کارآگاه"},
    {Kapo, "execute", u"جلاد"},
    {Kapo, "heir-target", u"وارث"},
    {Kapo, "kapo-shot", u"تفنگ کاپو"},
    {Kapo, "deraz-shot", u"شلیک دراز"},
    {Kapo, "personal-antidote", u"پادزهر شخصی"},
    {Kapo, "poison", u"زهر عطار"},
    {Kapo, "recruit", u"عضوگیری کدخدا"},
    {Kapo, "trade-sacrifice", u"قربانی سوداگری"},
    {Kapo, "trade-target", u"هدف سوداگری"},
    {Kapo, "trust-target-1", u"تارگت اول معتمد"},
    {Kapo, "trust-target-2", u"تارگت دوم معتمد"},
    {Kapo, "trust-vote", u"رأی اعتماد"},
    {Kapo, "witch", u"جادوگر"},
    {Jarah, "assistant", u"وصیت دستیار"},
    {Jarah, "commissioner", u"استعلام کمیسر"},
    {Jarah, "fire-gun", u"تفنگ جنگی"},
    {Jarah, "guard", u"نگهبان"},
    {Jarah, "gun-recipient", u"گیرنده تفنگ"},
    {Jarah, "heal", u"نجات هیلر"},
    {Jarah, "deraz-shot", u"شلیک دراز"},
    {Jarah, "manson", u"مانسون"},
    {Jarah, "nato", u"حدس نقش"},
    {Jarah, "predict-1", u"پیش‌بینی شات اول"},
    {Jarah, "predict-2", u"پیش‌بینی شات دوم"},
    {Jarah, "psycho-revenge", u"انتخاب سایکو"},
    {Jarah, "seer", u"پیشگو"},
    {Jarah, "taylor-first", u"پیوند تیلور: هدف اول شهر"},
    {Jarah, "taylor-second", u"پیوند تیلور: هدف دوم دراز"},
    {Dentist, "block", u"دکستر"},
    {Dentist, "counter-block", u"محافظ"},
    {Dentist, "dentist-query", u"استعلام دنتیست"},
    {Dentist, "detective", u"استعلام کارآگاه"},
    {Dentist, "fire-gun", u"تفنگ جنگی"},
    {Dentist, "give-gun", u"اهدای تفنگ"},
    {Dentist, "heal-1", u"نجات اول پزشک"},
    {Dentist, "heal-2", u"نجات دوم پزشک"},
    {Dentist, "deraz-shot", u"شلیک دراز"},
    {Dentist, "recruit", u"مذاکره چرچیل"},
    {Dentist, "sniper", u"شلیک اسنایپر"},
    {Darbar, "ambush", u"کمین شمشیر"},
    {Darbar, "conceal", u"مجهول‌سازی ساید"},
    {Darbar, "deceive", u"تحریف استعلام"},
    {Darbar, "elder", u"ریش‌سفید"},
    {Darbar, "grant-gun", u"اهدای تفنگ"},
    {Darbar, "grant-sword", u"اهدای شمشیر"},
    {Darbar, "gun-choice", u"شلیک تفنگ"},
    {Darbar, "gun-target-0", u"انتخاب نامزد تفنگ"},
    {Darbar, "gun-target-1", u"انتخاب نامزد تفنگ"},
    {Darbar, "heal", u"پادزهر طبیب"},
    {Darbar, "inspect", u"استعلام مفتش"},
    {Darbar, "poison", u"سم درباریان"},
    {Darbar, "sabotage", u"خرابکاری تفنگ"},
    {Darbar, "slaughter", u"سلاخی سلطان"},
    {Darbar, "sword", u"شلیک شمشیر"},
    {Darbar, "track", u"گزارش کشیک"},
    {Darbar, "unreachable", u"دسترسی‌ناپذیری"},
    {Darbar, "will", u"اعطای وصیت"},
    {Faramason, "anti-silence", u"کشیش"},
    {Faramason, "cowboy", u"کابوی"},
    {Faramason, "detective", u"استعلام کارآگاه"},
    {Faramason, "fake-gun", u"اهدای تفنگ مشقی"},
    {Faramason, "gun-shot", u"شلیک تفنگ"},
    {Faramason, "heal", u"نجات پزشک"},
    {Faramason, "deraz-shot", u"شلیک دراز"},
    {Faramason, "real-gun", u"اهدای تفنگ جنگی"},
    {Faramason, "recruit", u"دعوت به لینک ماسونی"},
    {Faramason, "sabotage", u"خرابکار"},
    {Faramason, "sacrifice", u"فدایی"},
    {Faramason, "silence", u"ناتاشا"},
    {Faramason, "sniper-shot", u"اسنایپر"},
    {Faramason, "terror-target", u"انتخاب هدف ترور"},
    {Namayande, "betrayal", u"رأی خیانت"},
    {Namayande, "bullet", u"تیر سرباز"},
    {Namayande, "cover-choice", u"انتخاب کاور"},
    {Namayande, "cover-volunteer", u"داوطلب کاور"},
    {Namayande, "election-vote", u"انتخاب نماینده"},
    {Namayande, "exit-vote", u"رأی خروج"},
    {Namayande, "grant-bullet", u"اعطای تیر سرباز"},
    {Namayande, "guide", u"اعطای استعلام"},
    {Namayande, "hack", u"مسدودسازی مجری و هدف"},
    {Namayande, "heal", u"نجات دکتر"},
    {Namayande, "inquiry", u"استعلام اعطایی"},
    {Namayande, "lawyer", u"وکالت"},
    {Namayande, "mine", u"کاشت مین"},
    {Namayande, "mine-victim", u"انتخاب قربانی مین"},
    {Namayande, "nato", u"حدس نقش ناتو"},
    {Namayande, "office-target", u"انتخاب تارگت"},
    {Namayande, "protect", u"محافظت از ترور"},
    {Namayande, "rebel", u"یاغی"},
    {Namayande, "shot", u"شلیک تیم دراز"},
    {Shahname, "boof-feather", u"پر بوف"},
    {Shahname, "bow-fire", u"تصمیم شلیک کمان"},
    {Shahname, "bow-give", u"اعطای کمان"},
    {Shahname, "bow-target", u"کمان آرش"},
    {Shahname, "council-vote", u"رأی انجمن"},
    {Shahname, "duel-select", u"انتخاب حریف دوئل"},
    {Shahname, "feather-decision", u"پر دریافتی"},
    {Shahname, "feather-transfer", u"پر دریافتی"},
    {Shahname, "inquiry-blood", u"استعلام خون"},
    {Shahname, "inquiry-shadow", u"استعلام سایه"},
    {Shahname, "deraz-shot", u"شات اهریمن"},
    {Shahname, "shadow-decision", u"ضربه سایه"},
    {Shahname, "shadow-guess", u"تشخیص رستم"},
    {Shahname, "shadow-mark", u"نشان سایه"},
    {Shahname, "shield", u"سپر"},
    {Shahname, "simorgh-feather", u"پر سیمرغ"},
    {Shahname, "special-exit-vote", u"رأی خروج"},
    {Elclasico, "block", u"خوآن"},
    {Elclasico, "buy", u"خرید بلانکو"},
    {Elclasico, "card-dal", u"دال"},
    {Elclasico, "card-dizzy", u"سرگیجه"},
    {Elclasico, "card-guess", u"حدس نقش"},
    {Elclasico, "card-manisa", u"مانیسا"},
    {Elclasico, "card-mirror", u"آینه"},
    {Elclasico, "churchill-guess", u"سلاخی چرچیل"},
    {Elclasico, "churchill-shot", u"شلیک چرچیل"},
    {Elclasico, "fire-gun", u"تفنگ"},
    {Elclasico, "general", u"کد ژنرال"},
    {Elclasico, "give-fake", u"اهدای تفنگ مشقی"},
    {Elclasico, "give-real", u"اهدای تفنگ جنگی"},
    {Elclasico, "heal", u"نجات بریجیت"},
    {Elclasico, "deraz-shot", u"شلیک دراز"},
    {Elclasico, "mark", u"نشانه چرچیل"},
    {Elclasico, "officer-guess", u"سلاخی افسر"},
    {Elclasico, "officer-shot", u"شلیک افسر"},
    {Elclasico, "pablo-guess", u"سلاخی پابلو"},
    {Elclasico, "protect", u"مصونیت چارلی"},
    {Elclasico, "select-card", u"انتخاب کارت حرکت آخر"},
    {Zive, "choose-plan", u"انتخاب طرح دفاعیه"},
    {Zive, "compare", u"استعلام رابط"},
    {Zive, "evil-block", u"مهار هدیه زیو"},
    {Zive, "fire-gun", u"شلیک تفنگ زیو"},
    {Zive, "give-gun", u"اهدای تفنگ زیو"},
    {Zive, "heal", u"نجات پزشک"},
    {Zive, "deraz-shot", u"شلیک دراز"},
    {Zive, "proposal-direction", u"جهت رأی‌گیری"},
    {Zive, "proposal-first", u"مدافع اول"},
    {Zive, "proposal-origin", u"آغازکننده رأی"},
    {Zive, "proposal-second", u"مدافع دوم"},
    {Zive, "slaughter", u"سلاخی"},
    {Zive, "special-vote", u"رأی خروج"},
    {Zive, "trade", u"سوداگری"},
};

std::optional<QString> Find(int scenarioId, QStringView ability) {
    const auto title = std::ranges::find_if(Titles, [&](const Title& each) {
        return (each.scenarioId == Every || each.scenarioId == scenarioId) &&
               QLatin1StringView(each.ability) == ability;
    });
    return title != std::end(Titles) ? std::optional(title->title.toString()) : std::nullopt;
}

} // namespace

std::optional<QString> ScenarioPresentationNames::TryGetAbilityName(int scenarioId, const QString& ability) {
    if (!GameMode::MayBeNewer(scenarioId))
        return std::nullopt;
    const auto title = Find(scenarioId, ability);
    const qsizetype dot = ability.indexOf(u'.');
    if (title || dot < 1 || ability.startsWith(u"day."))
        return title;
    return Find(scenarioId, QStringView(ability).sliced(dot + 1));
}

QString ScenarioPresentationNames::AbilityName(int scenarioId, const QString& ability) {
    return TryGetAbilityName(scenarioId, ability).value_or(QStringLiteral("عملکرد موفق"));
}

bool ScenarioHistoryPresentation::IsNewArchive(int scenarioId, const QString& works) {
    static const QRegularExpression beginning(
        R"(^\s*\{\s*(?|"Version"\s*:\s*1\s*,\s*"ScenarioId"\s*:\s*(\d+)|"ScenarioId"\s*:\s*(\d+)\s*,\s*"Version"\s*:\s*1)\s*,\s*"Works"\s*:)");
    return GameMode::MayBeNewer(scenarioId) && beginning.match(works).captured(1) == QString::number(scenarioId);
}

} // namespace Dravelin::NewScenariosClient
