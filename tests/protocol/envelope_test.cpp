/*
 * Checks the encrypted envelope and the request hash against fixed answers and against plain
 * SHA-256. The hash is taken over the body that already contains the envelope, so encryption comes
 * first.
 */
#include "protocol/wire/envelope.h"

#include "base/crypto.h"

#include <gtest/gtest.h>

namespace Quor::Kestrel::Network {
namespace {

constexpr std::string_view Key = "0123456789abcdefXYZ";

TEST(Envelope, MatchesTheKnownAnswers) {
    // The braces keep the leading zero as a byte instead of ending the text there. A given vector
    // makes the result repeatable.
    const std::string iv{0, 1, 2, 3, 4, 5, 6, 7, 8, 9, 10, 11, 12, 13, 14, 15};
    const std::string envelope = Wire::Encrypt("", Key, iv);

    EXPECT_EQ(envelope, "AAECAwQFBgcICQoLDA0OD3l0cGxDVHZmN2VKUGJmWGJZSzVPR0E9PQ==");
    EXPECT_EQ(Wire::CreateHash("/api/user/get_startup_data", R"({"crypt":")" + envelope + R"("})", "S1", "secret"),
              "e5f9273683c9a87c1a5692d97d98f06597153284d218092a9b90362374034151");
}

TEST(Envelope, LeavesAbsentPartsOutOfTheHash) {
    EXPECT_EQ(Wire::CreateHash("/p", "", "", "secret"), Crypto::Sha256Hex("/p secret"));
    EXPECT_EQ(Wire::CreateHash("/p", "", "S1", "secret"), Crypto::Sha256Hex("/p S1 secret"));
    EXPECT_EQ(Wire::CreateHash("/p", "{}", "", "secret"), Crypto::Sha256Hex("/p {} secret"));
}

TEST(Envelope, UsesAFreshVectorAndOnlyTheStartOfTheKey) {
    const std::string envelope = Wire::Encrypt("hello", Key);

    EXPECT_NE(envelope, Wire::Encrypt("hello", Key));
    EXPECT_EQ(Wire::Decrypt(AsText(FromBase64(envelope)), "0123456789abcdef"), "hello");
    EXPECT_THROW(Wire::Encrypt("", "short"), std::invalid_argument);
    // This key has sixteen characters but seventeen bytes in UTF-8, and it fails with a different
    // exception than one that is too short.
    EXPECT_THROW(Wire::Encrypt("", "é123456789abcdef"), CryptoError);
}

} // namespace
} // namespace Quor::Kestrel::Network
