#include "core/Record.h"

#include <QRegularExpression>

#include <charconv>
#include <cmath>

namespace Dravelin::Detail {

namespace {

std::string PathOf(const JsonPlace& place) {
    if (!place.parent)
        return {};
    const std::string above = PathOf(*place.parent);
    if (place.name.empty())
        return above + '[' + std::to_string(place.index) + ']';
    return (above.empty() ? above : above + '.') + std::string(place.name);
}

bool EqualIgnoringCase(std::string_view one, std::string_view other) {
    return one.size() == other.size() && qstrnicmp(one.data(), other.data(), one.size()) == 0;
}

template <class Number>
std::optional<Number> NumberInText(const JsonPlace& place) {
    if (!place.binding.converts || !place.value.is_string())
        return std::nullopt;
    const std::string& text = place.value.get_ref<const std::string&>();
    Number number{};
    const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), number);
    return error == std::errc() && end == text.data() + text.size() ? std::optional(number) : std::nullopt;
}

std::optional<qint64> WholeNumber(const JsonPlace& place) {
    constexpr double LargestExact = 1ull << 53;
    const Json& value = place.value;
    if (value.is_number_unsigned() && !std::in_range<qint64>(value.get<quint64>()))
        return std::nullopt;
    if (value.is_number_integer())
        return value.get<qint64>();
    if (value.is_number_float() && place.binding.converts) {
        const double number = value.get<double>();
        if (std::abs(number) <= LargestExact && number == std::trunc(number))
            return qint64(number);
    }
    return NumberInText<qint64>(place);
}

/// The clocks here skip an hour in spring. The server's may not, so a time in that hour is taken an hour later.
QDateTime WallClockTimeIn(const QString& text) {
    if (const QDateTime date = QDateTime::fromString(text, Qt::ISODateWithMs); date.isValid())
        return date;
    const QDateTime later = QDateTime::fromString(text + 'Z', Qt::ISODateWithMs).addSecs(60 * 60);
    return QDateTime(later.date(), later.time());
}

} // namespace

void JsonPlace::Fail(std::string_view problem) const {
    throw JsonError((parent ? '"' + PathOf(*this) + '"' : "The document") + ' ' + std::string(problem) + '.');
}

const Json* JsonPlace::Member(std::string_view memberName) const {
    if (!value.is_object())
        Fail("must be an object");
    const Json* inOtherCase = nullptr;
    for (const auto& [key, member] : value.get_ref<const Json::object_t&>()) {
        if (key == memberName)
            return &member;
        if (binding.anyCase && EqualIgnoringCase(key, memberName))
            inOtherCase = &member;
    }
    return inOtherCase;
}

bool JsonPlace::AsFlag() const {
    if (value.is_boolean())
        return value.get<bool>();
    if (binding.converts) {
        if (value.is_number_integer())
            return value != 0;
        for (const bool flag : {true, false})
            if (value.is_string() && EqualIgnoringCase(value.get_ref<const std::string&>(), flag ? "true" : "false"))
                return flag;
    }
    Fail("must be true or false");
}

qint64 JsonPlace::AsInteger(qint64 lowest, qint64 highest) const {
    const std::optional<qint64> number = WholeNumber(*this);
    if (!number)
        Fail("must be a whole number");
    if (*number < lowest || *number > highest)
        Fail("is out of range");
    return *number;
}

double JsonPlace::AsNumber() const {
    if (value.is_number())
        return value.get<double>();
    const std::optional<double> number = NumberInText<double>(*this);
    if (!number || !std::isfinite(*number))
        Fail("must be a number");
    return *number;
}

void JsonPlace::ReadKey(int& key) const {
    const auto [end, error] = std::from_chars(name.data(), name.data() + name.size(), key);
    if (error != std::errc() || end != name.data() + name.size())
        Fail("must have a whole number as its name");
}

QString JsonPlace::AsText() const {
    if (value.is_string())
        return value.get<QString>();
    if (binding.converts && (value.is_number() || value.is_boolean()))
        return QString::fromStdString(value.dump());
    if (binding.nullTexts && value.is_null())
        return {};
    Fail("must be a text");
}

QDateTime JsonPlace::AsDate() const {
    const QDateTime date = binding.converts ? WallClockTimeIn(AsText()) : InstantIn(value).value_or(QDateTime());
    if (!date.isValid())
        Fail("must be a date");
    return date;
}

QUuid JsonPlace::AsGuid() const {
    const QString text = AsText();
    if (binding.converts)
        return QUuid::fromString(text);
    QString hyphenated = text;
    if ((text.startsWith('{') && text.endsWith('}')) || (text.startsWith('(') && text.endsWith(')')))
        hyphenated = text.sliced(1, text.size() - 2);
    else if (text.size() == 32)
        for (const int place : {8, 13, 18, 23})
            hyphenated.insert(place, '-');
    const QUuid guid = hyphenated.size() == 36 ? QUuid::fromString(hyphenated) : QUuid();
    if (guid.isNull() && hyphenated != QUuid().toString(QUuid::WithoutBraces))
        Fail("must be a GUID");
    return guid;
}

size_t Utf16Length(const std::string& utf8) {
    size_t length = 0;
    for (const unsigned char byte : utf8)
        length += size_t((byte & 0xC0) != 0x80) + size_t(byte >= 0xF0);
    return length;
}

std::optional<QDateTime> InstantIn(const Json& text) {
    static const QRegularExpression form(R"(^\d{4}-\d\d-\d\dT\d\d:\d\d:\d\d(\.\d{1,7})?(Z|[+-]\d\d:\d\d)?\z)");
    if (!text.is_string())
        return std::nullopt;
    const QString written = text.get<QString>();
    const QRegularExpressionMatch match = form.match(written);
    if (!match.hasMatch())
        return std::nullopt;
    const QDateTime date = QDateTime::fromString(match.hasCaptured(2) ? written : written + 'Z', Qt::ISODateWithMs);
    return date.isValid() ? std::optional(date.toUTC()) : std::nullopt;
}

/// The names are as the macro got them: "Id, Title | UpTo(300), Side | Within(0, 2)".
std::string_view TakeName(std::string_view& names) {
    names.remove_prefix(names.find_first_not_of(", "));
    const std::string_view name = names.substr(0, names.find_first_of(", |"));
    size_t end = name.size();
    for (int depth = 0; end < names.size() && (depth > 0 || names[end] != ','); ++end)
        depth += int(names[end] == '(') - int(names[end] == ')');
    names.remove_prefix(end);
    return name;
}

/// By way of its shortest text, so that 0.1f is written as 0.1.
Json FloatToJson(float number) {
    char text[32];
    double widened = number;
    std::from_chars(text, std::to_chars(text, std::end(text), number).ptr, widened);
    return widened;
}

} // namespace Dravelin::Detail
