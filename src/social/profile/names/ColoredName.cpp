/*
 * Turns a list of coloured parts into rich text and back. Build checks each part before adding its
 * tags, and measures the whole only at the end. Parse accepts parts only if the text consists of
 * such tags from start to end; otherwise it strips the tags and gives one white part.
 */
#include "social/profile/names/ColoredName.h"

#include <QRegularExpression>

namespace Dravelin {

namespace {

const char* ProblemOf(const NameSegment& part) {
    if (part.Text.trimmed().isEmpty())
        return "متن هر بخش را وارد کنید.";
    if (!ColoredName::IsInPalette(part.Color))
        return "رنگ معتبر انتخاب کنید.";
    // Angle brackets are refused because Parse's pattern ends a part's text at the first one.
    static const QRegularExpression forbidden(R"([\x00-\x1F\x7F-\x9F<>|$^`~*!%])");
    for (qsizetype at = 0; at < part.Text.size(); ++at) {
        const QChar unit = part.Text[at];
        if (!unit.isSurrogate()) {
            if (forbidden.match(unit).hasMatch())
                return "متن دارای نویسهٔ غیرمجاز است.";
            continue;
        }
        // Moves on to the second half of the pair, so the loop then steps over both. The end is
        // tested before that half is read.
        ++at;
        if (!unit.isHighSurrogate() || at == part.Text.size() || !part.Text[at].isLowSurrogate())
            return "متن معتبر نیست.";
    }
    return nullptr;
}

} // namespace

ColoredName::Result ColoredName::Build(const QList<NameSegment>& parts) {
    QString value;
    for (const NameSegment& part : parts) {
        if (const char* problem = ProblemOf(part))
            return {{}, problem};
        value += "<color=#" + part.Color + '>' + part.Text + "</color>";
    }
    if (parts.isEmpty())
        return {{}, "حداقل یک بخش اضافه کنید."};
    // Tags cost 23 characters a part, so one part leaves 97 for its text and two leave 74. The
    // value goes back with the error, so it can still be previewed.
    if (value.size() > Limit)
        return {value, "نام همراه کد رنگ نباید بیشتر از ۱۲۰ نویسه باشد."};
    return {value, {}};
}

QList<NameSegment> ColoredName::Parse(const QString& value) {
    static const QRegularExpression segment("<color=#([0-9a-fA-F]{6})>([^<>]*)</color>");
    static const QRegularExpression tag("<[^>]*>");

    QList<NameSegment> segments;
    qsizetype end = 0;
    while (end < value.size()) {
        // Anchored at the end of the last match; a free search would silently skip text between
        // two parts.
        const auto match =
            segment.match(value, end, QRegularExpression::NormalMatch, QRegularExpression::AnchorAtOffsetMatchOption);
        const QString color = match.captured(1).toUpper();
        if (!match.hasMatch() || !IsInPalette(color))
            break;
        segments.append({match.captured(2), color});
        end = match.capturedEnd();
    }
    // With `<color=#FFFFFF>a</color>b` the loop stops at 24 of 25 characters, so the name becomes
    // the plain part `ab`.
    if (!segments.isEmpty() && end == value.size())
        return segments;

    const QString plain = QString(value).remove(tag);
    return plain.trimmed().isEmpty() ? QList<NameSegment>() : QList{NameSegment{plain, Palette[0]}};
}

} // namespace Dravelin
