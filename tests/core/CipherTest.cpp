#include "core/crypto/EncryptLIB.h"
#include "core/crypto/Pbkdf2.h"
#include "tests/support/core/CoreTest.h"

namespace Dravelin {
namespace {

using CipherTest = CoreTest;

TEST(Pbkdf2Test, ReproducesTheVectorsOfRfc6070) {
    EXPECT_EQ(Pbkdf2(QCryptographicHash::Sha1, "password", "salt", 1).GetBytes(20).toHex(),
              "0c60c80f961f0e71f3a9b524af6012062fe037a6");

    Pbkdf2 inPieces(QCryptographicHash::Sha1, "passwordPASSWORDpassword", "saltSALTsaltSALTsaltSALTsaltSALTsalt", 4096);
    EXPECT_EQ(inPieces.GetBytes(10).toHex(), "3d2eec4fe41c849b80c8");
    EXPECT_EQ(inPieces.GetBytes(15).toHex(), "d83662c0e44a8b291a964cf2f07038");
}

// The cipher text was made with the openssl command.
TEST_F(CipherTest, SpeaksTheBackendsFormat) {
    const EncryptLIB cipher({});
    EXPECT_EQ(cipher.EncryptToString("اتاق|7|😀"), "cH2mrkMS0EdrTrC38HKjzPDh6NVCJwi9z0wWehhr0pw=");
    EXPECT_EQ(cipher.DecryptFromString("cH2mrkMS0EdrTrC38HKjzPDh6NVCJwi9z0wWehhr0pw="), "اتاق|7|😀");
    EXPECT_EQ(cipher.EncryptToString("").size(), 24);
    EXPECT_EQ(cipher.DecryptFromString(cipher.EncryptToString("")), "");
}

TEST_F(CipherTest, RefusesWhatItDidNotEncipher) {
    const EncryptLIB cipher({});
    const QString foreign = EncryptLIB({.passphrase = "another"}).EncryptToString("a room");
    for (const QString& text : {QString("not base64!"), QString(), QString("AAAA"), foreign})
        EXPECT_THROW(cipher.DecryptFromString(text), CipherError) << text.toStdString();
    EXPECT_THROW(EncryptLIB({.vector = "9fa3"}), std::invalid_argument);
}

TEST_F(CipherTest, WorksInTheBackgroundWithAnotherPassPhrase) {
    const EncryptLIB cipher({});
    const auto encrypted = cipher.EncryptToStringAsync("a room", "another");
    ASSERT_TRUE(WaitFor([&] { return encrypted.IsDone(); }));
    const auto right = cipher.DecryptAsync(QByteArray::fromBase64(encrypted.Result().toLatin1()), "another");
    const auto wrong = cipher.DecryptFromStringAsync(encrypted.Result());
    ASSERT_TRUE(WaitFor([&] { return right.IsDone() && wrong.IsDone(); }));
    EXPECT_EQ(right.Result(), "a room");
    EXPECT_THROW(wrong.Result(), CipherError);
}

} // namespace
} // namespace Dravelin
