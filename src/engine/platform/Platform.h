#pragma once

#include <QMap>
#include <QStringList>
#include <QUrl>

#include <functional>
#include <memory>

// The seams to the phone. Each has a Linux form here and a scripted one among the tests; a port replaces only these.

namespace Dravelin {

enum class PermissionAnswer { Granted, Denied, DeniedForGood };

class IPermissions {
public:
    virtual ~IPermissions() = default;
    virtual bool HasMicrophone() const = 0;
    /// Answers on the main thread, after this call has returned.
    virtual void RequestMicrophone(std::function<void(PermissionAnswer)> answered) = 0;
    /// To write among the player's own files, which only some Android versions ask for.
    virtual bool HasStorage() const = 0;
    virtual void RequestStorage(std::function<void(PermissionAnswer)> answered) = 0;
};

class IDevice {
public:
    virtual ~IDevice() = default;
    /// Tells this device from all others, and stays what it is from run to run.
    virtual QString Identifier() const = 0;
    /// The Android SDK level; -1 on any other system.
    virtual int SdkLevel() const = 0;
    /// On the disk of the data folder; negative when unknown.
    virtual qint64 FreeDiskBytes() const = 0;
    /// False only when the system knows that there is no network.
    virtual bool IsInternetReachable() const = 0;
    /// The game's own Android package, and all that are installed; empty on any other system.
    virtual QString OwnPackage() const { return {}; }
    virtual QStringList InstalledPackages() const { return {}; }
};

struct AndroidIntent {
    QString action;
    QString data;
    QString type;
    QString package;
    QMap<QString, QString> extras;
    /// When given, the player picks the application from a sheet with this title.
    QString chooserTitle;
};

class IOutside {
public:
    virtual ~IOutside() = default;
    /// Hands the address to another application, without a shell. False for a scheme that is not known.
    bool Open(const QUrl& address);
    /// False when no application takes it, as on any system but Android.
    virtual bool Start(const AndroidIntent&) { return false; }

protected:
    virtual bool OpenKnown(const QUrl& address) = 0;
};

/// How it ended; the phone's own codes. Above zero it worked.
enum class PictureOutcome {
    Saved = 1,
    Shared = 2,
    /// The player still has to pick the application.
    ShareOpened = 3,
    Cancelled = 0,
    NotPermitted = -1,
    Failed = -2,
    Unsupported = -3,
};

/// Gives pictures of the game to the player.
class IPictures {
public:
    /// Called once, on any thread.
    using Finished = std::function<void(PictureOutcome)>;

    virtual ~IPictures() = default;
    /// Puts a PNG among the player's own pictures, and never over one of them.
    virtual void Save(const QByteArray& png, const QString& fileName, Finished finished) = 0;
    /// Hands a copy to another application.
    virtual void Share(const QByteArray& png, const QString& fileName, Finished finished) = 0;
    /// Removes the copies that were shared long ago.
    virtual void RemoveOldShares() = 0;
};

class IVoiceDevices;
class Mixer;

class IAudioOutput {
public:
    virtual ~IAudioOutput() = default;
    /// Plays the mixer until Close; the stage calls both.
    virtual void Open(Mixer& mixer) = 0;
    virtual void Close() = 0;
    /// Called on the main thread before something may be heard, for an output that rests in a silence.
    virtual void Wake() {}
    virtual bool IsAudible() const = 0;
    virtual int SampleRate() const = 0;
    /// Starts the output anew at another rate. False when that fails; else `changed` may follow, on the main thread.
    virtual bool Reset(int sampleRate, std::function<void()> changed) = 0;
};

struct Platform {
    /// The one of the open stage.
    static Platform& Current();
    static Platform Linux();

    std::shared_ptr<IPermissions> permissions;
    std::shared_ptr<IDevice> device;
    std::shared_ptr<IOutside> outside;
    std::shared_ptr<IAudioOutput> audio;
    std::shared_ptr<IVoiceDevices> voice;
    std::shared_ptr<IPictures> pictures;
};

struct LinuxSettings {
    /// Linux asks nobody for the microphone, so the permission is a setting. Asking for it grants it for this run.
    bool microphonePermission = true;
    /// Off when the servers run on this machine, and can be reached without a network.
    bool needsNetwork = true;

    static void Fields(auto& self, auto&& field) {
        field("microphonePermission", self.microphonePermission);
        field("needsNetwork", self.needsNetwork);
    }
};

} // namespace Dravelin
