#pragma once

#include <string>
#include <string_view>

// How content files are published for download, and shipped: under names that do not tell what they hold.
namespace platform {

// "configs.db" is "hashed_files/hashed_" and 40 digits and ".db".
std::string HashedName(std::string_view name, std::string_view salt);

// Proves a file: the SHA-1 digest as 27 letters of Base64.
std::string ContentHash(std::string_view bytes);

}  // namespace platform
