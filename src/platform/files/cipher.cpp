/*
 * Makes digests and enciphers or deciphers whole strings in memory with OpenSSL. Both directions
 * of AES run through Aes128 and differ only in a flag. No state is kept between calls, and
 * failures are raised as errors.
 */
#include "platform/files/cipher.h"

#include <openssl/evp.h>

#include <memory>

#include "platform/object/errors.h"

namespace platform {

namespace {

constexpr std::size_t blockSize = 16;

// EVP counts in int.
constexpr std::size_t mostBytes = 1u << 30;

std::string Digest(const EVP_MD* kind, std::string_view bytes) {
  // The kind tells the length, 16 bytes for MD5 and 20 for SHA-1, so OpenSSL need not report it.
  std::string digest(EVP_MD_get_size(kind), '\0');
  if (!EVP_Digest(bytes.data(), bytes.size(), reinterpret_cast<unsigned char*>(digest.data()), nullptr, kind,
                  nullptr)) {
    Raise("this device cannot make a {} digest", EVP_MD_get0_name(kind));
  }
  return digest;
}

const unsigned char* Plain(std::string_view bytes) {
  return reinterpret_cast<const unsigned char*>(bytes.data());
}

std::string Aes128(bool encrypt, std::string_view bytes, std::string_view key, std::string_view vector) {
  // OpenSSL gets bare pointers and reads 16 bytes from each, so a shorter key or vector would be
  // read past its end.
  if (key.size() != blockSize) Raise("the key has {} bytes instead of {}", key.size(), blockSize);
  if (vector.size() != blockSize) Raise("the vector has {} bytes instead of {}", vector.size(), blockSize);
  if (bytes.size() > mostBytes) Raise("{} bytes are too many for the cipher", bytes.size());

  const std::unique_ptr<EVP_CIPHER_CTX, void (*)(EVP_CIPHER_CTX*)> cipher(EVP_CIPHER_CTX_new(),
                                                                          EVP_CIPHER_CTX_free);
  // Padding adds 1 to 16 bytes: 15 become 16, 16 become 32. One more block is thus enough.
  std::string result(bytes.size() + blockSize, '\0');
  auto* target = reinterpret_cast<unsigned char*>(result.data());
  int length = 0, rest = 0;
  // The order matters: Final writes behind what Update wrote. When deciphering, it also checks the
  // padding and refuses input that is empty or not made of whole blocks.
  if (!EVP_CipherInit_ex(cipher.get(), EVP_aes_128_cbc(), nullptr, Plain(key), Plain(vector), encrypt) ||
      !EVP_CipherUpdate(cipher.get(), target, &length, Plain(bytes), static_cast<int>(bytes.size())) ||
      !EVP_CipherFinal_ex(cipher.get(), target + length, &rest)) {
    Raise("{} bytes were not enciphered with this key, or are damaged", bytes.size());
  }
  result.resize(static_cast<std::size_t>(length) + static_cast<std::size_t>(rest));
  return result;
}

}  // namespace

std::string Md5(std::string_view bytes) { return Digest(EVP_md5(), bytes); }
std::string Sha1(std::string_view bytes) { return Digest(EVP_sha1(), bytes); }

std::string EncryptAes128(std::string_view bytes, std::string_view key, std::string_view vector) {
  return Aes128(true, bytes, key, vector);
}

std::string DecryptAes128(std::string_view bytes, std::string_view key, std::string_view vector) {
  return Aes128(false, bytes, key, vector);
}

}  // namespace platform
