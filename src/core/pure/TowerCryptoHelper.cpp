/*
 * Encrypts and decrypts short texts with AES in CBC mode and carries the result as Base64. The
 * bytes are a random start block followed by the cipher text, so the reader needs only the text,
 * the same account id and the same KeyText. The functions for amounts wrap those for texts. Inside
 * tried() a failure is thrown as an exception and comes out as an empty optional.
 */
#include "core/pure/TowerCryptoHelper.h"
#include "engine/base/Basics.h"
#include "engine/base/Log.h"
#include "engine/base/Text.h"
#include "engine/data/Cipher.h"
#include <random>

namespace TowerCryptoHelper {

// The block size of AES in bytes, used for the start block and for the length of the key.
constexpr size_t kBlock = 16;

static std::string randomBlock() {
    std::random_device source;
    std::string bytes;
    while (bytes.size() < kBlock) bytes += char(source());
    return bytes;
}

// Runs `work`; what it throws is logged behind `what`.
template <class Work>
static std::optional<std::string> tried(const char* what, Work work) {
    try {
        return work();
    } catch (const std::exception& error) {
        Log::error(std::string(what) + error.what());
        return {};
    }
}

std::string DeriveKey(const std::string& openID) {
    if (KeyText.empty()) throw Failure("the settings hold no key text");
    // Only 16 bytes of the digest are kept, the key length of AES-128. Both sides must cut it
    // alike.
    return cipher::hmacSha256(openID, KeyText).substr(0, kBlock);
}

std::optional<std::string> EncryptWithOpenID(const std::string& plaintext, const std::string& openID) {
    return tried("加密失败：", [&] {
        if (plaintext.empty()) throw Failure("明文为空");
        if (openID.empty()) throw Failure("OpenID为空");
        // A new start block for each call lets equal plaintexts come out different. It goes in
        // front unencrypted, as decrypting needs it.
        const std::string start = randomBlock();
        return cipher::base64(start + cipher::aesCbc(plaintext, DeriveKey(openID), start));
    });
}

std::optional<std::string> DecryptWithOpenID(const std::string& encryptedData, const std::string& openID) {
    return tried("解密失败：", [&] {
        if (encryptedData.empty()) throw Failure("密文为空");
        if (openID.empty()) throw Failure("OpenID为空");
        const std::string bytes = cipher::base64Back(encryptedData);
        // Fewer than 16 bytes cannot hold the start block. Exactly 16 pass here and leave an empty
        // cipher text.
        if (bytes.size() < kBlock) throw Failure("the text is too short");
        return cipher::aesCbcBack(bytes.substr(kBlock), DeriveKey(openID), bytes.substr(0, kBlock));
    });
}

std::optional<std::string> EncryptAmountWithOpenID(int amount, const std::string& openID) {
    return EncryptWithOpenID(std::to_string(amount), openID);
}

int DecryptAmountWithOpenID(const std::string& encryptedAmount, const std::string& openID) {
    const auto plain = DecryptWithOpenID(encryptedAmount, openID);
    const auto amount = plain ? text::whole(*plain) : std::nullopt;
    // Text that is no whole number, or one beyond int, gives 0 like a failed decryption. A true
    // amount of 0 looks the same to the caller.
    return amount && *amount == narrow<int>(*amount) ? int(*amount) : 0;
}

}  // namespace TowerCryptoHelper
