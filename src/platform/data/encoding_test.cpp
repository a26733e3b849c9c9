/*
 * Checks Base64 in both directions, hexadecimal digits and that masking twice restores the text.
 */
#include "platform/data/encoding.h"

#include <doctest/doctest.h>

#include "platform/object/errors.h"

using namespace platform;

TEST_CASE("Base64 is padded and reads back; anything else raises") {
  CHECK(ToBase64("") == "");
  CHECK(ToBase64("a") == "YQ==");
  CHECK(ToBase64("ab") == "YWI=");
  CHECK(ToBase64("\xFB\xFF\xBF") == "+/+/");
  std::string bytes;
  for (int i = 0; i < 256; ++i) {
    // 7 and 256 share no factor, so all byte values occur, and the growing length meets each
    // padding.
    bytes += static_cast<char>(i * 7);
    REQUIRE(FromBase64(ToBase64(bytes)) == bytes);
  }
  for (const char* wrong : {"YQ=", "YQ", "Y===", "====", "Y Q=", "YW\nI", "Y=Q=", "{\"a\"}==", "YQ-_"}) {
    CAPTURE(wrong);
    CHECK_THROWS_AS(FromBase64(wrong), Error);
  }
}

TEST_CASE("digits and masks") {
  // The length is given because the zero byte would end the text.
  CHECK(ToHex(std::string_view("\x0A\xFF\0", 3)) == "0aff00");
  CHECK(Masked("plain", 0x5A) != "plain");
  CHECK(Masked(Masked("plain", 0x5A), 0x5A) == "plain");
}
