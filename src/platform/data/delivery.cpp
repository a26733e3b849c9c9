/*
 * Makes names from SHA-1 digests: one from a salt and a file's name, one from content.
 */
#include "platform/data/delivery.h"

#include "platform/data/cipher.h"
#include "platform/data/encoding.h"

namespace platform {

namespace {

// With its dot; empty for "name" and "name.".
std::string_view Extension(std::string_view name) {
  // Without a slash, npos + 1 is 0 and the whole name stays.
  const std::string_view last = name.substr(name.rfind('/') + 1);
  const std::size_t dot = last.rfind('.');
  return dot == std::string_view::npos || dot + 1 == last.size() ? "" : last.substr(dot);
}

}  // namespace

std::string HashedName(std::string_view name, std::string_view salt) {
  const std::string digest = Sha1(std::string(salt).append(name));
  return "hashed_files/hashed_" + ToHex(digest).append(Extension(name));
}

std::string ContentHash(std::string_view bytes) {
  std::string text = ToBase64(Sha1(bytes));
  // 20 bytes make 28 letters, the last of them '='; 27 remain.
  text.resize(text.find('='));
  return text;
}

}  // namespace platform
