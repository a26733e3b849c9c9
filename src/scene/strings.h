#pragma once

#include "platform/object/places.h"

namespace Vestra::AppUtils {

// The texts of all values, one after the other.
template <class... Values>
std::string StringConcat(const Values&... values) {
  std::string text;
  for (const platform::PlaceValue& value : platform::PlaceValues(values...))
    platform::AppendValue(text, value);
  return text;
}

inline bool CheckStringEmpty(std::string_view text) { return text.empty() || text == "0"; }

// So many bytes of the text. A letter that is cut ends it as U+FFFD.
std::string ByteSubstring(std::string_view text, int startIndex, int byteLength);

// Remedies for texts that were read in a wrong encoding.
std::string Utf16ToUtf8(std::string_view text);  // each byte becomes a letter
std::string Utf16ToUtf8Ansi(std::string_view text);
std::string GetKoreanEncodedString(std::string_view text);
std::string GetKoreanEncodedUTF8(std::string_view text);  // tries all encodings

}  // namespace Vestra::AppUtils
