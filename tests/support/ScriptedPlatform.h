#pragma once

#include "engine/MainThread.h"
#include "engine/Platform.h"

#include <QList>

namespace Dravelin {

/// A phone that answers as the test says and remembers what was asked of it.
struct ScriptedPlatform : IPermissions, IDevice, IOutside {
    bool microphoneGranted = true;
    PermissionAnswer microphoneAnswer = PermissionAnswer::Granted;
    int microphoneRequests = 0;
    QString identifier = "test-device";
    int sdkLevel = -1;
    qint64 freeDiskBytes = qint64(1) << 36;
    QList<QUrl> opened;
    QStringList shared;

    bool HasMicrophone() const override { return microphoneGranted; }
    void RequestMicrophone(std::function<void(PermissionAnswer)> answered) override {
        ++microphoneRequests;
        microphoneGranted = microphoneAnswer == PermissionAnswer::Granted;
        MainThread::Post([answered, answer = microphoneAnswer] { answered(answer); });
    }
    QString Identifier() const override { return identifier; }
    int SdkLevel() const override { return sdkLevel; }
    qint64 FreeDiskBytes() const override { return freeDiskBytes; }
    void Share(const QString& text) override { shared += text; }
    bool OpenKnown(const QUrl& address) override {
        opened += address;
        return true;
    }
};

} // namespace Dravelin
