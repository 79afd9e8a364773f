#include "realtime/protocol/MessagePack.h"

#include <QtEndian>

namespace Dravelin::Realtime::MessagePack {
namespace {

constexpr qsizetype MaximumBytes = 64 * 1024 * 1024;
constexpr int MaximumDepth = 500;
/// Each takes more memory than the byte that it came from.
constexpr qsizetype MaximumValues = 2'000'000;

/// Reads one value after the other. That of the JSON library runs out of stack when lists lie a hundred thousand deep,
/// and refuses a map whose keys are numbers, which a newer service may well append.
class Reader {
public:
    explicit Reader(QByteArrayView bytes) : m_rest(bytes) {}

    bool IsAtEnd() const { return m_rest.isEmpty(); }
    Json Value(int depth = 0) {
        if (depth > MaximumDepth || ++m_values > MaximumValues)
            Fail();
        const auto tag = Number<quint8>();
        if (tag < 0x80)
            return tag;
        if (tag < 0x90)
            return Map(tag & 0x0f, depth);
        if (tag < 0xa0)
            return Array(tag & 0x0f, depth);
        if (tag < 0xc0)
            return Text(tag & 0x1f);
        if (tag >= 0xe0)
            return qint8(tag);
        switch (tag) {
        case 0xc0: return {};
        case 0xc2: return false;
        case 0xc3: return true;
        case 0xc4: return Binary(Number<quint8>());
        case 0xc5: return Binary(Number<quint16>());
        case 0xc6: return Binary(Number<quint32>());
        case 0xc7: return Extension(Number<quint8>());
        case 0xc8: return Extension(Number<quint16>());
        case 0xc9: return Extension(Number<quint32>());
        case 0xca: return std::bit_cast<float>(Number<quint32>());
        case 0xcb: return std::bit_cast<double>(Number<quint64>());
        case 0xcc: return Number<quint8>();
        case 0xcd: return Number<quint16>();
        case 0xce: return Number<quint32>();
        case 0xcf: return Number<quint64>();
        case 0xd0: return Number<qint8>();
        case 0xd1: return Number<qint16>();
        case 0xd2: return Number<qint32>();
        case 0xd3: return Number<qint64>();
        case 0xd9: return Text(Number<quint8>());
        case 0xda: return Text(Number<quint16>());
        case 0xdb: return Text(Number<quint32>());
        case 0xdc: return Array(Number<quint16>(), depth);
        case 0xdd: return Array(Number<quint32>(), depth);
        case 0xde: return Map(Number<quint16>(), depth);
        case 0xdf: return Map(Number<quint32>(), depth);
        case 0xc1: Fail();
        // 0xd4 to 0xd8.
        default: return Extension(1 << (tag - 0xd4));
        }
    }

private:
    QByteArrayView Take(qsizetype size) {
        if (size > m_rest.size())
            Fail();
        const QByteArrayView taken = m_rest.first(size);
        m_rest = m_rest.sliced(size);
        return taken;
    }
    template <class T>
    T Number() {
        return qFromBigEndian<T>(Take(sizeof(T)).data());
    }
    Json Text(qsizetype size) {
        const QByteArrayView text = Take(size);
        return std::string(text.begin(), text.end());
    }
    Json Binary(qsizetype size) {
        const QByteArrayView bytes = Take(size);
        return Json::binary(std::vector<quint8>(bytes.begin(), bytes.end()));
    }
    Json Array(qsizetype count, int depth) {
        Json elements = Json::array();
        while (count-- > 0)
            elements.push_back(Value(depth + 1));
        return elements;
    }
    /// No record has a map or an extension, so what is in them is passed over.
    Json Map(qsizetype count, int depth) {
        for (qsizetype left = 2 * count; left > 0; --left)
            Value(depth + 1);
        return Json::object();
    }
    Json Extension(qsizetype size) {
        Take(1 + size);
        return Json::object();
    }

    QByteArrayView m_rest;
    qsizetype m_values = 0;
};

} // namespace

Json Parse(const QByteArray& bytes) {
    if (bytes.size() > MaximumBytes)
        Fail();
    Reader reader(bytes);
    Json value = reader.Value();
    if (!reader.IsAtEnd())
        Fail();
    return value;
}

QByteArray Write(const Json& value) {
    const std::vector<quint8> bytes = Json::to_msgpack(value);
    return {reinterpret_cast<const char*>(bytes.data()), qsizetype(bytes.size())};
}

void Fail() {
    throw DecodeError("The message is not what its type says.");
}

qint64 IntegerOf(const Json& element, qint64 lowest, qint64 highest) {
    const bool fits = element.is_number_unsigned() ? element.get<quint64>() <= quint64(highest)
                                                   : element.is_number_integer() && element.get<qint64>() >= lowest &&
                                                         element.get<qint64>() <= highest;
    if (!fits)
        Fail();
    return element.get<qint64>();
}

QString TextOf(const Json& element) {
    if (!element.is_string())
        Fail();
    return element.get<QString>();
}

QByteArray BytesOf(const Json& element) {
    if (!element.is_binary())
        Fail();
    const Json::binary_t& bytes = element.get_binary();
    return {reinterpret_cast<const char*>(bytes.data()), qsizetype(bytes.size())};
}

} // namespace Dravelin::Realtime::MessagePack
