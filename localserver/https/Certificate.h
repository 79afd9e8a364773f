#pragma once

#include <QSslCertificate>
#include <QSslKey>

namespace Dravelin::Local {

/// A self-signed certificate with its key. Clients trust it by its pin.
struct Certificate {
    QSslCertificate certificate;
    QSslKey key;

    static Certificate Make();
    /// The one kept in the file; when there is none, a new one, which is then kept there for its owner alone.
    static Certificate LoadOrMake(const QString& path);

    /// What a client lists in `pinnedPublicKeyHashes`.
    QString Pin() const;
};

} // namespace Dravelin::Local
