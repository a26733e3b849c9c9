/*
 * Turns bytes into hexadecimal digits or Base64 and back from Base64, and masks bytes in place.
 * Both Base64 directions share one alphabet, as the table for reading is derived from the letters
 * for writing.
 */
#include "platform/data/encoding.h"

#include <array>
#include <cstdint>

#include "platform/object/errors.h"

namespace platform {

namespace {

constexpr char letters[] = "ABCDEFGHIJKLMNOPQRSTUVWXYZabcdefghijklmnopqrstuvwxyz0123456789+/";

// The value of each letter, built at compile time; -1 marks bytes that are no letter.
constexpr auto values = [] {
  std::array<std::int8_t, 256> values{};
  values.fill(-1);
  for (int i = 0; i < 64; ++i) values[static_cast<unsigned char>(letters[i])] = static_cast<std::int8_t>(i);
  return values;
}();

}  // namespace

std::string ToHex(std::string_view bytes) {
  constexpr char digits[] = "0123456789abcdef";
  std::string text;
  text.reserve(bytes.size() * 2);
  for (const unsigned char byte : bytes) {
    text += digits[byte >> 4];
    text += digits[byte & 15];
  }
  return text;
}

std::string ToBase64(std::string_view bytes) {
  std::string text;
  text.reserve((bytes.size() + 2) / 3 * 4);
  for (std::size_t i = 0; i < bytes.size(); i += 3) {
    const std::size_t count = std::min<std::size_t>(3, bytes.size() - i);
    std::uint32_t group = 0;
    for (std::size_t k = 0; k < 3; ++k) {
      group = group << 8 | (k < count ? static_cast<unsigned char>(bytes[i + k]) : 0);
    }
    // A group of n bytes gives n + 1 letters, then '='. "a" is 0x610000 with its zeros, so the
    // letters 24 and 16, "YQ==".
    for (std::size_t k = 0; k < 4; ++k) text += k <= count ? letters[group >> (18 - 6 * k) & 63] : '=';
  }
  return text;
}

std::string FromBase64(std::string_view text) {
  if (text.size() % 4 != 0) Raise("no Base64: its length {} is no multiple of 4", text.size());
  // At most two are cut off. Another '=' stays in the body and raises there, as in "====".
  const std::size_t padding = text.ends_with("==") ? 2 : text.ends_with("=") ? 1 : 0;
  const std::string_view body = text.substr(0, text.size() - padding);

  std::string bytes;
  bytes.reserve(text.size() / 4 * 3);
  std::uint32_t bits = 0;
  int count = 0;
  for (std::size_t i = 0; i < body.size(); ++i) {
    const int value = values[static_cast<unsigned char>(body[i])];
    if (value < 0) Raise("no Base64: a wrong letter at position {}", i);
    bits = bits << 6 | static_cast<std::uint32_t>(value);
    count += 6;
    if (count < 8) continue;
    count -= 8;
    // The cast keeps the lowest 8 bits, so older ones may stay in bits. "YQ==" brings 12 bits: one
    // byte, and 4 left over.
    bytes += static_cast<char>(bits >> count);
  }
  return bytes;
}

void ApplyMask(char* bytes, std::size_t count, unsigned char mask) {
  for (std::size_t i = 0; i < count; ++i) bytes[i] = static_cast<char>(bytes[i] ^ mask);
}

}  // namespace platform
