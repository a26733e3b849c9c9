#pragma once

#include <optional>
#include <string>
#include <string_view>

// The ciphers of the merge game: AES with a key of 16 letters, which is the initialisation vector too.
namespace Vestra::CryptoUtil {

std::string Key();         // of stored tables
std::string NetworkKey();  // of the merge game's API

// Without a result the log tells why.
std::optional<std::string> EncryptAes128ToBase64(std::string_view data);
std::optional<std::string> EncryptAes128ToBase64(std::string_view data, std::string_view key);
std::optional<std::string> EncryptAes128ToHex(std::string_view text, std::string_view key);

// What is no Base64 or no hexadecimal text raises.
std::optional<std::string> DecryptAes128FromBase64ToBytes(std::string_view data);
std::optional<std::string> DecryptAes128FromBase64ToBytes(std::string_view data, std::string_view key);
std::optional<std::string> DecryptAes128FromBase64(std::string_view data, std::string_view key,
                                                   std::string_view iv);
std::optional<std::string> DecryptAes128FromHex(std::string_view data, std::string_view key);
// These raise also when the data can't be read with the key.
std::string DecryptAes128FromBase64(std::string_view data);
std::string DecryptAes128FromBase64(std::string_view data, std::string_view key);

// Of the bingo of the guilds; they raise.
std::string EncryptAES_Bingo(std::string_view plainText);
std::string DecryptAES_Bingo(std::string_view encrypted);

bool IsBase64(std::string_view text);
std::string ByteToHex(std::string_view bytes);  // "0AFF"
std::string Reverse(std::string_view s);

}  // namespace Vestra::CryptoUtil
