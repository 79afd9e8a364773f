#pragma once

#include "core/MainThread.h"
#include "engine/platform/Platform.h"
#include "tests/support/ScriptedVoiceDevices.h"

#include <QList>

namespace Dravelin {

/// A phone that answers as the test says and remembers what was asked of it.
struct ScriptedPlatform : IPermissions, IDevice, IOutside, IAudioOutput, IPictures {
    bool microphoneGranted = true;
    PermissionAnswer microphoneAnswer = PermissionAnswer::Granted;
    int microphoneRequests = 0;
    bool storageGranted = true;
    PermissionAnswer storageAnswer = PermissionAnswer::Granted;
    int storageRequests = 0;
    QString identifier = "test-device";
    int sdkLevel = -1;
    qint64 freeDiskBytes = qint64(1) << 36;
    QList<QUrl> opened;
    /// When set, clips are decoded and reach the mixer, which the test renders itself.
    bool audible = false;
    int sampleRate = 48'000;
    bool audioResetWorks = true;
    /// What the last Reset wants to be called.
    Action audioChanged;
    QList<AndroidIntent> intents;
    bool internetReachable = true;
    const std::shared_ptr<ScriptedVoiceDevices> voice = std::make_shared<ScriptedVoiceDevices>();
    struct GivenPicture {
        bool isShared;
        QByteArray png;
        QString fileName;
        Finished finished;
    };
    /// What was saved and shared; nothing is answered unless `pictureOutcome` is set.
    QList<GivenPicture> pictures;
    std::optional<PictureOutcome> pictureOutcome;
    int shareCleanUps = 0;

    bool HasMicrophone() const override { return microphoneGranted; }
    void RequestMicrophone(std::function<void(PermissionAnswer)> answered) override {
        ++microphoneRequests;
        microphoneGranted = microphoneAnswer == PermissionAnswer::Granted;
        MainThread::Post([answered, answer = microphoneAnswer] { answered(answer); });
    }
    bool HasStorage() const override { return storageGranted; }
    void RequestStorage(std::function<void(PermissionAnswer)> answered) override {
        ++storageRequests;
        storageGranted = storageAnswer == PermissionAnswer::Granted;
        MainThread::Post([answered, answer = storageAnswer] { answered(answer); });
    }
    QString Identifier() const override { return identifier; }
    int SdkLevel() const override { return sdkLevel; }
    qint64 FreeDiskBytes() const override { return freeDiskBytes; }
    using IOutside::Open;
    void Open(Mixer&) override {}
    void Close() override {}
    bool IsAudible() const override { return audible; }
    int SampleRate() const override { return sampleRate; }
    bool Reset(int, Action changed) override {
        audioChanged = std::move(changed);
        return audioResetWorks;
    }
    void Save(const QByteArray& png, const QString& fileName, Finished finished) override {
        Give({false, png, fileName, std::move(finished)});
    }
    void Share(const QByteArray& png, const QString& fileName, Finished finished) override {
        Give({true, png, fileName, std::move(finished)});
    }
    void Give(GivenPicture picture) {
        pictures += picture;
        if (pictureOutcome)
            picture.finished(*pictureOutcome);
    }
    void RemoveOldShares() override { ++shareCleanUps; }
    bool IsInternetReachable() const override { return internetReachable; }
    QString OwnPackage() const override { return "test.package"; }
    bool Start(const AndroidIntent& intent) override {
        intents += intent;
        return true;
    }
    bool OpenKnown(const QUrl& address) override {
        opened += address;
        return true;
    }
};

} // namespace Dravelin
