#pragma once

#include <QByteArrayList>
#include <QString>

#include <map>
#include <optional>
#include <vector>

namespace Dravelin {

/// What one speaker said while a record ran.
struct RecorderTrack {
    /// By tick, whole datagrams of the older voice as they came.
    std::map<int, QByteArrayList> data;
    int IdInRoom = -1;

    bool operator==(const RecorderTrack&) const = default;
};

/// A stretch of a room's voice, which a player keeps to report abuse.
struct RecoderModel {
    QString roomName;
    QString roomIdentity;
    QString creatorUsername;
    QString creatorDisplayname;
    QString dateRecord;
    QString recorderUsername;
    QString recorderDisplayname;
    /// By user name, whoever spoke first at the head.
    std::vector<std::pair<QString, RecorderTrack>> Tracks;

    bool operator==(const RecoderModel&) const = default;

    /// CBOR that names its classes and fields.
    QByteArray ToBytes() const;
    /// None unless it is one whole record.
    static std::optional<RecoderModel> From(const QByteArray& bytes);
};

} // namespace Dravelin
