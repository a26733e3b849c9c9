/*
 * Turns texts into AES ciphertext written as Base64 or hexadecimal, and back. The general
 * functions go through Logged, which makes a failed cipher a line in the log and an empty result;
 * OrRaise turns that into an error again for callers who want the plain text. Base64 and
 * hexadecimal input is decoded before Logged is entered, so malformed input raises at once. The
 * bingo pair calls the platform's cipher directly.
 */
#include "core/codecs/crypto_util.h"

#include <algorithm>
#include <charconv>

#include "core/constants/settings.h"
#include "core/helpers/debug.h"
#include "platform/data/encoding.h"
#include "platform/data/text_encoding.h"
#include "platform/files/cipher.h"

namespace Vestra {

using namespace platform;

namespace {

constexpr std::size_t keyLength = 16;

// Cuts 16 bytes out of the text and turns them round. A start beyond the end makes substr throw,
// and a text that ends early gives a key that is too short.
std::string Hidden(std::string_view text, int start) {
  return CryptoUtil::Reverse(text.substr(static_cast<std::size_t>(start), keyLength));
}

// None, and a line in the log, when the deed raises.
template <class Deed>
std::optional<std::string> Logged(std::string_view name, Deed deed) {
  try {
    return deed();
  } catch (const std::exception& error) {
    Debug::LogErrorFormat("{} {}", name, error.what());
    return std::nullopt;
  }
}

std::optional<std::string> EncryptAes128(std::string_view bytes, std::string_view key) {
  return Logged("EncryptAes128", [&] { return platform::EncryptAes128(bytes, key, key); });
}
std::optional<std::string> DecryptAes128(std::string_view bytes, std::string_view key, std::string_view iv) {
  // The prefix is needed: without it the function would call itself without end.
  return Logged("DecryptAes128", [&] { return platform::DecryptAes128(bytes, key, iv); });
}

std::string HexToByte(std::string_view text) {
  std::string bytes;
  for (std::size_t at = 0; at + 1 < text.size(); at += 2) {
    const char* const end = text.data() + at + 2;
    unsigned char byte = 0;
    const auto read = std::from_chars(text.data() + at, end, byte, 16);
    // Both checks matter: for "1g" the parser reads the 1 and reports success, but stops before
    // the end of the pair.
    if (read.ec != std::errc() || read.ptr != end) Raise("no hexadecimal digits: {}", text.substr(at, 2));
    bytes += static_cast<char>(byte);
  }
  return bytes;
}

// The cause is in the log by now, so the message can stay general.
std::string OrRaise(std::optional<std::string> text) {
  if (!text) Raise("the data can't be read with this key");
  return std::move(*text);
}

}  // namespace

std::string CryptoUtil::Key() {
  const Settings& s = Settings::Get();
  // The order 2, 1, 3 and the separators decide which letters lie at generalKeyStart. Any change
  // gives another key, and data enciphered before can't be read.
  return Hidden(
      s.OBSCURED_KEY_2 + s.OBSCURED_SEPARATOR + s.OBSCURED_KEY_1 + s.OBSCURED_SEPARATOR + s.OBSCURED_KEY_3,
      s.generalKeyStart);
}
std::string CryptoUtil::NetworkKey() {
  return Hidden(Settings::Get().SHARED_SECRET, Settings::Get().networkKeyStart);
}

std::optional<std::string> CryptoUtil::EncryptAes128ToBase64(std::string_view data) {
  return EncryptAes128ToBase64(data, Key());
}
std::optional<std::string> CryptoUtil::EncryptAes128ToBase64(std::string_view data, std::string_view key) {
  // An empty result passes through transform untouched, so a failure is logged once and nothing is
  // encoded.
  return EncryptAes128(data, key).transform(ToBase64);
}
std::optional<std::string> CryptoUtil::EncryptAes128ToHex(std::string_view text, std::string_view key) {
  return EncryptAes128(text, key).transform(ByteToHex);
}

std::optional<std::string> CryptoUtil::DecryptAes128FromBase64ToBytes(std::string_view data) {
  return DecryptAes128FromBase64ToBytes(data, Key());
}
std::optional<std::string> CryptoUtil::DecryptAes128FromBase64ToBytes(std::string_view data,
                                                                      std::string_view key) {
  return DecryptAes128(FromBase64(data), key, key);
}
std::optional<std::string> CryptoUtil::DecryptAes128FromBase64(std::string_view data, std::string_view key,
                                                               std::string_view iv) {
  return DecryptAes128(FromBase64(data), key, iv);
}
std::optional<std::string> CryptoUtil::DecryptAes128FromHex(std::string_view data, std::string_view key) {
  return DecryptAes128(HexToByte(data), key, key);
}
std::string CryptoUtil::DecryptAes128FromBase64(std::string_view data) {
  return DecryptAes128FromBase64(data, Key());
}
std::string CryptoUtil::DecryptAes128FromBase64(std::string_view data, std::string_view key) {
  return OrRaise(DecryptAes128FromBase64ToBytes(data, key));
}

std::string CryptoUtil::EncryptAES_Bingo(std::string_view plainText) {
  const Settings& settings = Settings::Get();
  // Key and vector are two settings here, and nothing catches an error on its way to the caller.
  return ToBase64(platform::EncryptAes128(plainText, settings.bingoKey, settings.bingoVector));
}
std::string CryptoUtil::DecryptAES_Bingo(std::string_view encrypted) {
  const Settings& settings = Settings::Get();
  return platform::DecryptAes128(FromBase64(encrypted), settings.bingoKey, settings.bingoVector);
}

bool CryptoUtil::IsBase64(std::string_view text) {
  // Four letters of Base64 carry three bytes, so any other length is wrong. These checks come
  // first because they answer without a line in the log; "a=bc" gets past them and is logged when
  // the decoding fails.
  if (text.empty() || text.size() % 4 != 0 || text.find_first_of(" \t\r\n") != std::string_view::npos)
    return false;
  return Logged("IsBase64", [&] { return FromBase64(text); }).has_value();
}

std::string CryptoUtil::ByteToHex(std::string_view bytes) {
  std::string text = ToHex(bytes);
  std::ranges::transform(text, text.begin(), toupper);
  return text;
}

// Goes by letters and not by bytes, so that a letter of several bytes stays readable. NextLetter
// moves end past one letter, and that piece goes to the front: "aé" gives "a" first, then the two
// bytes of "é" before it.
std::string CryptoUtil::Reverse(std::string_view s) {
  std::string reversed;
  for (std::size_t start = 0, end = 0; end < s.size(); start = end) {
    NextLetter(s, end);
    reversed.insert(0, s.substr(start, end - start));
  }
  return reversed;
}

}  // namespace Vestra
