#pragma once
#include <optional>
#include <string>

// The endless tower's points, as the player claims them from the server: AES under a key made of the account id (openID) and the key
// text that the server shares. Failures are logged and give nothing.
namespace TowerCryptoHelper {

inline std::string KeyText = "wujin-tower-shop1";  // the setting "towerKey"; the server must have the same

std::string DeriveKey(const std::string& openID);  // throws when there is no key text
std::optional<std::string> EncryptWithOpenID(const std::string& plaintext, const std::string& openID);
std::optional<std::string> DecryptWithOpenID(const std::string& encryptedData, const std::string& openID);
std::optional<std::string> EncryptAmountWithOpenID(int amount, const std::string& openID);
int DecryptAmountWithOpenID(const std::string& encryptedAmount, const std::string& openID);  // 0 on failure

}  // namespace TowerCryptoHelper
