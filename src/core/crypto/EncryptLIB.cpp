#include "core/crypto/EncryptLIB.h"

#include "core/crypto/Pbkdf2.h"

#include <QRegularExpression>
#include <QtEndian>
#include <openssl/evp.h>

namespace Dravelin {

namespace {

constexpr int BlockBytes = 16;
constexpr int KeyBytes = 16;

enum class Direction { Decipher = 0, Encipher = 1 };

QByteArray ToUtf16(const QString& text) {
    QByteArray bytes(text.size() * 2, Qt::Uninitialized);
    qToLittleEndian<quint16>(text.constData(), text.size(), bytes.data());
    return bytes;
}

QString FromUtf16(const QByteArray& bytes) {
    if (bytes.size() % 2 != 0)
        throw CipherError("The deciphered bytes are not text.");
    QString text(bytes.size() / 2, Qt::Uninitialized);
    qFromLittleEndian<quint16>(bytes.constData(), text.size(), text.data());
    return text;
}

const uchar* Unsigned(const QByteArray& bytes) {
    return reinterpret_cast<const uchar*>(bytes.constData());
}

QByteArray RunAes(Direction direction, const QByteArray& input, const QByteArray& key, const QByteArray& vector) {
    const std::unique_ptr<EVP_CIPHER_CTX, decltype(&EVP_CIPHER_CTX_free)> context(EVP_CIPHER_CTX_new(),
                                                                                  EVP_CIPHER_CTX_free);
    QByteArray output(input.size() + BlockBytes, Qt::Uninitialized);
    auto* into = reinterpret_cast<uchar*>(output.data());
    int written = 0;
    int writtenLast = 0;
    if (!context || !std::in_range<int>(output.size()) ||
        !EVP_CipherInit_ex(context.get(), EVP_aes_128_cbc(), nullptr, Unsigned(key), Unsigned(vector),
                           int(direction)) ||
        !EVP_CipherUpdate(context.get(), into, &written, Unsigned(input), int(input.size())) ||
        !EVP_CipherFinal_ex(context.get(), into + written, &writtenLast))
        throw CipherError("The cipher text is damaged or was made with another key.");
    output.truncate(written + writtenLast);
    return output;
}

} // namespace

bool CipherSettings::HasValidVector() const {
    return QRegularExpression(R"(\A[0-9a-fA-F]{32}\z)").match(vector).hasMatch();
}

EncryptLIB::EncryptLIB(const CipherSettings& settings)
    : m_passphrase(settings.passphrase), m_vector(QByteArray::fromHex(settings.vector.toLatin1())) {
    if (!settings.HasValidVector())
        throw std::invalid_argument("The cipher's vector must be 32 hexadecimal digits.");
}

QByteArray EncryptLIB::DeriveKeyFromPassword(const QString& password) {
    return Pbkdf2(QCryptographicHash::Sha384, ToUtf16(password), {}).GetBytes(KeyBytes);
}

QString EncryptLIB::EncryptToString(const QString& clearText) const {
    return QString::fromLatin1(Encrypt(clearText).toBase64());
}

QString EncryptLIB::DecryptFromString(const QString& encrypted) const {
    const auto bytes = QByteArray::fromBase64Encoding(encrypted.toUtf8(), QByteArray::AbortOnBase64DecodingErrors);
    if (!bytes)
        throw CipherError("The cipher text is not Base64.");
    return Decrypt(*bytes);
}

Completion<QByteArray> EncryptLIB::EncryptAsync(const QString& clearText, const QString& passphrase) const {
    return RunInBackground([cipher = WithPassphrase(passphrase), clearText] { return cipher.Encrypt(clearText); });
}

Completion<QString> EncryptLIB::DecryptAsync(const QByteArray& encrypted, const QString& passphrase) const {
    return RunInBackground([cipher = WithPassphrase(passphrase), encrypted] { return cipher.Decrypt(encrypted); });
}

Completion<QString> EncryptLIB::EncryptToStringAsync(const QString& clearText,
                                                     const std::optional<QString>& passphrase) const {
    return RunInBackground(
        [cipher = WithPassphrase(passphrase), clearText] { return cipher.EncryptToString(clearText); });
}

Completion<QString> EncryptLIB::DecryptFromStringAsync(const QString& encrypted,
                                                       const std::optional<QString>& passphrase) const {
    return RunInBackground(
        [cipher = WithPassphrase(passphrase), encrypted] { return cipher.DecryptFromString(encrypted); });
}

EncryptLIB EncryptLIB::WithPassphrase(const std::optional<QString>& passphrase) const {
    EncryptLIB copy = *this;
    copy.m_passphrase = passphrase.value_or(m_passphrase);
    return copy;
}

QByteArray EncryptLIB::Encrypt(const QString& clearText) const {
    return RunAes(Direction::Encipher, ToUtf16(clearText), DeriveKeyFromPassword(m_passphrase), m_vector);
}

QString EncryptLIB::Decrypt(const QByteArray& encrypted) const {
    return FromUtf16(RunAes(Direction::Decipher, encrypted, DeriveKeyFromPassword(m_passphrase), m_vector));
}

} // namespace Dravelin
