#pragma once

#include "core/crypto/EncryptLIB.h"

namespace Dravelin {

enum class ApplicationStore {
    GooglePlay,
    AppStore,
    CafeBazar,
    WindowsStore,
    Steam,
    EpicStore,
    Web,
    Maiket,
    SibApp,
    Sibche,
};

/// The version that the project's CMakeLists.txt gives.
QString ProjectVersion();

/// What a deployment says about the client itself; reached through `Setting<ClientSettings>()`.
struct ClientSettings {
    /// major.minor, with at most two digits after the point. Every other form of the version comes from this one.
    QString version = ProjectVersion();
    /// 0 is Persian.
    int language = 0;
    ApplicationStore store = ApplicationStore::Web;
    /// The address of the download page.
    QString website;
    CipherSettings cipher;

    /// One line that names the first setting which cannot be used; empty when all can.
    QString Problem() const;

    RECORD(version, language, store, website, cipher)
};

} // namespace Dravelin
