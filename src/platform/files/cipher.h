#pragma once

#include <string>
#include <string_view>

namespace platform {

// The 16 and 20 bytes of the digest; ToHex and ToBase64 make text of them.
std::string Md5(std::string_view bytes);
std::string Sha1(std::string_view bytes);

// AES with a key and a vector of 16 bytes each, in CBC mode with PKCS7 padding. A key of another length, and
// what was not enciphered with this key, raise.
std::string EncryptAes128(std::string_view bytes, std::string_view key, std::string_view vector);
std::string DecryptAes128(std::string_view bytes, std::string_view key, std::string_view vector);

}  // namespace platform
