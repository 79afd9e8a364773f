#pragma once

#include "ui/text/InteractionText.h"

#include <QRegularExpression>

namespace Dravelin::MarkupRules {

/// Whether every tag that the text holds is a canonical one, and properly closed.
inline bool HoldsOnlyAllowedTags(const QString& text) {
    static const QRegularExpression allowed(
        "^(?|(b)|(i)|(color)=#[0-9A-F]{6}(?:[0-9A-F]{2})?|(size)=(?:1[2-9]|[2-5]\\d|6[0-4]))$");
    QStringList open;
    for (qsizetype at = 0; at < text.size(); ++at) {
        const auto tag = InteractionText::TryTag(text, at);
        if (!tag)
            continue;
        const QString body = tag->body.toString();
        if (const auto opening = allowed.match(body); opening.hasMatch())
            open << opening.captured(1);
        else if (open.isEmpty() || body != '/' + open.takeLast())
            return false;
        at = tag->end;
    }
    return open.isEmpty();
}

inline bool HoldsNoTag(const QString& text) {
    for (qsizetype at = 0; at < text.size(); ++at) {
        if (InteractionText::TryTag(text, at))
            return false;
    }
    return true;
}

/// Whether Qt would find another tag in the styled text than those that the client writes.
inline bool IsSafeStyledText(QString styled) {
    static const QRegularExpression tag(R"(</?[bi]>|<br>|</font>|<font (size="[1-7]"|color="#[0-9A-F]{6,8}")>)");
    for (QChar& unit : styled) // Regular expressions refuse half characters.
        unit = unit.isSurrogate() ? u'?' : unit;
    return !styled.remove(tag).contains('<');
}

/// What the sanitiser promises for any input.
inline bool HoldFor(const QString& input) {
    return HoldsNoTag(InteractionText::Plain(input)) && HoldsOnlyAllowedTags(InteractionText::Format(input, true)) &&
           HoldsOnlyAllowedTags(InteractionText::RichName(input)) &&
           IsSafeStyledText(InteractionText::ToStyledText(input));
}

} // namespace Dravelin::MarkupRules
