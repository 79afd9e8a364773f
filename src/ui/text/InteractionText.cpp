#include "ui/text/InteractionText.h"

#include "ui/text/TextChunks.h"

#include <QColor>
#include <QVarLengthArray>

#include <algorithm>
#include <array>
#include <cmath>

namespace Dravelin {
namespace {

constexpr int SmallestSize = 12;
constexpr int LargestSize = 64;
/// The size that stands for the label's own.
constexpr int OwnSize = 36;

struct NamedColour {
    QStringView name;
    QStringView value;
};

constexpr NamedColour Colors[] = {
    {u"aqua", u"#00FFFF"},    {u"black", u"#000000"},    {u"blue", u"#0000FF"},      {u"brown", u"#A52A2A"},
    {u"cyan", u"#00FFFF"},    {u"darkblue", u"#00008B"}, {u"fuchsia", u"#FF00FF"},   {u"green", u"#00FF00"},
    {u"grey", u"#808080"},    {u"gray", u"#808080"},     {u"lightblue", u"#ADD8E6"}, {u"lime", u"#00FF00"},
    {u"magenta", u"#FF00FF"}, {u"maroon", u"#800000"},   {u"navy", u"#000080"},      {u"olive", u"#808000"},
    {u"orange", u"#FF8000"},  {u"purple", u"#A020F0"},   {u"red", u"#FF0000"},       {u"silver", u"#C0C0C0"},
    {u"teal", u"#008080"},    {u"white", u"#FFFFFF"},    {u"yellow", u"#FFFF00"},
};

bool AsciiLetter(QChar unit) {
    return (unit >= u'a' && unit <= u'z') || (unit >= u'A' && unit <= u'Z');
}

bool HexDigit(QChar unit) {
    return QStringView(u"0123456789abcdefABCDEF").contains(unit);
}

QStringView Unquote(QStringView value) {
    const bool quoted =
        value.size() >= 2 && value.front() == value.back() && (value.front() == u'"' || value.front() == u'\'');
    return quoted ? value.sliced(1, value.size() - 2) : value;
}

std::optional<QString> TryColor(QStringView value) {
    for (const NamedColour& colour : Colors) {
        if (value.compare(colour.name, Qt::CaseInsensitive) == 0)
            return colour.value.toString();
    }
    if ((value.size() == 7 || value.size() == 9) && value.front() == u'#' &&
        std::ranges::all_of(value.sliced(1), HexDigit))
        return value.toString().toUpper();
    return std::nullopt;
}

/// One of the four opening tags that are allowed, with its value in canonical form.
struct Opening {
    QString name;
    QString value;

    QString text() const { return '<' + name + (value.isEmpty() ? QString() : '=' + value) + '>'; }
};

std::optional<Opening> TryOpening(QStringView body) {
    const qsizetype equals = body.indexOf(u'=');
    const QString name = (equals < 0 ? body : body.first(equals)).toString().toLower();
    if (equals < 0)
        return name == u"b" || name == u"i" ? std::optional(Opening{name}) : std::nullopt;

    const QStringView value = Unquote(body.sliced(equals + 1));
    if (name == u"color") {
        if (const auto colour = TryColor(value))
            return Opening{name, *colour};
    } else if (name == u"size") {
        bool parsed = false;
        const int size = value.toInt(&parsed);
        if (parsed)
            return Opening{name, QString::number(std::clamp(size, SmallestSize, LargestSize))};
    }
    return std::nullopt;
}

/// The text being made, with the tags that are open in it.
class Output {
public:
    explicit Output(qsizetype length) { m_text.reserve(length + 64); }

    void copy(QChar unit) {
        if (unit == u'<' || unit == u'>')
            m_copiedBrackets.append(m_text.size());
        m_text += unit;
    }

    void applyTag(QStringView body) {
        if (body.front() == u'/')
            return Close(std::max<qsizetype>(m_open.lastIndexOf(body.sliced(1).toString().toLower()), 0));

        const auto opening = TryOpening(body);
        if (!opening || m_open.size() == InteractionText::MaximumOpenTags)
            return Close(0);
        m_text += opening->text();
        m_open.append(opening->name);
    }

