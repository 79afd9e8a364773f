#include "engine/platform/Platform.h"

#include "core/Files.h"
#include "core/Log.h"
#include "core/MainThread.h"
#include "core/Setting.h"
#include "engine/platform/LinuxPictures.h"
#include "engine/sound/LinuxVoiceDevices.h"
#include "engine/sound/Speakers.h"

#include <QCryptographicHash>
#include <QDesktopServices>
#include <QNetworkInterface>
#include <QStorageInfo>

namespace Dravelin {

namespace {

class LinuxPlatform : public IPermissions, public IDevice, public IOutside {
public:
    bool HasMicrophone() const override { return Setting<LinuxSettings>().microphonePermission; }

    void RequestMicrophone(std::function<void(PermissionAnswer)> answered) override {
        Setting<LinuxSettings>().microphonePermission = true;
        MainThread::Post([answered = std::move(answered)] { answered(PermissionAnswer::Granted); });
    }

    bool HasStorage() const override { return true; }
    void RequestStorage(std::function<void(PermissionAnswer)> answered) override {
        MainThread::Post([answered = std::move(answered)] { answered(PermissionAnswer::Granted); });
    }

    /// A digest, so that the machine's own identifier never leaves it.
    QString Identifier() const override {
        QByteArray machine = QSysInfo::machineUniqueId();
        if (machine.isEmpty())
            machine = QSysInfo::machineHostName().toUtf8();
        return QCryptographicHash::hash("dravelin" + machine, QCryptographicHash::Sha256).first(16).toHex();
    }

    int SdkLevel() const override { return -1; }
    qint64 FreeDiskBytes() const override { return QStorageInfo(DataFolder()).bytesAvailable(); }

    bool IsInternetReachable() const override {
        return !Setting<LinuxSettings>().needsNetwork ||
               std::ranges::any_of(QNetworkInterface::allAddresses(), &QHostAddress::isGlobal);
    }

protected:
    bool OpenKnown(const QUrl& address) override { return QDesktopServices::openUrl(address); }
};

} // namespace

bool IOutside::Open(const QUrl& address) {
    static const QStringList knownSchemes{"https",     "http", "mailto", "tel",    "sms",
                                          "instagram", "tg",   "market", "bazaar", "myket"};
    const bool isOpened = address.isValid() && knownSchemes.contains(address.scheme()) && OpenKnown(address);
    if (!isOpened)
        Log::Warning("Links", AddressForLog(address.toString()) + " cannot be opened.");
    return isOpened;
}

Platform Platform::Linux() {
    const auto system = std::make_shared<LinuxPlatform>();
    return {system,
            system,
            system,
            std::make_shared<Speakers>(),
            std::make_shared<LinuxVoiceDevices>(system),
            std::make_shared<LinuxPictures>()};
}

} // namespace Dravelin
