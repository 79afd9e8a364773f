#include "protocol/records/EngineModels.h"

#include "core/Time.h"

namespace Dravelin::EngineModels {

QString GenerateToken(const QDateTime& time) {
    return ConvertStringToBase46(time.toString("yyyy|M|d|H|m|s"));
}

bool CheckToken(const QString& token) {
    constexpr qint64 freshSeconds = 5 * 60;
    const auto text = QByteArray::fromBase64Encoding(token.toUtf8(), QByteArray::AbortOnBase64DecodingErrors);
    const std::optional<QDateTime> time = text ? StringToDateTime(QString::fromUtf8(*text)) : std::nullopt;
    return time && std::abs(time->secsTo(Time::UtcNow())) <= freshSeconds;
}

std::optional<QDateTime> StringToDateTime(const QString& text) {
    QList<int> numbers;
    for (const QString& part : text.split('|')) {
        bool isNumber = false;
        numbers.append(part.toInt(&isNumber));
        if (!isNumber)
            return std::nullopt;
    }
    if (numbers.size() != 6)
        return std::nullopt;

    const QDate date(numbers[0], numbers[1], numbers[2]);
    const QTime time(numbers[3], numbers[4], numbers[5]);
    if (!date.isValid() || !time.isValid())
        return std::nullopt;
    return QDateTime(date, time);
}

QString ConvertStringToBase46(const QString& text) {
    return QString::fromLatin1(text.toUtf8().toBase64());
}

} // namespace Dravelin::EngineModels
