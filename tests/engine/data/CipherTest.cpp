/*
 * Checks the ciphers, hashes and text codings against known results, then checks that each coding
 * can be undone. Bad keys, lengths and digits must throw Failure and not return something half
 * read. Everything passes through plain strings of bytes, which hex() and hexBack() turn into
 * readable digits and back.
 */
#include "engine/data/Cipher.h"
#include "engine/base/Basics.h"
#include <gtest/gtest.h>

// Published test vectors.
TEST(Cipher, MatchesKnownValues) {
    const std::string block = cipher::hexBack("00112233445566778899aabbccddeeff");
    struct Case { const char *key, *result; };
    // The length of the key picks the kind of AES: 16, 24 or 32 bytes. Just the first 16 bytes of
    // the result, 32 digits, are compared.
    for (const Case& c : {Case{"000102030405060708090a0b0c0d0e0f", "69c4e0d86a7b0430d8cdb78070b4c55a"},
                          Case{"000102030405060708090a0b0c0d0e0f1011121314151617", "dda97ca4864cdfe06eaf70a0ec0d7191"},
                          Case{"000102030405060708090a0b0c0d0e0f101112131415161718191a1b1c1d1e1f", "8ea2b7ca516745bfeafc49904b496089"}})
        EXPECT_EQ(cipher::hex(cipher::aesEcb(block, cipher::hexBack(c.key))).substr(0, 32), c.result);

    const std::string key = cipher::hexBack("2b7e151628aed2a6abf7158809cf4f3c"), start = cipher::hexBack("000102030405060708090a0b0c0d0e0f");
    EXPECT_EQ(cipher::hex(cipher::aesCbc(cipher::hexBack("6bc1bee22e409f96e93d7e117393172a"), key, start)).substr(0, 32),
              "7649abac8119b246cee98e9b12e9197d");
    EXPECT_EQ(cipher::hex(cipher::hmacSha256("what do ya want for nothing?", "Jefe")),
              "5bdcc146bf60754e6a042426089575c75a003f089d2739839dec58b964ec3843");
    EXPECT_EQ(cipher::hex(cipher::sha256("abc")), "ba7816bf8f01cfea414140de5dae2223b00361a396177a9cb410ff61f20015ad");
}

TEST(Cipher, ComesBackAndRefusesWhatIsWrong) {
    const std::string key = "0123456789abcdef";
    // Nothing at all, less than a block, exactly one block of 16 bytes, and characters of several
    // bytes.
    for (const std::string text : {"", "a", "0123456789abcdef", "存档内容"}) {
        EXPECT_EQ(cipher::aesEcbBack(cipher::aesEcb(text, key), key), text);
        EXPECT_EQ(cipher::aesCbcBack(cipher::aesCbc(text, key, key), key, key), text);
        EXPECT_EQ(cipher::base64Back(cipher::base64(text)), text);
        EXPECT_EQ(cipher::hexBack(cipher::hex(text)), text);
    }
    // Spaces are skipped, both cases are read, and a lone last digit is dropped.
    EXPECT_EQ(cipher::hexBack("4A 4b5"), "JK");
    EXPECT_THROW(cipher::aesEcb("a", std::string(36, 'k')), Failure);
    EXPECT_THROW(cipher::aesEcbBack(cipher::aesEcb("save", key), "another key 16 b"), Failure);
    // Five bytes are not a whole number of blocks.
    EXPECT_THROW(cipher::aesEcbBack("short", key), Failure);
    EXPECT_THROW(cipher::hexBack("4x"), Failure);
    EXPECT_THROW(cipher::base64Back("a*=="), Failure);
    EXPECT_NE(cipher::guid(), cipher::guid());
    EXPECT_EQ(cipher::guid().size(), 36u);
}
