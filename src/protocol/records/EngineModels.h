#pragma once

#include <QDateTime>
#include <QString>

#include <optional>

/// The older form of the time token: year, month, day, hour, minute and second of the local time, joined by "|", in
/// Base64.
namespace Dravelin::EngineModels {

QString GenerateToken(const QDateTime& time);
/// Whether the token's time lies within five minutes of now.
bool CheckToken(const QString& token);
/// None unless the text is six numbers, joined by "|", that make a date and a time.
std::optional<QDateTime> StringToDateTime(const QString& text);
/// The Base64 of the text's UTF-8 bytes.
QString ConvertStringToBase46(const QString& text);

} // namespace Dravelin::EngineModels
