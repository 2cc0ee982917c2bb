#pragma once
#include <string>
#include <string_view>

// Bytes in std::string. Failures throw.
namespace cipher {

std::string aesEcb(std::string_view bytes, std::string_view key);         // PKCS7 padding; keys of 16, 24 or 32 bytes
std::string aesEcbBack(std::string_view bytes, std::string_view key);
std::string aesCbc(std::string_view bytes, std::string_view key, std::string_view start);
std::string aesCbcBack(std::string_view bytes, std::string_view key, std::string_view start);
std::string hmacSha256(std::string_view bytes, std::string_view key);
std::string sha256(std::string_view bytes);
std::string hex(std::string_view bytes);                                  // lower case
std::string hexBack(std::string_view text);                               // blanks and an odd last digit are ignored
std::string base64(std::string_view bytes);
std::string base64Back(std::string_view text);
std::string guid();                                                       // 36 characters

}  // namespace cipher
