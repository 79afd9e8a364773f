#pragma once

#include <QHash>
#include <QString>

#include <functional>

namespace Dravelin::Local {

/// Stands in for the phone network: it remembers the last secret that was sent to each number. `Backend` owns it.
class SmsOutbox {
public:
    /// Hears of every message; the program prints them.
    std::function<void(const QString& mobile, const QString& secret)> onSent;

    /// Sends so many random digits, and returns them.
    QString SendDigits(const QString& mobile, int count);
    /// Until the number may be sent another message.
    int SecondsToWait(const QString& mobile) const;
    /// Empty when there is none, or it is older than ten minutes.
    QString LastTo(const QString& mobile) const;

private:
    struct Sent {
        QString secret;
        double time = 0;
    };

    QHash<QString, Sent> m_sent;
};

} // namespace Dravelin::Local
