#include "protocol/messages/Fields.h"

#include "protocol/rooms/GameKinds.h"

namespace Dravelin {
namespace {

bool FitsLetter(QStringView field, char letter) {
    if (letter == 't')
        return true;
    if (letter == 'b')
        return ParseFlag(field).has_value();
    const std::optional<int> number = ParseInteger(field);
    switch (number ? letter : 0) {
    case 'i': return true;
    case 'n': return *number >= 0;
    case 's': return Seats::IsSeat(*number);
    case 'p': return *number > 0 && *number <= 0xFFFF;
    default: return false;
    }
}

} // namespace

QStringView SplitFields(QStringView text, char16_t separator, Fields& fields) {
    fields.clear();
    // Most messages are a few characters long: a plain walk beats a call to indexOf.
    const char16_t* const last = text.utf16() + text.size();
    const char16_t* end = std::find(text.utf16(), last, separator);
    const QStringView head(text.utf16(), end);
    while (end != last) {
        const char16_t* const begin = end + 1;
        end = std::find(begin, last, separator);
        fields.append(QStringView(begin, end));
    }
    return head;
}

QStringList ToStringList(const Fields& fields) {
    QStringList list;
    list.reserve(fields.size());
    for (const QStringView field : fields)
        list.append(field.toString());
    return list;
}

std::optional<int> ParseInteger(QStringView field) {
    const bool isNegative = field.startsWith(u'-');
    const QStringView digits = field.sliced(isNegative);
    if (digits.isEmpty() || digits.size() > 10)
        return std::nullopt;
    qint64 value = 0;
    for (const QChar digit : digits) {
        if (digit < u'0' || digit > u'9')
            return std::nullopt;
        value = value * 10 + (digit.unicode() - u'0');
    }
    if (isNegative)
        value = -value;
    return std::in_range<int>(value) ? std::optional(int(value)) : std::nullopt;
}

std::optional<bool> ParseFlag(QStringView field) {
    if (field.compare(u"True", Qt::CaseInsensitive) == 0)
        return true;
    if (field.compare(u"False", Qt::CaseInsensitive) == 0)
        return false;
    return std::nullopt;
}

bool FitsShape(const Fields& fields, const char* shape, FurtherFields further) {
    qsizetype next = 0;
    bool mayEnd = false;
    for (; *shape; ++shape) {
        if (*shape == '*')
            return true;
        if (*shape == '!')
            return next == fields.size();
        if (*shape == '[')
            mayEnd = true;
        else if (next == fields.size())
            return mayEnd;
        else if (!FitsLetter(fields[next++], *shape))
            return false;
    }
    return next == fields.size() || further == FurtherFields::PassedOver;
}

void AppendField(QString& message, char16_t separator, QStringView text) {
    message += separator;
    // Only in-game commands travel inside another message.
    const char16_t outer = separator == u'`' ? u'^' : separator;
    message += text.toString().remove(separator).remove(outer);
}

void AppendField(QString& message, char16_t separator, const char* text) {
    AppendField(message, separator, QString::fromUtf8(text));
}

void AppendField(QString& message, char16_t separator, const QStringList& texts) {
    for (const QString& text : texts)
        AppendField(message, separator, text);
}

void AppendField(QString& message, char16_t separator, int number) {
    message += separator;
    message += QString::number(number);
}

void AppendField(QString& message, char16_t separator, bool flag) {
    AppendField(message, separator, flag ? "True" : "False");
}

} // namespace Dravelin
