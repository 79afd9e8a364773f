#include "protocol/assistant/MessageInputValidator.h"

namespace Dravelin::Assistant::MessageInputValidator {

bool TryCountCharacters(QStringView text, int& count) {
    count = 0;
    for (qsizetype index = 0; index < text.size(); ++index, ++count) {
        if (!text[index].isSurrogate())
            continue;
        if (text[index].isLowSurrogate() || ++index == text.size() || !text[index].isLowSurrogate())
            return false;
    }
    return true;
}

bool TryValidate(const QString& text, QString& error) {
    int count = 0;
    if (!TryCountCharacters(text, count))
        error = "متن پیام دارای نویسه نامعتبر است.";
    else if (count > MaxCharacters)
        error = "متن پیام نباید بیشتر از ۵۰۰ کاراکتر باشد.";
    else if (text.trimmed().isEmpty())
        error = "لطفاً متن پیام یا یک دستور را وارد کنید.";
    else if (HasControls(text, u"\t\n\r"))
        error = "نویسه کنترلی نامعتبر در پیام وجود دارد.";
    else
        error.clear();
    return error.isEmpty();
}

bool HasControls(QStringView text, QStringView allowed) {
    return std::ranges::any_of(text, [&](QChar character) {
        return character.category() == QChar::Other_Control && !allowed.contains(character);
    });
}

} // namespace Dravelin::Assistant::MessageInputValidator
