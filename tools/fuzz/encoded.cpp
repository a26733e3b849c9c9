/*
 * Encodes and enciphers any input and expects it back, then deciphers the input itself, which may
 * be refused.
 */
#include "fuzz.h"
#include "platform/data/encoding.h"
#include "platform/files/cipher.h"

// Base64 and what is enciphered in it.
FUZZ(bytes) {
  // Exactly 16 bytes, as AES-128 needs for its key.
  constexpr std::string_view key = "sixteen letters.";
  if (platform::FromBase64(platform::ToBase64(bytes)) != bytes) std::abort();
  if (platform::DecryptAes128(platform::EncryptAes128(bytes, key, key), key, key) != bytes) std::abort();
  platform::DecryptAes128(platform::FromBase64(bytes), key, key);
}
