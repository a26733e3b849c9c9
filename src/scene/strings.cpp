/*
 * Repairs and converts text between encodings, either letter by letter with the platform's helpers
 * or through iconv. Damaged input never stops a conversion; it leaves U+FFFD or a question mark in
 * the result.
 */
#include "scene/strings.h"

#include <iconv.h>

#include <cerrno>

#include "platform/data/text_encoding.h"
#include "platform/object/counted.h"
#include "platform/object/errors.h"

namespace Vestra::AppUtils {

using namespace platform;

namespace {

// Damaged letters become U+FFFD.
std::string Decoded(std::string_view bytes) {
  std::string text;
  for (std::size_t at = 0; at < bytes.size();) AddLetter(text, NextLetter(bytes, at));
  return text;
}

// What the other encoding lacks, and bytes that mean nothing, become question marks.
std::string Convert(std::string_view bytes, const char* from, const char* to) {
  const iconv_t converter = iconv_open(to, from);
  if (converter == reinterpret_cast<iconv_t>(-1)) Raise("no way from {} to {}", from, to);
  const Finally close([converter] { iconv_close(converter); });

  std::string result;
  char* input = const_cast<char*>(bytes.data());
  std::size_t left = bytes.size();
  while (left > 0) {
    char block[256];
    char* output = block;
    std::size_t room = sizeof(block);
    const bool failed = iconv(converter, &input, &left, &output, &room) == static_cast<std::size_t>(-1);
    result.append(block, output);
    // On success nothing is left and the loop ends; E2BIG only means the block is full, so the
    // rest follows in the next round.
    if (!failed || errno == E2BIG) continue;
    result += '?';
    do {
      // Skips one byte, and in UTF-8 also its continuation bytes, so that é (C3 A9) gives one
      // question mark in US-ASCII and not two.
      ++input, --left;
    } while (left > 0 && std::string_view(from) == "UTF-8" && (*input & 0xC0) == 0x80);
  }
  return result;
}

}  // namespace

std::string ByteSubstring(std::string_view text, int startIndex, int byteLength) {
  // Counts bytes, not letters: bytes 0 to 1 of "aéb" give "a" and U+FFFD, as é is cut in half. A
  // start beyond the end throws std::out_of_range.
  return Decoded(text.substr(startIndex, byteLength));
}

std::string Utf16ToUtf8(std::string_view text) {
  std::string letters;
  // Each byte becomes the letter of the same number, E9 giving é. The cast keeps bytes above 7F
  // from turning negative.
  for (const char byte : text) AddLetter(letters, static_cast<unsigned char>(byte));
  return letters;
}

std::string Utf16ToUtf8Ansi(std::string_view text) { return Decoded(text); }

std::string GetKoreanEncodedString(std::string_view text) {
  // Undoes EUC-KR bytes that were read as Latin letters: "°¡" goes back to B0 A1, which is "가".
  return Convert(Convert(text, "UTF-8", "ISO-8859-1"), "EUC-KR", "UTF-8");
}

std::string GetKoreanEncodedUTF8(std::string_view text) {
  std::string all;
  for (const char* encoding :
       {"UTF-16LE", "UTF-16BE", "UTF-32LE", "US-ASCII", "ISO-8859-1", "UTF-8", "EUC-KR"}) {
    // The seven readings are joined without a separator, zero bytes included: "A" gives 2 + 2 + 4
    // + 1 + 1 + 1 + 1 = 12 bytes.
    all += Convert(Convert(text, "UTF-8", encoding), "EUC-KR", "UTF-8");
  }
  return all;
}

}  // namespace Vestra::AppUtils
