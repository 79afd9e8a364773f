#pragma once

#include "scenarios/details/DetailValue.h"
#include "scenarios/details/InteractionDetailsFormatter.h"

#include <set>

namespace Dravelin::NewScenariosClient {

QString SeatNumbers(const std::set<int>& seats);

/// Writes one section of the details. Whatever has no text gets no row.
class DetailRows {
public:
    static constexpr qsizetype MostRows = 512;

    explicit DetailRows(QList<InteractionDetailRow>& rows) : m_rows(rows) {}

    void Add(const QString& label, const QString& text, const QList<int>& images = {});
    void Seat(const QString& label, DetailValue seat) { Add(label, seat.Seat()); }
    void Seats(const QString& label, const QList<int>& seats);
    void Flag(const QString& label, DetailValue flag, const QString& ifTrue, const QString& ifFalse);
    /// Only where the flag is true.
    void Mark(const QString& label, DetailValue flag, const QString& text) { Flag(label, flag, text, {}); }

    /// What somebody has been given, and what has become of it.
    void Gift(const QString& label, DetailValue gift);
    void Pair(const QString& label, DetailValue first, DetailValue second);
    /// How many votes each seat has.
    void Votes(const QString& label, DetailValue votes);
    /// How many votes each seat has, and whose, from what each voter chose.
    void VoterChoices(const QString& label, DetailValue choices);

private:
    QList<InteractionDetailRow>& m_rows;
};

} // namespace Dravelin::NewScenariosClient
