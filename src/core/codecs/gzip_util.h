#pragma once

#include <optional>
#include <string>
#include <string_view>

namespace Vestra {

// Packed texts in Base64. It forgives: what fails is logged and gives nothing.
namespace GzipUtil {
std::optional<std::string> Compress(std::string_view raw);
// A text that is not packed comes back as it is.
std::optional<std::string> Decompress(std::string_view data);
std::optional<std::string> DecompressBytes(std::string_view gzip);
std::optional<std::string> TryConvertFromBase64(std::string_view base64Str);  // fails silently
bool IsGZipped(std::string_view data);                                        // by its first bytes
}  // namespace GzipUtil

// Packed bytes. What is wrong raises.
namespace CompressTool {
std::string CompressGZip(std::string_view data);
std::string DecompressGZip(std::string_view data);
}  // namespace CompressTool

}  // namespace Vestra
