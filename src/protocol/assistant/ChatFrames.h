#pragma once

#include <QByteArray>

#include <optional>

namespace Dravelin::Assistant {

/// The framing of the assistant's messages over TCP: a length of 4 bytes, the highest first, and so many bytes of JSON.
class ChatFrames {
public:
    static QByteArray ToFrame(const QByteArray& json);

    void Add(const QByteArray& bytes) { m_received += bytes; }
    /// The next message, once it is there whole. Throws a DataFormatError for a length that no message has.
    std::optional<QByteArray> Take();
    bool HasPart() const { return !m_received.isEmpty(); }

private:
    QByteArray m_received;
};

} // namespace Dravelin::Assistant
