#pragma once

#include "engine/scene/Component.h"
#include "voice/record/RecoderModel.h"

namespace Dravelin {

/// Records up to a minute of the room's voice, as the player hears it, for a report of abuse. The main scene holds the
/// one instance.
class ReportRecorder : public Component {
    Q_OBJECT
    SCENE_INSTANCE(ReportRecorder, instance)
    Q_PROPERTY(bool isRecording MEMBER IsRecording NOTIFY published)
    /// In whole seconds.
    SHOWN_VALUE(int, remainSec, MaxRecord)

public:
    static constexpr int MaxRecord = 60;
    static constexpr double TickSeconds = 0.02;
    /// Speech beyond it is left out.
    static constexpr qsizetype MostBytes = 32 * 1024 * 1024;

    bool IsRecording = false;
    RecoderModel recordModel;
    int timeRecord = 0;

    Q_INVOKABLE void DoRecord();
    void StartRecord();
    void StopRecord();
    /// One datagram of the older voice that the player is given to hear. Main thread only.
    void AddVoip(int roomID, const QString& username, const QByteArray& data);

    /// None for a file that holds no record.
    static std::optional<RecoderModel> ReadFromFile(const QString& path);
    static void PlayRecorderModel(const std::optional<RecoderModel>& record);

protected:
    void OnCreated() override;
    void OnFrame() override;
    void OnQuitting() override { Finish(); }

private:
    /// Saves what there is, if anything is being recorded.
    void Finish();
    void WriteToFile(const QByteArray& data);

    double m_elapsed = 0;
    qsizetype m_bytes = 0;
};

} // namespace Dravelin
