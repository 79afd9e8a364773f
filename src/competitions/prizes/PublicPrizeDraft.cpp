#include "competitions/prizes/PublicPrizeDraft.h"

#include "core/Cancellation.h"

#include <QHash>
#include <QSet>

namespace Dravelin::Competitions {

namespace {

constexpr int MostPlayers = 16;
constexpr qint64 MostDiamonds = std::numeric_limits<int>::max();

struct StoredPrize {
    int Rank = 0;
    std::optional<QUuid> ItemId;
    PrizeType Type{};
    std::optional<int> CardId;
    std::optional<int> ImageCode;
    std::optional<QString> CardName;
    std::optional<QString> Title;
    qint64 Diamonds = 0;

    static void Fields(auto& self, auto&& field) {
        field("rank", self.Rank);
        field("prizeItemId", self.ItemId);
        field("prizeType", self.Type);
        field("cardId", self.CardId);
        field("imageCode", self.ImageCode);
        field("cardName", self.CardName);
        field("title", self.Title);
        field("diamonds", self.Diamonds);
    }
};

struct StoredPrizes {
    AwardMode awardMode{};
    TieBreakMode tieBreakMode{};
    QList<StoredPrize> prizes;
    RECORD(awardMode, tieBreakMode, prizes | UpTo(MostPlayers))
};

void Demand(bool holds, const char* code) {
    if (!holds)
        throw std::runtime_error(code);
}

bool IsKnown(auto value, auto last) {
    return value >= decltype(value){} && value <= last;
}

bool IsGoodTitle(const QString& title) {
    return title.size() <= 80 && title.toUcs4().size() <= 40 &&
           std::ranges::none_of(title, [](QChar unit) { return unit.category() == QChar::Other_Control; });
}

bool IsGoodPrize(const PublicPrize& prize) {
    return IsKnown(prize.Type, PrizeType::CardAndDiamonds) && prize.Diamonds <= MostDiamonds &&
           (prize.HasDiamonds() ? prize.Diamonds > 0 : prize.Diamonds == 0) && (!prize.HasCard() || prize.CardId) &&
           prize.CardId.value_or(1) >= 1;
}

} // namespace

void PublicPrizeDraft::Validate(bool enforceMinimumDiamondPrize) const {
    Demand(Players >= 4 && Players <= MostPlayers && IsKnown(AwardMode, AwardMode::Winners) &&
               IsKnown(TieBreakMode, TieBreakMode::Judging) && !Prizes.isEmpty() && Prizes.size() <= Players,
           "InvalidPrizeCount");
    QSet<QUuid> ids;
    for (const PublicPrize& prize : Prizes) {
        if (prize.ItemId) {
            Demand(!prize.ItemId->isNull() && !ids.contains(*prize.ItemId), "InvalidPrizeIdentity");
            ids.insert(*prize.ItemId);
        }
        Demand(!enforceMinimumDiamondPrize || prize.Type != PrizeType::Diamonds || prize.Diamonds < 0 ||
                   prize.Diamonds >= MinimumDiamondOnlyPrize,
               "DiamondPrizeBelowMinimum");
        Demand(IsGoodPrize(prize), "InvalidPrize");
        Demand(IsGoodTitle(prize.Title), "InvalidTitle");
    }
}

Json PublicPrizeDraft::Body(bool edit) const {
    Validate();
    Json list = Json::array();
    for (const PublicPrize& prize : Prizes) {
        const QString title = prize.HasCard() ? prize.Title.trimmed() : QString();
        Json entry{{"rank", list.size() + 1},
                   {"prizeType", prize.Type},
                   {"cardId", prize.HasCard() ? ToJson(prize.CardId) : Json()},
                   {"diamonds", prize.Diamonds},
                   {"title", title.isEmpty() ? Json() : Json(title)}};
        if (edit)
            entry["prizeItemId"] = ToJson(prize.ItemId);
        list.push_back(std::move(entry));
    }
    return list;
}

PublicPrizeDraft PublicPrizeDraft::FromPrizes(const Json& value, int players) {
    const auto stored = FromJson<StoredPrizes>(value, {.complete = true});
    PublicPrizeDraft draft{.Players = players, .AwardMode = stored.awardMode, .TieBreakMode = stored.tieBreakMode};
    for (const StoredPrize& prize : stored.prizes) {
        Demand(prize.Rank == draft.Prizes.size() + 1, "Invalid prize ranks.");
        draft.Prizes.append({prize.ItemId, prize.Type, prize.CardId, prize.ImageCode, prize.CardName.value_or(""),
                             prize.Title.value_or(""), prize.Diamonds});
    }
    draft.Validate(false);
    return draft;
}

qint64 PublicPrizeDraft::Number(const QString& value) {
    const QString typed = value.trimmed();
    qint64 number = 0;
    for (const QChar sign : typed) {
        const ushort unit = sign.unicode();
        const int digit = unit >= u'۰' && unit <= u'۹'   ? unit - u'۰'
                          : unit >= u'٠' && unit <= u'٩' ? unit - u'٠'
                                                         : unit - u'0';
        Demand(digit >= 0 && digit <= 9, "InvalidAmount");
        number = number * 10 + digit;
        Demand(number <= MostDiamonds, "InvalidAmount");
    }
    Demand(!typed.isEmpty(), "InvalidAmount");
    return number;
}

QString PublicPrizeDraft::Error(const QString& code) {
    static const QHash<QString, QString> texts = [] {
        const QList<std::pair<QStringList, QString>> table{
            {{"TooManyPrizes", "InvalidPrizeCount"}, "حداقل یک جایزه و حداکثر به تعداد بازیکنان رقابت تعریف کنید."},
            {{"RoomCreationFailed", "RoomsFull"}, "اتاق ساخته نشد؛ وضعیت بازپرداخت بودجه را بررسی کنید."},
            {{"InvalidPrize", "InvalidAmount"}, "کارت و مقدار الماس هر جایزه را بررسی کنید."},
            {{"Pending", "Timeout"}, "نتیجهٔ درخواست هنوز قطعی نیست؛ وضعیت همان درخواست را بررسی کنید."},
            {{"PreparationRetired"},
             "آماده‌سازی قبلی بسته شده؛ ابتدا وضعیت بودجه را بررسی کنید."},
            {{"StartDeferred"},
             "شروع رقابت عمومی پس از تکمیل اتصال پایان بازی فعال می‌شود."},
            {{"PrizeVersionConflict", "StateConflict", "ContextVersionConflict"},
             "وضعیت لابی تغییر کرده؛ ابتدا تازه‌سازی کنید."},
            {{"IntentExpired", "ConfigurationChanged", "QuoteExpired", "QuoteStale"},
             "تنظیمات یا قیمت تغییر کرده؛ قیمت نهایی را دوباره محاسبه کنید."},
            {{"InvalidTitle"}, "عنوان جایزه حداکثر ۴۰ نویسه باشد."},
            {{"PermissionDenied"},
             "فقط پرداخت‌کنندهٔ اولیه اجازهٔ این تغییر را دارد."},
            {{"NotConnected"}, "اتصال به گیم‌سرور برقرار نیست."},
            {{"RoomNameExists"},
             "اتاقی با این نام از قبل موجود است؛ فهرست اتاق‌ها را بررسی کنید."},
            {{"Unavailable"}, "رقابت عمومی روی این سرور فعال نیست."},
            {{"DiamondPrizeBelowMinimum"}, "حداقل جایزه الماس باید ۱۵۰۰ عدد باشد."},
            {{"BaseCostUnsupported"}, "فعلاً هزینهٔ پایهٔ اتاق و طرح انتخابی برای رقابت عمومی باید صفر باشد."},
            {{"InsufficientBalance"}, "الماس کافی برای رزرو این جوایز ندارید."}};
        QHash<QString, QString> byCode;
        for (const auto& [codes, text] : table)
            for (const QString& known : codes)
                byCode.insert(known, text);
        return byCode;
    }();
    return texts.value(code, "درخواست انجام نشد؛ اطلاعات را بررسی و دوباره تلاش کنید.");
}

QString PublicPrizeDraft::CodeOf(const std::exception& failure) {
    return dynamic_cast<const OperationCancelled*>(&failure) ? QString("Pending") : QString(failure.what());
}

} // namespace Dravelin::Competitions
