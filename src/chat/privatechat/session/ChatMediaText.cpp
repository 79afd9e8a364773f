#include "chat/privatechat/session/ChatMediaText.h"

#include <QRegularExpression>
#include <QStringDecoder>

namespace Dravelin::PrivateChat {
namespace {

constexpr qsizetype LongestTag = 250;
constexpr int LargestEmoji = 999'999;

} // namespace

QString ChatMediaText::Emoji(int id) {
    if (id < 0 || id > LargestEmoji)
        throw std::out_of_range("id");
    return QString("[drv-chat:v1:emoji:%1]").arg(id);
}

QString ChatMediaText::Sticker(int pack, const QString& key) {
    const QString tag = QString("[drv-chat:v1:sticker:%1:%2]").arg(pack).arg(key);
    if (!TryParse(tag))
        throw std::invalid_argument("Invalid sticker identity.");
    return tag;
}

std::optional<ChatMedia> ChatMediaText::TryParse(const QString& text) {
    static const QRegularExpression tag(
        R"(\A\[drv-chat:v1:(?:emoji:(0|[1-9][0-9]{0,5})|sticker:([1-9][0-9]{0,5}):(sticker/\2/[a-z0-9/_-]*))\]\z)");
    constexpr qsizetype longestKey = 192;
    const QRegularExpressionMatch match = text.size() <= LongestTag ? tag.match(text) : QRegularExpressionMatch();
    if (!match.hasMatch() || match.capturedLength(3) > longestKey)
        return {};
    if (const QString emoji = match.captured(1); !emoji.isEmpty())
        return ChatMedia{true, emoji.toInt(), "emoji-playback/" + emoji};
    return ChatMedia{false, match.captured(2).toInt(), match.captured(3)};
}

QByteArray ChatMediaText::Encode(const QString& text, int maxBytes) {
    if (text.trimmed().isEmpty())
        throw std::invalid_argument("Empty message.");
    // Half an emoji would arrive as something else.
    if (!text.isValidUtf16())
        throw std::invalid_argument("The text cannot be encoded.");
    const QByteArray bytes = text.toUtf8();
    if (bytes.size() > std::min(MaximumBytes, maxBytes))
        throw std::invalid_argument("Message exceeds the server limit.");
    return bytes;
}

QString ChatMediaText::Decode(const QByteArray& payload) {
    QStringDecoder decoder(QStringDecoder::Utf8, QStringDecoder::Flag::Stateless);
    const QString text = payload.size() <= MaximumBytes ? decoder.decode(payload) : QString();
    return payload.size() > MaximumBytes || decoder.hasError() ? "متن پیام قابل نمایش نیست." : text;
}

} // namespace Dravelin::PrivateChat
