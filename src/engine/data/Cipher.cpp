/*
 * Enciphers, hashes and encodes byte strings with OpenSSL, and makes random identifiers. The four
 * AES functions share one routine, which checks the sizes, picks the cipher and runs OpenSSL's
 * three steps into a buffer sized beforehand. Hex and Base64 turn bytes into text and back, and
 * guid() builds on hex(). No state is kept between calls; a failed check or library call ends in a
 * Failure.
 */
#include "engine/data/Cipher.h"
#include "engine/base/Basics.h"
#include <memory>
#include <openssl/evp.h>
#include <openssl/hmac.h>
#include <openssl/rand.h>

namespace cipher {
namespace {

constexpr char kDigits[] = "0123456789abcdef";
constexpr size_t kBlock = 16;          // bytes

const unsigned char* bytesOf(std::string_view text) { return reinterpret_cast<const unsigned char*>(text.data()); }
unsigned char* bytesOf(std::string& text) { return reinterpret_cast<unsigned char*>(text.data()); }

// The values pick the row of kKinds in aes(), so both must keep the same order.
enum class Mode { Ecb, Cbc };

std::string aes(std::string_view bytes, std::string_view key, Mode mode, std::string_view start, bool encipher) {
    // A key under 16 bytes wraps round to a huge number, as size_t has no sign, and fails `size >
    // 2` below. 20 bytes would pass as 0, hence the test for a remainder.
    const size_t size = key.size() / 8 - 2;            // 0 to 2, for 16, 24 or 32 bytes
    if (key.size() % 8 != 0 || size > 2) throw Failure("a cipher key of " + std::to_string(key.size()) + " bytes");
    if (mode == Mode::Cbc && start.size() != kBlock) throw Failure("a cipher start of " + std::to_string(start.size()) + " bytes");
    // OpenSSL counts in int; the block left free keeps body + tail within it too.
    if (bytes.size() > size_t(std::numeric_limits<int>::max()) - kBlock) throw Failure("too much to encipher");

    constexpr const EVP_CIPHER* (*kKinds[2][3])() = {{EVP_aes_128_ecb, EVP_aes_192_ecb, EVP_aes_256_ecb},
                                                     {EVP_aes_128_cbc, EVP_aes_192_cbc, EVP_aes_256_cbc}};
    const std::unique_ptr<EVP_CIPHER_CTX, void (*)(EVP_CIPHER_CTX*)> run(EVP_CIPHER_CTX_new(), EVP_CIPHER_CTX_free);
    // Padding adds 1 to 16 bytes: 20 bytes become 32, and so do 16.
    std::string out(bytes.size() + kBlock, '\0');
    int body = 0, tail = 0;
    // The final step writes the last padded block or, on the way back, checks and strips the
    // padding. Deciphering fails there when the bytes aren't whole blocks.
    if (!EVP_CipherInit_ex(run.get(), kKinds[int(mode)][size](), nullptr, bytesOf(key), mode == Mode::Cbc ? bytesOf(start) : nullptr, encipher) ||
        !EVP_CipherUpdate(run.get(), bytesOf(out), &body, bytesOf(bytes), int(bytes.size())) ||
        !EVP_CipherFinal_ex(run.get(), bytesOf(out) + body, &tail))
        throw Failure("not enciphered with this key");
    out.resize(size_t(body + tail));
    return out;
}

int digit(char c) {
    if (c >= '0' && c <= '9') return c - '0';
    c |= 32;                           // lower case
    if (c >= 'a' && c <= 'f') return c - 'a' + 10;
    throw Failure("a hexadecimal digit expected");
}

}  // namespace

std::string aesEcb(std::string_view bytes, std::string_view key) { return aes(bytes, key, Mode::Ecb, {}, true); }
std::string aesEcbBack(std::string_view bytes, std::string_view key) { return aes(bytes, key, Mode::Ecb, {}, false); }
std::string aesCbc(std::string_view bytes, std::string_view key, std::string_view start) {
    return aes(bytes, key, Mode::Cbc, start, true);
}
std::string aesCbcBack(std::string_view bytes, std::string_view key, std::string_view start) {
    return aes(bytes, key, Mode::Cbc, start, false);
}

std::string hmacSha256(std::string_view bytes, std::string_view key) {
    std::string out(32, '\0');
    if (!HMAC(EVP_sha256(), key.data(), int(key.size()), bytesOf(bytes), bytes.size(), bytesOf(out), nullptr)) throw Failure("no HMAC");
    return out;
}

std::string sha256(std::string_view bytes) {
    std::string out(32, '\0');
    if (!EVP_Digest(bytes.data(), bytes.size(), bytesOf(out), nullptr, EVP_sha256(), nullptr)) throw Failure("no SHA-256");
    return out;
}

std::string hex(std::string_view bytes) {
    std::string out(bytes.size() * 2, '\0');
    for (size_t i = 0; i < bytes.size(); ++i) {
        // Without uint8_t a byte from 0x80 on could be negative, and so would be the index. 0xAB
        // gives 'a', then 'b'.
        out[2 * i] = kDigits[uint8_t(bytes[i]) >> 4];
        out[2 * i + 1] = kDigits[bytes[i] & 15];
    }
    return out;
}

std::string hexBack(std::string_view text) {
    std::string digits(text);
    std::erase(digits, ' ');
    std::string out(digits.size() / 2, '\0');
    for (size_t i = 0; i < out.size(); ++i) out[i] = char(digit(digits[2 * i]) << 4 | digit(digits[2 * i + 1]));
    return out;
}

std::string base64(std::string_view bytes) {
    std::string out((bytes.size() + 2) / 3 * 4 + 1, '\0');  // and the end mark that the library writes
    // The library returns the length without its end mark: 4 bytes need room for 9 and leave 8.
    out.resize(size_t(EVP_EncodeBlock(bytesOf(out), bytesOf(bytes), int(bytes.size()))));
    return out;
}

std::string base64Back(std::string_view text) {
    std::string out(text.size() / 4 * 3 + 3, '\0');
    const int size = EVP_DecodeBlock(bytesOf(out), bytesOf(text), int(text.size()));
    // The library counts padding as zero bytes: "QQ==" gives 3, of which 1 is real. Its error, -1,
    // is below even a padding of 0.
    const int padding = text.ends_with("==") ? 2 : text.ends_with('=') ? 1 : 0;
    if (size < padding) throw Failure("not Base64");
    out.resize(size_t(size - padding));
    return out;
}

std::string guid() {
    std::string bytes(16, '\0');
    if (RAND_bytes(bytesOf(bytes), int(bytes.size())) != 1) throw Failure("no random bytes");
    bytes[6] = char((bytes[6] & 0x0F) | 0x40);  // version 4: random
    bytes[8] = char((bytes[8] & 0x3F) | 0x80);  // the standard's variant
    std::string text = hex(bytes);
    // The places are those in the finished text, so the dashes must go in from left to right.
    for (const size_t at : {8, 13, 18, 23}) text.insert(at, 1, '-');
    return text;
}

}  // namespace cipher
