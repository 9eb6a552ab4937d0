/*
 * Checks hashing, key derivation, text encodings and the sealing of payloads. The first three are
 * held against fixed results. A sealed file differs each time, so its size, its way back and its
 * refusals are checked instead.
 */
#include "base/crypto.h"

#include "base/text.h"

#include <gtest/gtest.h>

namespace Quor {
namespace {

TEST(Crypto, MatchesPublishedVectors) {
    EXPECT_EQ(Crypto::Sha256Hex(""), "e3b0c44298fc1c149afbf4c8996fb92427ae41e4649b934ca495991b7852b855");
    EXPECT_EQ(ToHex(Crypto::DeriveKey("password", AsBytes("salt"), 2, 20)), "ea600e44311f192490414fa62d3027f05da0c066");
    for (const auto& [plain, encoded] : {std::pair{"", ""}, {"f", "Zg=="}, {"fo", "Zm8="}, {"foobar", "Zm9vYmFy"}}) {
        EXPECT_EQ(ToBase64(AsBytes(plain)), encoded);
        EXPECT_EQ(FromBase64(encoded), ToBytes(plain));
    }
    // In turn: padding left out, too much of it, a letter after it, a foreign character, and
    // padding alone.
    for (const char* bad : {"Zg", "Z===", "Zg=a", "Zm9*", "===="}) {
        EXPECT_THROW(FromBase64(bad), FormatError) << bad;
    }
    EXPECT_EQ(PercentEncode("a+/=~é"), "a%2B%2F%3D~%C3%A9");
    // Small hex digits are accepted, and broken escapes stay as they are.
    EXPECT_EQ(PercentDecode("%C3%a9%zz%4"), "é%zz%4");
}

TEST(Crypto, SealsWithFreshRandomnessAndRefusesDamage) {
    // Padding always adds at least one byte: 15 bytes still fit one block of 16, while 16 need a
    // second, hence 80 instead of 64.
    for (const auto& [payloadSize, fileSize] : {std::pair{0U, 64U}, {15U, 64U}, {16U, 80U}}) {
        const Bytes payload(payloadSize, 7);
        const Bytes file = Crypto::Seal(payload, "phrase");
        EXPECT_EQ(file.size(), fileSize);
        EXPECT_NE(file, Crypto::Seal(payload, "phrase"));
        EXPECT_EQ(Crypto::Unseal(file, "phrase"), payload);
        EXPECT_THROW(Crypto::Unseal(file, "another"), CryptoError);
        EXPECT_THROW(Crypto::Unseal(ByteView(file).first(fileSize - 1), "phrase"), CryptoError);
    }
    // Five bytes are no valid key length for AES.
    EXPECT_THROW(Crypto::AesEncrypt({}, Bytes(5), Bytes(16)), CryptoError);
}

} // namespace
} // namespace Quor
