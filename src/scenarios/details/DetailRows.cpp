#include "scenarios/details/DetailRows.h"

#include <map>

namespace Dravelin::NewScenariosClient {
namespace {

QString StatusOf(DetailValue gift) {
    const QString state = gift["State"].Text();
    const auto is = [&](const char* name) { return state == name || gift[name].Flag() == true; };
    return is("Used") || gift["Fired"].Flag() == true ? "استفاده‌شده"
           : is("Burned")                             ? "سوخته"
           : is("Expired")                            ? "پایان‌یافته"
           : state == u"Returned"                     ? "برگشته"
           : state == u"Deactivated"                  ? "غیرفعال"
           : state == u"Reserved"                     ? "ثبت‌شده"
                                                      : "دریافت‌شده";
}

} // namespace

QString SeatNumbers(const std::set<int>& seats) {
    QStringList numbers;
    for (const int seat : seats)
        numbers += QString::number(seat + 1);
    return numbers.join("، ");
}

void DetailRows::Add(const QString& label, const QString& text, const QList<int>& images) {
    if (m_rows.size() < MostRows && !text.isEmpty())
        m_rows += {label, text, images};
}

void DetailRows::Seats(const QString& label, const QList<int>& seats) {
    QStringList names;
    for (const int seat : seats)
        names += SeatName(seat);
    Add(label, names.join("، "));
}

void DetailRows::Flag(const QString& label, DetailValue flag, const QString& ifTrue, const QString& ifFalse) {
    if (const auto value = flag.Flag())
        Add(label, *value ? ifTrue : ifFalse);
}

void DetailRows::Gift(const QString& label, DetailValue gift) {
    if (!gift.IsObject())
        return;
    const QString holder = gift[gift["Recipient"].Number() ? "Recipient" : "Owner"].Seat();
    Add(label, (holder.isEmpty() ? "" : holder + "؛ ") + StatusOf(gift));
}

void DetailRows::Pair(const QString& label, DetailValue first, DetailValue second) {
    if (!first.Seat().isEmpty() && !second.Seat().isEmpty())
        Add(label, first.Seat() + " و " + second.Seat());
}

void DetailRows::Votes(const QString& label, DetailValue votes) {
    for (const auto& [seat, count] : votes.BySeat())
        if (const auto number = count.Number())
            Add(label, SeatName(seat) + ": " + QString::number(*number));
}

void DetailRows::VoterChoices(const QString& label, DetailValue choices) {
    std::map<int, std::set<int>> votersOf;
    for (const auto& [voter, choice] : choices.BySeat())
        if (!choice.Seat().isEmpty())
            votersOf[*choice.Number()].insert(voter);
    for (const auto& [choice, voters] : votersOf)
        Add(label, QString("%1: %2؛ رأی دهندگان: %3")
                       .arg(SeatName(choice), QString::number(voters.size()), SeatNumbers(voters)));
}

} // namespace Dravelin::NewScenariosClient
