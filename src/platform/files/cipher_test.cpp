/*
 * Checks the digests and AES against known results, then the padding and the input that has to
 * raise.
 */
#include "platform/files/cipher.h"

#include <doctest/doctest.h>

#include "platform/data/encoding.h"
#include "platform/object/errors.h"

using namespace platform;

TEST_CASE("digests are the published ones") {
  CHECK(ToHex(Md5("abc")) == "900150983cd24fb0d6963f7d28e17f72");
  CHECK(ToHex(Sha1("abc")) == "a9993e364706816aba3e25717850c26c9cd0d89d");
  CHECK(ToHex(Sha1("")) == "da39a3ee5e6b4b0d3255bfef95601890afd80709");
}

TEST_CASE("AES gives the published blocks, with padding after them") {
  const std::string key = "\x2b\x7e\x15\x16\x28\xae\xd2\xa6\xab\xf7\x15\x88\x09\xcf\x4f\x3c";
  // The length is given because the first byte is zero, where a plain literal would end.
  const std::string vector("\0\1\2\3\4\5\6\7\10\11\12\13\14\15\16\17", 16);
  const std::string block = "\x6b\xc1\xbe\xe2\x2e\x40\x9f\x96\xe9\x3d\x7e\x11\x73\x93\x17\x2a";
  const std::string secret = EncryptAes128(block, key, vector);
  CHECK(ToHex(secret).starts_with("766e1d2344cee6c9f973e46b917fd80f"));
  // A full block still gets padding, a whole block of it; empty text gets one block too.
  CHECK(secret.size() == 32);
  CHECK(EncryptAes128("", key, key).size() == 16);
  CHECK(DecryptAes128(EncryptAes128("fifteen letters", key, vector), key, vector) == "fifteen letters");

  CHECK_THROWS_AS(EncryptAes128("text", "a short key", vector), Error);
  CHECK_THROWS_AS(EncryptAes128("text", key, "a vector of 17..."), Error);
  // 31 bytes are not whole blocks.
  CHECK_THROWS_AS(DecryptAes128(secret.substr(1), key, vector), Error);
  CHECK_THROWS_AS(DecryptAes128("", key, vector), Error);
  // With another key the last block doesn't end in valid padding.
  CHECK_THROWS_AS(DecryptAes128(secret, vector, vector), Error);
}