    /// Dropping or closing a tag can make a new one of the text around it; such a bracket becomes a look-alike. What
    /// a bracket opens depends only on what follows it, so one pass from the end finds them all.
    QString finish() {
        Close(0);
        for (auto at = m_copiedBrackets.crbegin(); at != m_copiedBrackets.crend(); ++at) {
            if (InteractionText::TryTag(m_text, *at))
                m_text[*at] = m_text[*at] == u'<' ? u'‹' : u'›';
        }
        return m_text;
    }

private:
    void Close(qsizetype first) {
        while (m_open.size() > first)
            m_text += "</" + m_open.takeLast() + '>';
    }

    QString m_text;
    QStringList m_open;
    QVarLengthArray<qsizetype> m_copiedBrackets;
};

/// Styled text knows seven sizes, as factors of the label's own.
int NearestStyledSize(int size) {
    constexpr std::array factors{0.7, 0.8, 1.0, 1.2, 1.5, 2.0, 2.4};
    const auto nearest = std::ranges::min_element(factors, {}, [&](double f) { return std::abs(OwnSize * f - size); });
    return int(nearest - factors.begin()) + 1;
}

double Luminance(const QColor& colour) {
    const auto linear = [](double part) {
        return part <= 0.04045 ? part / 12.92 : std::pow((part + 0.055) / 1.055, 2.4);
    };
    return 0.2126 * linear(colour.redF()) + 0.7152 * linear(colour.greenF()) + 0.0722 * linear(colour.blueF());
}

/// Every label stands on a dark ground, so a colour loses its alpha and is made as light as pure red at the least.
QString Readable(QStringView canonical) {
    constexpr double darkest = 0.21;
    const auto lighter = [](int part) { return std::min(255, part + 8); };
    QColor colour = QColor::fromString(canonical.first(7));
    while (Luminance(colour) < darkest)
        colour.setRgb(lighter(colour.red()), lighter(colour.green()), lighter(colour.blue()));
    return colour.name().toUpper();
}

std::optional<QString> StyledTag(QStringView body, bool oneSize) {
    if (body == u"/b" || body == u"/i")
        return '<' + body.toString() + '>';
    if (body == u"/color" || body == u"/size")
        return "</font>";

    const auto opening = TryOpening(body);
    if (!opening)
        return std::nullopt;
    if (opening->name == u"size")
        return QString("<font size=\"%1\">").arg(NearestStyledSize(oneSize ? OwnSize : opening->value.toInt()));
    if (opening->name == u"color")
        return "<font color=\"" + Readable(opening->value) + "\">";
    return opening->text();
}

} // namespace

QString InteractionText::WithPersianLetters(const QString& text) {
    QString kept = text.left(MaximumInputLength);
    if (text.size() > MaximumInputLength && kept.back().isHighSurrogate())
        kept.chop(1);
    kept.removeIf([](QChar unit) { return !unit.isSpace() && IsMisleading(unit.unicode()); });
    return kept.replace(u'\u0643', u'\u06A9').replace(u'\u064A', u'\u06CC');
}

std::optional<InteractionText::Tag> InteractionText::TryTag(QStringView text, qsizetype start) {
    if (start < 0 || start + 1 >= text.size() || (text[start] != u'<' && text[start] != u'>'))
        return std::nullopt;
    const QChar opening = text[start];
    const QChar closing = opening == u'<' ? u'>' : u'<';

    const qsizetype name = start + (text[start + 1] == u'/' ? 2 : 1);
    if (name >= text.size() || !AsciiLetter(text[name]))
        return std::nullopt;

    const qsizetype limit = std::min(text.size(), start + MaximumTagLength + 2);
    for (qsizetype at = name + 1; at < limit; ++at) {
        const QChar unit = text[at];
        if (unit == closing && !text[at - 1].isSpace())
            return Tag{at, text.sliced(start + 1, at - start - 1)};
        if (unit == closing || unit == opening || unit == u'\n' || unit == u'\r')
            break;
    }
    return std::nullopt;
}

QString InteractionText::WithCanonicalTags(const QString& input, bool rich) {
    Output output(input.size());
    for (qsizetype at = 0; at < input.size(); ++at) {
        if (const auto tag = TryTag(input, at)) {
            at = tag->end;
            if (rich)
                output.applyTag(tag->body);
        } else {
            output.copy(input[at]);
        }
    }
    return output.finish();
}

QString InteractionText::RichName(const QString& text) {
    return Format(text, !HasSplitLetterRunInRtl(Normalize(text), false));
}

QString InteractionText::RichNameForUiText(const QString& text) {
    return Format(text, !HasSplitLetterRunInRtl(Normalize(text), true));
}

QString InteractionText::RichSentence(const QString& text) {
    const QString input = WithPersianLetters(text);
    return FromRight(WithCanonicalTags(input, !HasSplitLetterRunInRtl(input, false)));
}

QString InteractionText::PlainSentence(const QString& text) {
    return FromRight(WithCanonicalTags(WithPersianLetters(text), false));
}

QString InteractionText::Quoted(const QString& name) {
    constexpr qsizetype longest = 60;
    return "«\u2068" + Shortened(Plain(name).simplified(), longest) + "\u2069»";
}

QString InteractionText::FromRight(const QString& text) {
    const auto isPersian = [](QChar unit) { return unit.direction() == QChar::DirAL; };
    const auto isLetter = [](QChar unit) { return unit.isLetter(); };
    if (std::ranges::none_of(text, isPersian))
        return text;
    // Each line needs a mark of its own, or the full stop before it would go to the wrong side of a Latin name. One
    // without letters, such as a telephone number, keeps its order; the sanitiser would take isolates out again.
    QStringList lines = text.split(u'\n');
    for (QString& line : lines) {
        if (!line.isRightToLeft())
            line = std::ranges::any_of(line, isLetter) ? u'\u200F' + line : "\u200F\u200E" + line + u'\u200F';
    }
    return lines.join(u'\n');
}

QString InteractionText::ToStyledText(const QString& sanitised, bool oneSize) {
    QString styled;
    for (qsizetype at = 0; at < sanitised.size(); ++at) {
        const auto tag = TryTag(sanitised, at);
        if (const auto markup = tag ? StyledTag(tag->body, oneSize) : std::nullopt) {
            styled += *markup;
            at = tag->end;
            continue;
        }
        switch (const QChar unit = sanitised[at]; unit.unicode()) {
        case u'<': styled += u"&lt;"; break;
        case u'>': styled += u"&gt;"; break;
        case u'&': styled += u"&amp;"; break;
        case u'\n': styled += u"<br>"; break;
        default: styled += unit;
        }
    }
    return styled;
}

bool InteractionText::IsMisleading(char32_t character) {
    const QChar::Category category = QChar::category(character);
    return category == QChar::Other_Control || category == QChar::Other_PrivateUse ||
           (character >= 0x202A && character <= 0x202E) || (character >= 0x2066 && character <= 0x2069) ||
           character == 0x200B || character == 0x2060 || character == 0xFEFF;
}

bool InteractionText::IsRtlCharacter(QChar unit) {
    const char16_t code = unit.unicode();
    return (code >= 0x0590 && code <= 0x08FF) || (code >= 0xFB1D && code <= 0xFDFF) ||
           (code >= 0xFE70 && code <= 0xFEFC) || code == 0x200F;
}

bool InteractionText::HasSplitLetterRunInRtl(QStringView text, bool latinOnly) {
    bool afterTag = false;
    bool runOpen = false;
    bool runIsRtl = false;
    bool split = false;
    bool sawRtl = false;
    for (qsizetype at = 0; at < text.size(); ++at) {
        if (const auto tag = TryTag(text, at)) {
            at = tag->end;
            afterTag = true;
            continue;
        }
        const QChar unit = text[at];
        const bool rtl = IsRtlCharacter(unit);
        const bool continuesRun = runOpen && (unit.isLetter() ? rtl == runIsRtl : unit.isMark());
        split |= afterTag && continuesRun && !(latinOnly && runIsRtl);
        sawRtl |= rtl;
        if (split && sawRtl)
            return true;

        if (unit.isLetter())
            runIsRtl = rtl;
        runOpen = unit.isLetter() || continuesRun;
        afterTag = false;
    }
    return false;
}

} // namespace Dravelin
