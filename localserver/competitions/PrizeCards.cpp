/*
 * Holds the fixed catalogue of prize cards. The list is built once, at the first call of All, and
 * never changes afterwards, so the pointers that Find returns stay valid as long as the list does.
 */
#include "localserver/competitions/PrizeCards.h"

namespace Dravelin::Local::PrizeCards {

namespace {

constexpr int FirstId = 101;

QList<Card> MakeAll() {
    static const QStringList names{"جام قهرمانی",
                                   "پرتو بنفش",
                                   "ستارهٔ سبز",
                                   "شعلهٔ سرخ",
                                   "ماه آبی",
                                   "چکش داور",
                                   "دل مهربان",
                                   "نقاب نقره‌ای",
                                   "تاج زرین",
                                   "شمشیر پهلوان",
                                   "سپر شهر",
                                   "جغد شب",
                                   "چشم بیدار",
                                   "پر سیمرغ",
                                   "کمان آرش",
                                   "تبر جنگل",
                                   "موج خروشان",
                                   "گل سرخ",
                                   "کلاه نیمه‌شب",
                                   "گربهٔ سیاه",
                                   "رد پنهان",
                                   "جادوی شب",
                                   "ذهن برتر",
                                   "نشان دلاوری",
                                   "بازیگر بزرگ",
                                   "دست یاری",
                                   "نگهبان شهر",
                                   "سخنور",
                                   "انفجار آخر",
                                   "صدای شهر"};
    QList<Card> all;
    // Id, image code and price all follow from the position in the names: the first card is 101
    // with image 1 for 100 gems, the eighth is 108 for 800, and the ninth is 109 for 100 again.
    // Prizes refer to a card by its id, so new names belong at the end; one put in between would
    // shift the cards after it.
    for (int number = 0; number < names.size(); ++number)
        all.append({FirstId + number, 1 + number, names[number], 100 * (1 + number % 8)});
    return all;
}

} // namespace

const QList<Card>& All() {
    static const QList<Card> all = MakeAll();
    return all;
}

const Card* Find(std::optional<int> cardId) {
    // An empty cardId equals no number, so it finds nothing.
    const auto found = std::ranges::find(All(), cardId, &Card::cardId);
    return found != All().end() ? &*found : nullptr;
}

} // namespace Dravelin::Local::PrizeCards
