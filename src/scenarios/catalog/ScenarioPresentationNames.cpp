#include "scenarios/catalog/ScenarioPresentationNames.h"

#include "protocol/rooms/GameKinds.h"

#include <QRegularExpression>

#include <algorithm>

namespace Dravelin::NewScenariosClient {
namespace {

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
    {11, "day.skip", u"پایان نوبت"},
    {12, "day.skip", u"پایان نوبت"},
    {17, "day.skip", u"پایان نوبت"},
    {18, "day.skip", u"پایان نوبت"},
    {Every, "day.skip", u"رد کردن نوبت"},
    {8, "accept-boss", u"تخصیص رئیس دراز"},
    {8, "appoint-boss", u"تخصیص رئیس دراز"},
    {8, "choose-opponent", u"انتخاب حریف بازپرسی"},
    {8, "counter-shadow", u"قهرمان"},
    {8, "death-link", u"پیوند هانیبال"},
    {8, "detective", u"استعلام کارآگاه"},
    {8, "grant-inquest", u"معمار"},
    {8, "heal", u"نجات پزشک"},
    {8, "inquest-ballot", u"رأی‌گیری بازپرسی"},
    {8, "deraz-shot", u"شلیک دراز"},
    {8, "revenge-shot", u"انتقام‌جو"},
    {8, "shadow", u"سایه"},
    {9, "audit", u"بازجویی آفیسر"},
    {9, "challenge-duel", u"انتخاب حریف دوئل"},
    {9, "discover", u"کشف آفیسر"},
    {9, "duel-vote", u"رأی دوئل"},
    {9, "grant-duel", u"اعطای دوئل"},
    {9, "heal", u"نجات متخصص"},
    {9, "lobby", u"لابی"},
    {9, "deraz-shot", u"شلیک دراز"},
    {9, "push", u"پوش سایه"},
    {9, "ranger-shot", u"شلیک رنجر"},
    {9, "shield", u"شیلد شوالیه"},
    {9, "snowball", u"گلوله برفی"},
    {9, "spell", u"طلسم گادفادر"},
    {9, "watch", u"رصد رنجر"},
    {10, "antidote", u"پادزهر عطار"},
    {10, "antidote-vote", u"رأی پادزهر"},
    {10, "armor", u"زره‌ساز"},
    {10, "bullet-order", u"ترتیب گلوله‌ها"},
    {10, "detective", u"استعلام کارآگاه"},
    {10, "execute", u"جلاد"},
    {10, "heir-target", u"وارث"},
    {10, "kapo-shot", u"تفنگ کاپو"},
    {10, "deraz-shot", u"شلیک دراز"},
    {10, "personal-antidote", u"پادزهر شخصی"},
    {10, "poison", u"زهر عطار"},
    {10, "recruit", u"عضوگیری کدخدا"},
    {10, "trade-sacrifice", u"قربانی سوداگری"},
    {10, "trade-target", u"هدف سوداگری"},
    {10, "trust-target-1", u"تارگت اول معتمد"},
    {10, "trust-target-2", u"تارگت دوم معتمد"},
    {10, "trust-vote", u"رأی اعتماد"},
    {10, "witch", u"جادوگر"},
    {11, "assistant", u"وصیت دستیار"},
    {11, "commissioner", u"استعلام کمیسر"},
    {11, "fire-gun", u"تفنگ جنگی"},
    {11, "guard", u"نگهبان"},
    {11, "gun-recipient", u"گیرنده تفنگ"},
    {11, "heal", u"نجات هیلر"},
    {11, "deraz-shot", u"شلیک دراز"},
    {11, "manson", u"مانسون"},
    {11, "nato", u"حدس نقش"},
    {11, "predict-1", u"پیش‌بینی شات اول"},
    {11, "predict-2", u"پیش‌بینی شات دوم"},
    {11, "psycho-revenge", u"انتخاب سایکو"},
    {11, "seer", u"پیشگو"},
    {11, "taylor-first", u"پیوند تیلور: هدف اول شهر"},
    {11, "taylor-second", u"پیوند تیلور: هدف دوم دراز"},
    {12, "block", u"دکستر"},
    {12, "counter-block", u"محافظ"},
    {12, "dentist-query", u"استعلام دنتیست"},
    {12, "detective", u"استعلام کارآگاه"},
    {12, "fire-gun", u"تفنگ جنگی"},
    {12, "give-gun", u"اهدای تفنگ"},
    {12, "heal-1", u"نجات اول پزشک"},
    {12, "heal-2", u"نجات دوم پزشک"},
    {12, "deraz-shot", u"شلیک دراز"},
    {12, "recruit", u"مذاکره چرچیل"},
    {12, "sniper", u"شلیک اسنایپر"},
    {13, "ambush", u"کمین شمشیر"},
    {13, "conceal", u"مجهول‌سازی ساید"},
    {13, "deceive", u"تحریف استعلام"},
    {13, "elder", u"ریش‌سفید"},
    {13, "grant-gun", u"اهدای تفنگ"},
    {13, "grant-sword", u"اهدای شمشیر"},
    {13, "gun-choice", u"شلیک تفنگ"},
    {13, "gun-target-0", u"انتخاب نامزد تفنگ"},
    {13, "gun-target-1", u"انتخاب نامزد تفنگ"},
    {13, "heal", u"پادزهر طبیب"},
    {13, "inspect", u"استعلام مفتش"},
    {13, "poison", u"سم درباریان"},
    {13, "sabotage", u"خرابکاری تفنگ"},
    {13, "slaughter", u"سلاخی سلطان"},
    {13, "sword", u"شلیک شمشیر"},
    {13, "track", u"گزارش کشیک"},
    {13, "unreachable", u"دسترسی‌ناپذیری"},
    {13, "will", u"اعطای وصیت"},
    {14, "anti-silence", u"کشیش"},
    {14, "cowboy", u"کابوی"},
    {14, "detective", u"استعلام کارآگاه"},
    {14, "fake-gun", u"اهدای تفنگ مشقی"},
    {14, "gun-shot", u"شلیک تفنگ"},
    {14, "heal", u"نجات پزشک"},
    {14, "deraz-shot", u"شلیک دراز"},
    {14, "real-gun", u"اهدای تفنگ جنگی"},
    {14, "recruit", u"دعوت به لینک ماسونی"},
    {14, "sabotage", u"خرابکار"},
    {14, "sacrifice", u"فدایی"},
    {14, "silence", u"ناتاشا"},
    {14, "sniper-shot", u"اسنایپر"},
    {14, "terror-target", u"انتخاب هدف ترور"},
    {15, "betrayal", u"رأی خیانت"},
    {15, "bullet", u"تیر سرباز"},
    {15, "cover-choice", u"انتخاب کاور"},
    {15, "cover-volunteer", u"داوطلب کاور"},
    {15, "election-vote", u"انتخاب نماینده"},
    {15, "exit-vote", u"رأی خروج"},
    {15, "grant-bullet", u"اعطای تیر سرباز"},
    {15, "guide", u"اعطای استعلام"},
    {15, "hack", u"مسدودسازی مجری و هدف"},
    {15, "heal", u"نجات دکتر"},
    {15, "inquiry", u"استعلام اعطایی"},
    {15, "lawyer", u"وکالت"},
    {15, "mine", u"کاشت مین"},
    {15, "mine-victim", u"انتخاب قربانی مین"},
    {15, "nato", u"حدس نقش ناتو"},
    {15, "office-target", u"انتخاب تارگت"},
    {15, "protect", u"محافظت از ترور"},
    {15, "rebel", u"یاغی"},
    {15, "shot", u"شلیک تیم دراز"},
    {16, "boof-feather", u"پر بوف"},
    {16, "bow-fire", u"تصمیم شلیک کمان"},
    {16, "bow-give", u"اعطای کمان"},
    {16, "bow-target", u"کمان آرش"},
    {16, "council-vote", u"رأی انجمن"},
    {16, "duel-select", u"انتخاب حریف دوئل"},
    {16, "feather-decision", u"پر دریافتی"},
    {16, "feather-transfer", u"پر دریافتی"},
    {16, "inquiry-blood", u"استعلام خون"},
    {16, "inquiry-shadow", u"استعلام سایه"},
    {16, "deraz-shot", u"شات اهریمن"},
    {16, "shadow-decision", u"ضربه سایه"},
    {16, "shadow-guess", u"تشخیص رستم"},
    {16, "shadow-mark", u"نشان سایه"},
    {16, "shield", u"سپر"},
    {16, "simorgh-feather", u"پر سیمرغ"},
    {16, "special-exit-vote", u"رأی خروج"},
    {17, "block", u"خوآن"},
    {17, "buy", u"خرید بلانکو"},
    {17, "card-dal", u"دال"},
    {17, "card-dizzy", u"سرگیجه"},
    {17, "card-guess", u"حدس نقش"},
    {17, "card-manisa", u"مانیسا"},
    {17, "card-mirror", u"آینه"},
    {17, "churchill-guess", u"سلاخی چرچیل"},
    {17, "churchill-shot", u"شلیک چرچیل"},
    {17, "fire-gun", u"تفنگ"},
    {17, "general", u"کد ژنرال"},
    {17, "give-fake", u"اهدای تفنگ مشقی"},
    {17, "give-real", u"اهدای تفنگ جنگی"},
    {17, "heal", u"نجات بریجیت"},
    {17, "deraz-shot", u"شلیک دراز"},
    {17, "mark", u"نشانه چرچیل"},
    {17, "officer-guess", u"سلاخی افسر"},
    {17, "officer-shot", u"شلیک افسر"},
    {17, "pablo-guess", u"سلاخی پابلو"},
    {17, "protect", u"مصونیت چارلی"},
    {17, "select-card", u"انتخاب کارت حرکت آخر"},
    {18, "choose-plan", u"انتخاب طرح دفاعیه"},
    {18, "compare", u"استعلام رابط"},
    {18, "evil-block", u"مهار هدیه زیو"},
    {18, "fire-gun", u"شلیک تفنگ زیو"},
    {18, "give-gun", u"اهدای تفنگ زیو"},
    {18, "heal", u"نجات پزشک"},
    {18, "deraz-shot", u"شلیک دراز"},
    {18, "proposal-direction", u"جهت رأی‌گیری"},
    {18, "proposal-first", u"مدافع اول"},
    {18, "proposal-origin", u"آغازکننده رأی"},
    {18, "proposal-second", u"مدافع دوم"},
    {18, "slaughter", u"سلاخی"},
    {18, "special-vote", u"رأی خروج"},
    {18, "trade", u"سوداگری"},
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
