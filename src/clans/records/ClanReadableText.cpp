#include "clans/records/ClanReadableText.h"

#include "ui/text/InteractionText.h"

#include <QRegularExpression>

namespace Dravelin::Clans {

namespace {

constexpr QChar NonJoiner(0x200C);
constexpr QChar HamzaAbove(0x0654);

} // namespace

QString ClanReadableText::DisplaySource(const QString& text, bool rich) {
    static const QRegularExpression tagOrSpaces("<[^>]*>| +");
    QString source = rich ? InteractionText::RichNameForUiText(text) : text;
    if (!rich)
        source.replace(NonJoiner, ' ').remove(HamzaAbove);
    QList<qsizetype> narrow;
    for (auto matches = tagOrSpaces.globalMatch(source); matches.hasNext();) {
        const QRegularExpressionMatch match = matches.next();
        if (match.capturedView() == u" " && BesideWord(source, match.capturedStart()))
            narrow.prepend(match.capturedStart());
    }
    for (const qsizetype gap : std::as_const(narrow))
        source.insert(gap, ' ');
    return source;
}

QString ClanReadableText::StyledSource(const QString& text) {
    // Styled text parts the letters of a word whose colour changes, and would show several spaces as one.
    return InteractionText::ToStyledText(DisplaySource(InteractionText::RichName(text), true), true)
        .replace("  ", " &nbsp;");
}

bool ClanReadableText::BesideWord(QStringView source, qsizetype index) {
    qsizetype left = index - 1;
    while (left >= 0 && source[left] == u'>')
        left = source.first(left).lastIndexOf(u'<') - 1;
    if (left >= 0 && source[left].isLetter())
        return true;
    qsizetype right = index + 1;
    while (right < source.size() && source[right] == u'<') {
        const qsizetype end = source.indexOf(u'>', right);
        if (end < 0)
            return false;
        right = end + 1;
    }
    return right < source.size() && source[right].isLetter();
}

} // namespace Dravelin::Clans
