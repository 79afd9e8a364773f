#include "talk/controls/ReportRecorder.h"

#include "core/Files.h"
#include "core/Rest.h"
#include "net/NetworkManager.h"
#include "settings/GameState.h"
#include "shell/UIManager.h"
#include "talk/room/ZVoip.h"
#include "ui/Toast.h"

#include <QDir>
#include <QLocale>

namespace Dravelin {

QML_COMPONENT(ReportRecorder)

void ReportRecorder::OnCreated() {
    connect(NetworkManager::instance->roomEvents, &RoomEvents::left, this, &ReportRecorder::Finish);
    connect(ZVoip::instance, &ZVoip::heard, this, [this](int seat, const QByteArray& datagram) {
        if (const RoomUser* speaker = NetworkManager::instance->MemberAt(seat))
            AddVoip(seat, speaker->Username, datagram);
    });
}

void ReportRecorder::DoRecord() {
    if (IsRecording)
        StopRecord();
    else
        StartRecord();
}

void ReportRecorder::StartRecord() {
    const NetworkManager& network = *NetworkManager::instance;
    if (IsRecording)
        return Toast::Show("در حال ضبط می‌باشد!");
    if (!network.isRuning || !network.roomConnection)
        return Toast::Show("فقط در بازی یا لابی می‌توان ضبط نمایید!");

    const RoomDetails& room = network.roomConnection->roomDetail;
    const auto account = GameState::instance->SignedInAccount();
    recordModel = {.roomName = UIManager::RemoveTag(room.displayName),
                   .roomIdentity = room.roomIdentity.toString(QUuid::WithoutBraces),
                   .creatorUsername = room.CreatorUsername,
                   .creatorDisplayname = room.CreatorDisplayname,
                   .dateRecord = QLocale().toString(QDateTime::currentDateTime(), QLocale::ShortFormat),
                   .recorderUsername = account ? account->Username : QString(),
                   .recorderDisplayname = account ? account->DisplayName : QString()};
    timeRecord = 0;
    m_elapsed = 0;
    m_bytes = 0;
    remainSec = MaxRecord;
    Publish(IsRecording, true);
}

void ReportRecorder::OnFrame() {
    if (!IsRecording)
        return;
    Rest::PutOff();
    m_elapsed += Time::Delta();
    timeRecord = int(m_elapsed / TickSeconds);
    Publish(remainSec, int(std::ceil(MaxRecord - m_elapsed)));
    if (remainSec <= 0)
        StopRecord();
}

void ReportRecorder::Finish() {
    if (IsRecording)
        StopRecord();
}

void ReportRecorder::AddVoip(int roomID, const QString& username, const QByteArray& data) {
    if (!IsRecording || m_bytes + data.size() > MostBytes)
        return;
    m_bytes += data.size();
    auto track = std::ranges::find(recordModel.Tracks, username, &std::pair<QString, RecorderTrack>::first);
    if (track == recordModel.Tracks.end())
        track = recordModel.Tracks.insert(track, {username, {.IdInRoom = roomID}});
    track->second.data[timeRecord] += data;
}

void ReportRecorder::StopRecord() {
    if (!IsRecording)
        return Toast::Show("هیچ ضبطی فعال نمی‌باشد!");
    Publish(IsRecording, false);
    WriteToFile(recordModel.ToBytes());
}

void ReportRecorder::WriteToFile(const QByteArray& data) {
    const QString name = QDateTime::currentDateTime().toString("yyyy-MM-dd  HH-mm-ss-zzz") + ".drv";
    if (ReplaceFile(QDir(DataFolder()).filePath(name), data, {.ownerOnly = true}))
        // The isolates keep the Persian words from turning the parts of the name around.
        Toast::Show("فایل\u2066" + name + "\u2069 ذخیره شد");
    else
        Toast::Show("فایل ضبط ذخیره نشد؛ فضای دستگاه را بررسی کنید.");
}

std::optional<RecoderModel> ReportRecorder::ReadFromFile(const QString& path) {
    const auto bytes = ReadFile(path, 2 * MostBytes);
    return bytes ? RecoderModel::From(*bytes) : std::nullopt;
}

void ReportRecorder::PlayRecorderModel(const std::optional<RecoderModel>& record) {
    if (!record)
        return Toast::Show("خطا در پخش");
    for (const auto& [username, track] : record->Tracks)
        for (const auto& [tick, datagrams] : track.data)
            for (const QByteArray& datagram : datagrams)
                ZVoip::instance->AddvoipToPlayer(datagram, track.IdInRoom);
}

} // namespace Dravelin
