#include "localserver/game/TableTalk.h"

#include "localserver/rooms/Room.h"
#include "protocol/messages/MessageGame.h"

namespace Dravelin::Local {
namespace {

constexpr std::array Greetings = {
    "سلام به همه، شب خوبی داشته باشیم!",     "من شهروندم، خیالتان راحت.",
    "امشب فقط گوش می‌دهم.", "سلام! حواسم به همه‌تان هست.",
    "بیایید این دست را تمیز ببریم.",         "چای آماده است، شروع کنیم."};
constexpr std::array Accusations = {"من به %1 مشکوکم.", "%1 خیلی ساکت است؛ چرا؟",
                                    "حرف‌های %1 با هم نمی‌خواند.", "رای امروز من %1 است.",
                                    "%1 دارد چیزی را پنهان می‌کند."};
constexpr std::array Praises = {"به نظرم %1 شهروند است.", "من به %1 اعتماد دارم.", "%1 درست می‌گوید."};
constexpr std::array Defences = {"اشتباه می‌کنید، من با شهرم!",
                                 "اگر من بروم شهر می‌بازد.", "یک روز دیگر به من فرصت بدهید."};
constexpr std::array LastWords = {"فردا می‌فهمید چه کردید.", "بازی خوبی بود؛ موفق باشید.",
                                  "حواستان به ساکت‌ها باشد."};

constexpr int EmojiCount = 8;

} // namespace

double SecondsFor(Speech speech, const TalkTime& clocks) {
    const QMap<Speech, int> milliseconds{{Speech::Introduction, clocks.timeMoarefe},
                                         {Speech::Turn, clocks.timeTurnNormal},
                                         {Speech::Challenge, clocks.timeChalenge},
                                         {Speech::Defence, clocks.timeDefaiie},
                                         {Speech::LastWord, clocks.timeKalamAkhar}};
    return milliseconds[speech] / 1000.0;
}

Remark RemarkOf(const Player& speaker, Speech speech, Cast& cast) {
    if (speech == Speech::Introduction)
        return {Greetings[speaker.seat % Greetings.size()]};
    if (speech == Speech::Defence)
        return {cast.AnyOf(Defences)};
    if (speech == Speech::LastWord)
        return {cast.AnyOf(LastWords)};
    if (Player* suspect = cast.SuspectOf(speaker); suspect && cast.Chance(0.75))
        return {cast.AnyOf(Accusations), suspect, true};
    const Players others = cast.Living([&](const Player& other) { return &other != &speaker; });
    if (others.isEmpty())
        return {};
    Player* trusted = cast.AnyOf(others);
    return {cast.AnyOf(Praises), trusted, false};
}

void ReactAtRandom(Room& room, Cast& cast, int speaker) {
    for (const Player* listener : cast.Living(std::not_fn(&Player::isPerson))) {
        if (listener->seat == speaker || !cast.Chance(0.15))
            continue;
        const int seat = listener->seat;
        if (cast.Chance(0.25))
            room.TellAll(MessageGame::CreateMessageEmoji(seat, (seat + speaker) % EmojiCount));
        else
            room.Judge(seat, cast.Chance(0.6));
    }
}

} // namespace Dravelin::Local
