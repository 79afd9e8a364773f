#pragma once

#include <QByteArray>
#include <QString>

#include <optional>

namespace Dravelin::PrivateChat {

/// An emoji or a sticker that is a whole message.
struct ChatMedia {
    bool IsEmoji = false;
    /// The emoji's number, or the sticker's pack.
    int Id = 0;
    /// The key of its picture in the delivered catalogue.
    QString AssetKey;
};

/// The text of a message as it travels. An emoji or a sticker is written as a tag, which no other text is.
namespace ChatMediaText {
inline constexpr int MaximumBytes = 65536;

/// These two throw a std::logic_error for a picture that no tag can name: it would arrive as words.
QString Emoji(int id);
QString Sticker(int pack, const QString& key);
/// Nothing for an ordinary text.
std::optional<ChatMedia> TryParse(const QString& text);

/// Throws a std::invalid_argument for a text that is empty, is broken or takes more than `maxBytes`.
QByteArray Encode(const QString& text, int maxBytes = MaximumBytes);
/// What cannot be read is a text that says so.
QString Decode(const QByteArray& payload);
} // namespace ChatMediaText

} // namespace Dravelin::PrivateChat
