#include "results/report/ResultsPresentation.h"

#include "api/ApiResult.h"
#include "scenarios/catalog/ScenarioCatalogState.h"
#include "scenarios/catalog/ScenarioPresentationNames.h"
#include "ui/text/InteractionText.h"

#include <QTextBoundaryFinder>

#include <span>

namespace Dravelin::Results::ResultsPresentation {

namespace {

struct Label {
    std::string_view code;
    const char* text;
};

constexpr Label Abilities[] = {
    {"Nato", "ناتویی"},
    {"Curse", "نفرین"},
    {"DerazShot", "شلیک دراز"},
    {"Foresight", "پیشگویی"},
    {"FireRealGun", "شلیک تفنگ واقعی"},
    {"DefuseBomb", "خنثی‌سازی بمب"},
    {"Report", "گزارش"},
    {"FireFakeGun", "شلیک تفنگ مشقی"},
    {"Invite", "دعوت"},
    {"Research", "تحقیق"},
    {"Inquest", "بازپرسی"},
    {"Negotiate", "مذاکره"},
    {"RecruitCity", "جذب شهروند"},
    {"Revive", "احیا"},
    {"Strike", "ضربه"},
    {"ProfessionalShot", "شلیک حرفه‌ای"},
    {"SacrificeDeraz", "قربانی‌کردن دراز"},
    {"PlantBomb", "بمب‌گذاری"},
    {"CommandoShot", "شلیک تکاور"},
    {"DetectiveQuery", "استعلام کارآگاه"},
    {"Deceive", "فریب"},
    {"GiveFakeGun", "اهدای تفنگ مشقی"},
    {"Heal", "نجات پزشک"},
    {"GiveRealGun", "اهدای تفنگ واقعی"},
    {"TakeHostage", "گروگان‌گیری"},
    {"GuessRole", "حدس نقش"},
    {"ReporterQuery", "استعلام خبرنگار"},
    {"Guard", "محافظت"},
    {"ZodiacShot", "شلیک قاتل حرفه‌ای"},
    {"SniperShot", "شلیک تک‌تیرانداز"},
    {"Trade", "معامله"},
    {"Disable", "ازکارانداختن قابلیت"},
};

constexpr Label Rules[] = {
    {"escaped-defence", "عبور از دفاعیه"},
    {"exit-vote-deraz", "رأی خروج به دراز"},
    {"never-defended", "وارد دفاعیه نشدن"},
    {"unique-spectator", "تماشاگران یکتا"},
    {"ability-success", "استفادهٔ موفق از قابلیت نقش"},
    {"disconnect", "قطع اتصال"},
    {"reached-chaos", "رسیدن به کیاس"},
    {"deng-vote-deraz", "رأی دنگ به دراز"},
    {"disconnect-death", "خروج بر اثر قطع اتصال"},
    {"peak-spectators", "بیشترین تماشاگر همزمان"},
    {"nomination-vote-deraz", "رأی دفاعیه به دراز"},
    {"vote-restricted-day", "محدودیت رأیِ اجراشده"},
    {"ability-restricted-day", "محدودیت قابلیتِ اجراشده"},
    {"direct-kick", "حذف مستقیم"},
    {"challenge-received-every-day", "گرفتن چالش در همهٔ روزهای ممکن"},
    {"personal-win", "پیروزی"},
    {"challenge-given-every-day", "دادن چالش در همهٔ روزهای ممکن"},
    {"disciplinary-death", "حذف انضباطی شبانه"},
};

constexpr Label Statistics[] = {
    {"likesGiven", "لایک‌های داده‌شده"},
    {"dislikesGiven", "دیسلایک‌های داده‌شده"},
    {"microphoneOpenCount", "دفعات بازشدن میکروفن"},
    {"supportsGiven", "حمایت‌های ارسال‌شده"},
    {"hatesGiven", "اتهام‌های ارسال‌شده"},
    {"microphoneOpenSeconds", "مدت بازبودن میکروفن (دقیقه:ثانیه)"},
    {"presenceSeconds", "حضور متصل (دقیقه:ثانیه)"},
    {"challengesReceived", "چالش‌های گرفته‌شده"},
    {"challengesGiven", "چالش‌های داده‌شده"},
    {"votesCast", "رأی‌های ثبت‌شده"},
};

/// By number, for when the servers have not named them.
constexpr std::array Scenarios{"تفنگدار", "مذاکره", "بازپرس",   "پدرخوانده", "جک",      "قاتل حرفه‌ای",
                               "فکت",     "شرلوک",  "هانیبال",  "متخصص",     "کاپو",    "جراح",
                               "دنتیست",  "دربار",  "فراماسون", "نماینده",   "شاهنامه", "الکلاسیکو",
                               "زیو"};

constexpr auto NoAnswer = "دریافت اطلاعات انجام نشد؛ اتصال را بررسی و دوباره تلاش کنید.";
constexpr auto NotSignedIn = "اعتبار ورود تأیید نشد؛ دوباره وارد حساب شوید.";

QString Find(std::span<const Label> labels, const QString& code, const char* otherwise) {
    const auto found = std::ranges::find(labels, code.toStdString(), &Label::code);
    return found == labels.end() ? otherwise : found->text;
}

} // namespace

QString Clean(const QString& value) {
    constexpr qsizetype MostUnits = 160;
    QString text;
    bool isTag = false;
    for (const uint character : value.toUcs4()) {
        if (character == '<' || character == '>') {
            isTag = character == '<';
        } else if (isTag) {
            continue;
        } else if (character == '\t' || character == '\n' || character == '\r') {
            text += ' ';
        } else if (!InteractionText::IsMisleading(character)) {
            text += QChar::fromUcs4(character);
            if (text.size() >= MostUnits)
                break;
        }
    }
    return text.isEmpty() ? "—" : text;
}

QString Short(const QString& value, int limit) {
    if (value.size() <= limit)
        return value;
    QTextBoundaryFinder characters(QTextBoundaryFinder::Grapheme, value);
    for (int count = 0; count < limit && characters.position() >= 0; ++count)
        characters.toNextBoundary();
    const qsizetype end = characters.position();
    return end < 0 || end == value.size() ? value : value.first(end) + "…";
}

QString Number(qint64 value) {
    return QString::number(value);
}

QString Duration(qint64 seconds) {
    return QString("%1:%2").arg(seconds / 60).arg(seconds % 60, 2, 10, QChar('0'));
}

QString Kind(const QString& value) {
    return value == "public" ? "رقابت عمومی" : value == "official" ? "رقابت رسمی" : "بازی دوستانه";
}

QString Side(int value) {
    constexpr std::array Sides{"شهر", "دراز", "مستقل"};
    return size_t(value) < Sides.size() ? Sides[size_t(value)] : "بدون ساید";
}

QString Scenario(int id) {
    if (const auto name = NewScenariosClient::ScenarioCatalogState::Combined().TryGetScenarioName(id))
        return Clean(*name);
    return size_t(id) < Scenarios.size() ? Scenarios[size_t(id)] : "سناریو " + Number(id);
}

QString Ability(int scenario, const QString& code) {
    const auto name = NewScenariosClient::ScenarioPresentationNames::TryGetAbilityName(scenario, code);
    return name ? Clean(*name) : Find(Abilities, code, "استفادهٔ موفق از قابلیت نقش");
}

QString Rule(const QString& code) {
    return Find(Rules, code, "سایر امتیازها");
}

QString Stat(const QString& key) {
    return Find(Statistics, key, "آمار");
}

QString PublicState(const QString& state) {
    return state == "Settled"   ? "نهایی شده"
           : state == "Judging" ? "در حال داوری"
                                : "در انتظار نهایی‌سازی";
}

QString Error(const ApiError& error, bool isPrivate) {
    if (error.HttpStatus == 401)
        return NotSignedIn;
    if (error.HttpStatus == 403)
        return isPrivate
                   ? "این بخش فقط برای اعضای ثبت‌شدهٔ همین بازی در دسترس است."
                   : "این عملیات برای حساب شما مجاز نیست.";
    if (error.HttpStatus == 404)
        return "گزارش این بازی هنوز آماده نیست؛ کمی بعد دوباره بررسی کنید.";
    if (error.Kind == ApiErrorKind::Auth)
        return NotSignedIn;
    return error.Kind == ApiErrorKind::Parse ? "پاسخ سرویس قابل نمایش نیست؛ دوباره تلاش کنید." : NoAnswer;
}

} // namespace Dravelin::Results::ResultsPresentation
