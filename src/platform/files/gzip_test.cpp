/*
 * Packs and unpacks texts, then makes sure that input which is cut, altered, followed by other
 * bytes or too large raises.
 */
#include "platform/files/gzip.h"

#include <doctest/doctest.h>

#include "platform/object/errors.h"

using namespace platform;

TEST_CASE("gzip gives back what was packed, also several pieces in a row") {
  std::string text;
  // Gives over 200000 characters, so the loops need several rounds of their 32 KiB buffer.
  for (int i = 0; i < 60000; ++i) text += std::to_string(i * 7919 % 10007);
  const std::string packed = Gzip(text);
  CHECK(packed.starts_with("\x1F\x8B"));
  CHECK(packed.size() < text.size());
  CHECK(Gunzip(packed) == text);
  CHECK(Gunzip(Gzip("")) == "");
  CHECK(Gunzip(Gzip("one ") + Gzip("two")) == "one two");
}

TEST_CASE("cut, damaged and swollen gzip raises") {
  const std::string packed = Gzip(std::string(1000, 'a') + "end");
  for (std::size_t length = 0; length < packed.size(); ++length) {
    CAPTURE(length);
    CHECK_THROWS_AS(Gunzip(packed.substr(0, length)), Error);
  }
  std::string damaged = packed;
  // The last 8 bytes are checksum and length, so this flips a bit of the checksum while the packed
  // content stays whole.
  damaged[packed.size() - 6] ^= 1;
  CHECK_THROWS_AS(Gunzip(damaged), Error);
  CHECK_THROWS_AS(Gunzip(packed + "more"), Error);
  CHECK_THROWS_AS(Gunzip("{\"plain\": 1}"), Error);
  CHECK_THROWS_AS(Gunzip(Gzip(std::string(1 << 20, ' ')), 1000), Error);
}
