#pragma once
#include <string>
#include <string_view>

// The strings hold bytes. Each function with Back undoes the one without. Failures throw.
namespace cipher {

// AES with PKCS7 padding; keys of 16, 24 or 32 bytes. `start`: the initialisation vector, 16 bytes. Saves are in ECB;
// for anything new take CBC.
std::string aesEcb(std::string_view bytes, std::string_view key);
std::string aesEcbBack(std::string_view bytes, std::string_view key);
std::string aesCbc(std::string_view bytes, std::string_view key, std::string_view start);
std::string aesCbcBack(std::string_view bytes, std::string_view key, std::string_view start);
std::string hmacSha256(std::string_view bytes, std::string_view key);     // 32 bytes
std::string sha256(std::string_view bytes);                               // 32 bytes
std::string hex(std::string_view bytes);                                  // lower case
std::string hexBack(std::string_view text);                               // spaces and an odd last digit are ignored
std::string base64(std::string_view bytes);
std::string base64Back(std::string_view text);
std::string guid();                                                       // random: "xxxxxxxx-xxxx-4xxx-xxxx-xxxxxxxxxxxx"

}  // namespace cipher
