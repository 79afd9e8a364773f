#include "voice/record/RecoderModel.h"

#include <QCborStreamReader>
#include <QCborStreamWriter>

#include <stdexcept>

namespace Dravelin {
namespace {

/// The classes with their fields, in the order in which they are written.
template <class Archive, class Track>
    requires std::same_as<std::remove_const_t<Track>, RecorderTrack>
void Visit(Archive& archive, Track& track) {
    archive.Object("RecorderTrack", 2, [&] {
        archive.Field("data", track.data);
        archive.Field("IdInRoom", track.IdInRoom);
    });
}

template <class Archive, class Model>
    requires std::same_as<std::remove_const_t<Model>, RecoderModel>
void Visit(Archive& archive, Model& record) {
    archive.Object("RecoderModel", 8, [&] {
        archive.Field("roomName", record.roomName);
        archive.Field("roomIdentity", record.roomIdentity);
        archive.Field("creatorUsername", record.creatorUsername);
        archive.Field("creatorDisplayname", record.creatorDisplayname);
        archive.Field("dateRecord", record.dateRecord);
        archive.Field("recorderUsername", record.recorderUsername);
        archive.Field("recorderDisplayname", record.recorderDisplayname);
        archive.Field("Tracks", record.Tracks);
    });
}

class Writer {
public:
    explicit Writer(QByteArray& bytes) : m_writer(&bytes) {}

    void Object(const char* type, int fields, const std::function<void()>& writeFields) {
        m_writer.startArray(2);
        m_writer.append(QLatin1String(type));
        m_writer.startMap(fields);
        writeFields();
        m_writer.endMap();
        m_writer.endArray();
    }
    template <class Value>
    void Field(const char* name, const Value& value) {
        m_writer.append(QLatin1String(name));
        Write(value);
    }

private:
    void Write(const QString& text) { m_writer.append(text); }
    void Write(const QByteArray& bytes) { m_writer.append(bytes); }
    void Write(int number) { m_writer.append(qint64(number)); }
    void Write(const RecorderTrack& track) { Visit(*this, track); }
    void Write(const QByteArrayList& list) {
        m_writer.startArray(list.size());
        for (const QByteArray& bytes : list)
            Write(bytes);
        m_writer.endArray();
    }
    /// Maps and lists of pairs.
    template <class Pairs>
    void Write(const Pairs& pairs) {
        m_writer.startMap(pairs.size());
        for (const auto& [key, value] : pairs) {
            Write(key);
            Write(value);
        }
        m_writer.endMap();
    }

    QCborStreamWriter m_writer;
};

class Reader {
public:
    explicit Reader(const QByteArray& bytes) : m_reader(bytes), m_size(bytes.size()) {}

    bool IsAtEnd() const { return m_reader.currentOffset() == m_size; }

    void Object(const char* type, int, const std::function<void()>& readFields) {
        ReadList([&] {
            Expect(type);
            ReadMap(readFields);
        });
    }
    template <class Value>
    void Field(const char* name, Value& value) {
        Expect(name);
        Read(value);
    }

private:
    static void Require(bool isSound) {
        if (!isSound)
            throw std::runtime_error("This is no record.");
    }
    void Expect(const char* text) {
        QString present;
        Read(present);
        Require(present == QLatin1String(text));
    }
    /// `readAll` must read what is in there to the end.
    void ReadContainer(bool isOne, const std::function<void()>& readAll) {
        Require(isOne && m_reader.enterContainer());
        readAll();
        Require(!m_reader.hasNext() && m_reader.leaveContainer());
    }
    void ReadList(const std::function<void()>& readAll) { ReadContainer(m_reader.isArray(), readAll); }
    void ReadMap(const std::function<void()>& readAll) { ReadContainer(m_reader.isMap(), readAll); }

    template <class Text>
    void ReadChunks(Text& text, QCborStreamReader::StringResult<Text> (QCborStreamReader::*read)()) {
        while (true) {
            // A claimed length takes memory only if the bytes are there.
            Require(m_reader.currentStringChunkSize() <= m_size - m_reader.currentOffset());
            const auto chunk = (m_reader.*read)();
            if (chunk.status == QCborStreamReader::EndOfString)
                return;
            Require(chunk.status == QCborStreamReader::Ok);
            text += chunk.data;
        }
    }
    void Read(QString& text) {
        Require(m_reader.isString());
        ReadChunks(text, &QCborStreamReader::readString);
    }
    void Read(QByteArray& bytes) {
        Require(m_reader.isByteArray());
        ReadChunks(bytes, &QCborStreamReader::readByteArray);
    }
    void Read(int& number) {
        Require(m_reader.isInteger());
        const qint64 value = m_reader.toInteger();
        number = int(value);
        Require(number == value && m_reader.next());
    }
    void Read(RecorderTrack& track) { Visit(*this, track); }
    void Read(QByteArrayList& list) {
        ReadList([&] {
            while (m_reader.hasNext())
                Read(list.emplaceBack());
        });
    }
    void Read(std::map<int, QByteArrayList>& ticks) {
        ReadMap([&] {
            while (m_reader.hasNext()) {
                int tick = 0;
                Read(tick);
                Read(ticks[tick]);
            }
        });
    }
    void Read(std::vector<std::pair<QString, RecorderTrack>>& tracks) {
        ReadMap([&] {
            while (m_reader.hasNext()) {
                auto& [username, track] = tracks.emplace_back();
                Read(username);
                Read(track);
            }
        });
    }

    QCborStreamReader m_reader;
    const qsizetype m_size;
};

} // namespace

QByteArray RecoderModel::ToBytes() const {
    QByteArray bytes;
    Writer writer(bytes);
    Visit(writer, *this);
    return bytes;
}

std::optional<RecoderModel> RecoderModel::From(const QByteArray& bytes) {
    try {
        RecoderModel record;
        Reader reader(bytes);
        Visit(reader, record);
        return reader.IsAtEnd() ? std::optional(record) : std::nullopt;
    } catch (const std::runtime_error&) {
        return std::nullopt;
    }
}

} // namespace Dravelin
