#pragma once

#include <cstddef>
#include <string>
#include <string_view>

namespace platform {

std::string Gzip(std::string_view bytes);

// Raises for what is no gzip, is cut or damaged, or unpacks to more than `most` bytes: a small download must
// not fill the memory.
std::string Gunzip(std::string_view bytes, std::size_t most = std::size_t{256} << 20);

}  // namespace platform
