#include "core/Json.h"

#include <unordered_map>

namespace Dravelin {

namespace {

constexpr qsizetype LongestPath = 100;

/// Builds a document from the parser's events, holding it to the options.
class DocumentBuilder : public nlohmann::json_sax<Json> {
public:
    DocumentBuilder(const QByteArray& text, const JsonOptions& options) : m_text(text), m_options(options) {}

    Json TakeDocument() { return std::move(m_document); }

    bool null() override { return Add(nullptr); }
    bool boolean(bool value) override { return Add(value); }
    bool number_integer(number_integer_t value) override { return Add(value); }
    bool number_unsigned(number_unsigned_t value) override { return Add(value); }
    bool number_float(number_float_t value, const string_t&) override { return Add(value); }
    bool string(string_t& value) override { return Add(value); }
    bool binary(binary_t&) override { return false; }
    bool start_object(size_t) override { return Open(); }
    bool start_array(size_t) override { return Open(); }

    bool key(string_t& name) override {
        m_open.back().names.push_back(name);
        return true;
    }

    bool end_array() override {
        Json array(std::move(m_open.back().values));
        m_open.pop_back();
        return Add(std::move(array));
    }

    bool end_object() override {
        Container closed = std::move(m_open.back());
        m_open.pop_back();

        // Filled as the vector it is: inserting by name would walk all members for each one.
        Json object = Json::object();
        Json::object_t::Container& members = object.get_ref<Json::object_t&>();
        members.reserve(closed.names.size());
        std::unordered_map<std::string, size_t> places;
        for (size_t index = 0; index < closed.names.size(); ++index) {
            const auto [place, isNew] = places.try_emplace(Identity(closed.names[index]), members.size());
            if (isNew)
                members.emplace_back(std::move(closed.names[index]), std::move(closed.values[index]));
            else if (m_options.duplicates == JsonOptions::Duplicates::LastWins)
                members[place->second].second = std::move(closed.values[index]);
            else
                FailOnRepeated(closed.names[index]);
        }
        return Add(std::move(object));
    }

    bool parse_error(size_t position, const std::string&, const Json::exception&) override {
        const QByteArray before = m_text.left(qsizetype(position) - 1);
        throw JsonError(QString("The text is not JSON at line %1, byte %2.")
                            .arg(before.count('\n') + 1)
                            .arg(before.size() - before.lastIndexOf('\n'))
                            .toStdString());
    }

private:
    struct Container {
        std::vector<std::string> names;
        Json::array_t values;
    };

    [[noreturn]] void FailOnRepeated(const std::string& name) const {
        QStringList path;
        for (const Container& container : m_open)
            if (!container.names.empty())
                path += QString::fromStdString(container.names.back());
        path += QString::fromStdString(name);
        // Whoever sends the document chooses the names, so they are cut, and their line breaks escaped.
        throw JsonError(WriteJson(path.join('.').right(LongestPath)).toStdString() + " stands there twice.");
    }

    std::string Identity(const std::string& name) const {
        if (m_options.duplicates != JsonOptions::Duplicates::RejectedIgnoringCase)
            return name;
        return QString::fromStdString(name).toCaseFolded().toStdString();
    }

    bool Open() {
        if (std::ssize(m_open) >= m_options.maxDepth)
            throw JsonError("The document is nested too deeply.");
        m_open.emplace_back();
        return true;
    }

    bool Add(Json value) {
        if (m_open.empty())
            m_document = std::move(value);
        else
            m_open.back().values.push_back(std::move(value));
        return true;
    }

    const QByteArray& m_text;
    const JsonOptions& m_options;
    std::vector<Container> m_open;
    Json m_document;
};

} // namespace

Json ParseJson(const QByteArray& utf8, const JsonOptions& options) {
    if (utf8.size() > options.maxBytes)
        throw JsonError("The document is too long.");
    // The parser would take a zero byte for the end, and overlook what follows it.
    if (utf8.contains('\0'))
        throw JsonError("The text holds a zero byte.");
    DocumentBuilder builder(utf8, options);
    Json::sax_parse(utf8.begin(), utf8.end(), &builder, Json::input_format_t::json, true, options.allowComments);
    return builder.TakeDocument();
}

QByteArray WriteJson(const Json& value, int indent) {
    return QByteArray::fromStdString(value.dump(indent, ' ', false, Json::error_handler_t::replace));
}

} // namespace Dravelin
