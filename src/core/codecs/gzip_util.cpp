/*
 * Packs texts with gzip and Base64 and unpacks them. The GzipUtil functions turn errors into empty
 * results, while CompressTool lets them through.
 */
#include "core/codecs/gzip_util.h"

#include "platform/data/encoding.h"
#include "platform/files/gzip.h"
#include "platform/object/errors.h"

namespace Vestra {

using namespace platform;

namespace {

template <class Deed>
std::optional<std::string> Logged(Deed deed) {
  try {
    return deed();
  } catch (const std::exception&) {
    LogCurrentError(LogKind::Warning);
    return std::nullopt;
  }
}

}  // namespace

std::optional<std::string> GzipUtil::Compress(std::string_view raw) {
  return Logged([&] { return ToBase64(Gzip(raw)); });
}

std::optional<std::string> GzipUtil::Decompress(std::string_view data) {
  const std::optional<std::string> bytes = TryConvertFromBase64(data);
  // Plain text and plain Base64 come back unchanged. Only data that begins like gzip is unpacked,
  // so an empty result means damaged packed data, never a text that wasn't packed.
  return bytes && IsGZipped(*bytes) ? DecompressBytes(*bytes) : std::string(data);
}

std::optional<std::string> GzipUtil::DecompressBytes(std::string_view gzip) {
  return Logged([&] { return Gunzip(gzip); });
}

std::optional<std::string> GzipUtil::TryConvertFromBase64(std::string_view base64Str) {
  try {
    return FromBase64(base64Str);
  } catch (const Error&) {
    return std::nullopt;
  }
}

// Every gzip stream begins with these two bytes; shorter data simply doesn't match.
bool GzipUtil::IsGZipped(std::string_view data) { return data.starts_with("\x1F\x8B"); }

std::string CompressTool::CompressGZip(std::string_view data) { return Gzip(data); }
std::string CompressTool::DecompressGZip(std::string_view data) { return Gunzip(data); }

}  // namespace Vestra
