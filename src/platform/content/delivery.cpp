/*
 * Derives the salted public name of a content file and the short digest that proves its bytes.
 */
#include "platform/content/delivery.h"

#include "platform/data/encoding.h"
#include "platform/files/cipher.h"
#include "platform/files/files.h"

namespace platform {

std::string HashedName(std::string_view name, std::string_view salt) {
  const std::string digest = Sha1(std::string(salt).append(name));
  return "hashed_files/hashed_" + ToHex(digest).append(ExtensionOf(name));
}

std::string ContentHash(std::string_view bytes) {
  std::string text = ToBase64(Sha1(bytes));
  // 20 bytes make 28 characters, the last one "=", so 27 stay.
  text.resize(text.find('='));
  return text;
}

}  // namespace platform
