#include "core/storage/Sealing.h"

#include <openssl/evp.h>
#include <openssl/rand.h>

#include <memory>
#include <stdexcept>

namespace Dravelin {

namespace {

constexpr int NonceBytes = 12;
constexpr int TagBytes = 16;

uchar* Bytes(QByteArray& bytes) {
    return reinterpret_cast<uchar*>(bytes.data());
}

const uchar* Bytes(const QByteArray& bytes) {
    return reinterpret_cast<const uchar*>(bytes.data());
}

QByteArray RandomBytes(int count) {
    QByteArray bytes(count, 0);
    if (RAND_bytes(Bytes(bytes), count) != 1)
        throw std::runtime_error("The system gives no random bytes.");
    return bytes;
}

/// Enciphers `text` in place and writes `tag`, or deciphers it and checks `tag`.
bool Transform(bool encipher, const QByteArray& key, const QByteArray& nonce, const QByteArray& label, QByteArray& text,
               QByteArray& tag) {
    const std::unique_ptr<EVP_CIPHER_CTX, decltype(&EVP_CIPHER_CTX_free)> owner(EVP_CIPHER_CTX_new(),
                                                                                &EVP_CIPHER_CTX_free);
    EVP_CIPHER_CTX* cipher = owner.get();
    int length = 0;
    return cipher && key.size() == Sealing::KeyBytes &&
           EVP_CipherInit_ex(cipher, EVP_aes_256_gcm(), nullptr, Bytes(key), Bytes(nonce), encipher) &&
           EVP_CipherUpdate(cipher, nullptr, &length, Bytes(label), int(label.size())) &&
           EVP_CipherUpdate(cipher, Bytes(text), &length, Bytes(text), int(text.size())) &&
           (encipher || EVP_CIPHER_CTX_ctrl(cipher, EVP_CTRL_GCM_SET_TAG, TagBytes, tag.data())) &&
           EVP_CipherFinal_ex(cipher, Bytes(text) + length, &length) &&
           (!encipher || EVP_CIPHER_CTX_ctrl(cipher, EVP_CTRL_GCM_GET_TAG, TagBytes, tag.data()));
}

} // namespace

QByteArray Sealing::NewKey() {
    return RandomBytes(KeyBytes);
}

QByteArray Sealing::Seal(const QByteArray& key, const QByteArray& label, const QByteArray& plain) {
    const QByteArray nonce = RandomBytes(NonceBytes);
    QByteArray text = plain;
    QByteArray tag(TagBytes, 0);
    if (!Transform(true, key, nonce, label, text, tag))
        throw std::runtime_error("A value could not be enciphered.");
    return nonce + text + tag;
}

std::optional<QByteArray> Sealing::Open(const QByteArray& key, const QByteArray& label, const QByteArray& sealed) {
    if (sealed.size() < NonceBytes + TagBytes)
        return std::nullopt;
    QByteArray text = sealed.sliced(NonceBytes).chopped(TagBytes);
    QByteArray tag = sealed.last(TagBytes);
    return Transform(false, key, sealed.first(NonceBytes), label, text, tag) ? std::optional(text) : std::nullopt;
}

} // namespace Dravelin
