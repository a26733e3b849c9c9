#pragma once

#include <string>
#include <string_view>

// Bytes as text and back. Bytes are held in a std::string everywhere.
namespace platform {

std::string ToHex(std::string_view bytes);  // two small digits a byte

// The standard letters, padded, without line breaks. Reading is strict and raises.
std::string ToBase64(std::string_view bytes);
std::string FromBase64(std::string_view text);

// Combines every byte with the mask by exclusive or; done twice it changes nothing.
void ApplyMask(char* bytes, std::size_t count, unsigned char mask);
inline std::string Masked(std::string bytes, unsigned char mask) {
  ApplyMask(bytes.data(), bytes.size(), mask);
  return bytes;
}

}  // namespace platform
