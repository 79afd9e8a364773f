/*
 * Makes random codes and keeps the newest for each number with its time, from which both the wait
 * before another message and the code's expiry are worked out.
 */
#include "localserver/backend/SmsOutbox.h"

#include "core/Time.h"

#include <QRandomGenerator>

namespace Dravelin::Local {

namespace {

constexpr double PauseSeconds = 30;
constexpr double ValidSeconds = 600;

} // namespace

QString SmsOutbox::SendDigits(const QString& mobile, int count) {
    QString digits;
    while (digits.size() < count)
        digits += QString::number(QRandomGenerator::system()->bounded(10));
    // Stored before `onSent` runs, so a listener can already read it through `LastTo`. An earlier
    // code stops counting.
    m_sent[mobile] = {digits, Time::Real()};
    if (onSent)
        onSent(mobile, digits);
    return digits;
}

int SmsOutbox::SecondsToWait(const QString& mobile) const {
    const auto sent = m_sent.find(mobile);
    // Rounds up, so 12.4 seconds after sending it says 18, not 17.
    return sent == m_sent.end() ? 0 : std::max(0, int(std::ceil(sent->time + PauseSeconds - Time::Real())));
}

QString SmsOutbox::LastTo(const QString& mobile) const {
    const Sent sent = m_sent.value(mobile);
    return Time::Real() - sent.time <= ValidSeconds ? sent.secret : QString();
}

} // namespace Dravelin::Local
