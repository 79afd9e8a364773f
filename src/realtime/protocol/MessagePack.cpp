#include "realtime/protocol/MessagePack.h"

namespace Dravelin::Realtime::MessagePack {
namespace {

constexpr qsizetype MaximumBytes = 64 * 1024 * 1024;
constexpr int MaximumDepth = 500;
/// Each takes more memory than the byte that it came from.
constexpr qsizetype MaximumValues = 2'000'000;

/// Stops the parser before it follows a document too deep or too far.
class Limits : public nlohmann::json_sax<Json> {
public:
    bool null() override { return Count(); }
    bool boolean(bool) override { return Count(); }
    bool number_integer(number_integer_t) override { return Count(); }
    bool number_unsigned(number_unsigned_t) override { return Count(); }
    bool number_float(number_float_t, const string_t&) override { return Count(); }
    bool string(string_t&) override { return Count(); }
    bool binary(binary_t&) override { return Count(); }
    bool start_array(size_t) override { return ++m_depth <= MaximumDepth && Count(); }
    bool end_array() override {
        --m_depth;
        return true;
    }
    /// No message has a map.
    bool start_object(size_t) override { return false; }
    bool key(string_t&) override { return false; }
    bool end_object() override { return false; }
    bool parse_error(size_t, const std::string&, const nlohmann::detail::exception&) override { return false; }

private:
    bool Count() { return ++m_values <= MaximumValues; }

    int m_depth = 0;
    qsizetype m_values = 0;
};

} // namespace

Json Parse(const QByteArray& bytes) {
    Limits limits;
    if (bytes.size() > MaximumBytes ||
        !Json::sax_parse(bytes.begin(), bytes.end(), &limits, Json::input_format_t::msgpack))
        Fail();
    return Json::from_msgpack(bytes.begin(), bytes.end());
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
