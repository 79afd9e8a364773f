#pragma once

#include <QString>

/// What may be sent as the text of a message.
namespace Dravelin::Assistant::MessageInputValidator {

constexpr int MaxCharacters = 500;

/// Counts code points. False when the text is not well-formed UTF-16; then `count` tells how many came before.
bool TryCountCharacters(QStringView text, int& count);
/// When false, `error` is for the player.
bool TryValidate(const QString& text, QString& error);
/// Whether it holds a control character that is not among `allowed`.
bool HasControls(QStringView text, QStringView allowed = {});

} // namespace Dravelin::Assistant::MessageInputValidator
