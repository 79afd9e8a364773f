#include "localserver/https/Certificate.h"

#include "core/Files.h"
#include "transport/http/PinnedCertificateHandler.h"

#include <openssl/pem.h>
#include <openssl/x509.h>

namespace Dravelin::Local {

namespace {

constexpr long ValidSeconds = 10L * 365 * 24 * 60 * 60;

template <class T>
std::unique_ptr<T, void (*)(T*)> Own(T* object, void (*release)(T*)) {
    if (!object)
        throw std::runtime_error("Cannot make a certificate.");
    return {object, release};
}

/// A new certificate followed by its key.
QByteArray MakePem() {
    const auto key = Own(EVP_EC_gen("P-256"), EVP_PKEY_free);
    const auto certificate = Own(X509_new(), X509_free);
    const auto pem = Own(BIO_new(BIO_s_mem()), BIO_free_all);
    X509* x509 = certificate.get();
    X509_NAME* name = X509_get_subject_name(x509);
    const auto* commonName = reinterpret_cast<const unsigned char*>("Dravelin local servers");

    const bool made = ASN1_INTEGER_set(X509_get_serialNumber(x509), 1) &&
                      X509_gmtime_adj(X509_getm_notBefore(x509), 0) &&
                      X509_gmtime_adj(X509_getm_notAfter(x509), ValidSeconds) &&
                      X509_NAME_add_entry_by_txt(name, "CN", MBSTRING_ASC, commonName, -1, -1, 0) &&
                      X509_set_issuer_name(x509, name) && X509_set_pubkey(x509, key.get()) &&
                      X509_sign(x509, key.get(), EVP_sha256()) && PEM_write_bio_X509(pem.get(), x509) &&
                      PEM_write_bio_PrivateKey_traditional(pem.get(), key.get(), nullptr, nullptr, 0, nullptr, nullptr);
    if (!made)
        throw std::runtime_error("Cannot make a certificate.");
    char* bytes = nullptr;
    const long size = BIO_get_mem_data(pem.get(), &bytes);
    return {bytes, size};
}

Certificate FromPem(const QByteArray& pem) {
    return {QSslCertificate(pem), QSslKey(pem, QSsl::Ec)};
}

} // namespace

Certificate Certificate::Make() {
    return FromPem(MakePem());
}

Certificate Certificate::LoadOrMake(const QString& path) {
    if (const Certificate kept = FromPem(ReadFile(path).value_or("")); !kept.certificate.isNull() && !kept.key.isNull())
        return kept;
    const QByteArray pem = MakePem();
    if (!ReplaceFile(path, pem, {.ownerOnly = true}))
        throw std::runtime_error("Cannot write " + path.toStdString());
    return FromPem(pem);
}

QString Certificate::Pin() const {
    return PinnedCertificateHandler::ComputePublicKeyHash(certificate.toDer()).value();
}

} // namespace Dravelin::Local
